using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;

namespace App.UI.Navigation.Screens.FirstTimeFlow;

/// <summary>What is seen from the program's first picture until its first screen: so nothing jumps when one follows the other.</summary>
internal static class FriendsOnMeadow
{
    private const float Width = 1280, Height = 800;

    public static void Put(SceneObject root)
    {
        var stage = new SceneObject("Friends", root);
        stage.Add<KeepAspect>(keep => (keep.Kind, keep.Ratio) = (AspectKind.Around, Width / Height));
        Put("Meadow", "pictures/meadow").Rect.Fill();
        var ground = Device.IsTablet ? 120 : 185; // a phone shows less of the meadow
        foreach (var (name, x) in ((string, float)[])[("varno", -300), ("pelto", 0), ("lirra", 300)])
        {
            Put("Shadow", "pictures/shadow", x, ground + 6, 214, 34);
            Put(name, "figures/" + name, x, ground, 340, 340);
        }

        Picture Put(string name, string picture, float x = 0, float y = 0, float width = 0, float height = 0)
        {
            var shown = stage.Put<Picture>(name, shown => (shown.Sprite, shown.CatchesTouches) = (Packaged.Load<Sprite>(picture), false));
            // Parts of the stage: it is as large as the device wants it.
            (shown.Rect.AnchorLow, shown.Rect.AnchorHigh) = (new(0.5f + (x - width / 2) / Width, y / Height), new(0.5f + (x + width / 2) / Width, (y + height) / Height));
            shown.Rect.ExtraSize = default;
            return shown;
        }
    }
}
