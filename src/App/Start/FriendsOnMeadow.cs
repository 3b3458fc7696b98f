using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;

namespace App.Start;

/// <summary>
/// The picture shown from the program's start until its first screen. Both use the same one, so that nothing jumps in between.
/// </summary>
internal static class FriendsOnMeadow
{
    private const float Width = 1280, Height = 800;

    public static void Put(SceneObject root)
    {
        var stage = new SceneObject("Friends", root);
        stage.Add<KeepAspect>(keep => (keep.Kind, keep.Ratio) = (AspectKind.Around, Width / Height));
        Put("Meadow", "pictures/meadow").Rect.Fill();
        var (ground, size) = Device.IsTablet ? (172, 372) : (222, 320); // phones show less of the meadow
        foreach (var (name, x) in ((string, float)[])[("varno", -0.8f), ("lirra", 0.8f), ("pelto", 0)])
        {
            Put("Shadow", "pictures/shadow", x * size, ground + size * 0.018f, size * 0.63f, size * 0.1f);
            Put(name, "figures/" + name, x * size, ground, size, size);
        }

        Picture Put(string name, string picture, float x = 0, float y = 0, float width = 0, float height = 0)
        {
            var shown = stage.Put<Picture>(name, shown => (shown.Sprite, shown.CatchesTouches) = (Packaged.Load<Sprite>(picture), false));
            // Anchors are fractions of the stage, whose size depends on the device.
            shown.Rect.AnchorLow = new(0.5f + (x - width / 2) / Width, y / Height);
            shown.Rect.AnchorHigh = new(0.5f + (x + width / 2) / Width, (y + height) / Height);
            shown.Rect.ExtraSize = default;
            return shown;
        }
    }
}
