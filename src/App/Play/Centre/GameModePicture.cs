using App.Toys.Levels;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;

namespace App.Play.Centre;

/// <summary>The large picture of a game mode, which changes while the mode is running.</summary>
internal static class GameModePicture
{
    private const float Ratio = 840 / 800f;

    public static string GetIcon(this GameModeEventData gameMode, bool isActive) =>
        isActive ? gameMode.GameModeViewData!.SpriteAddressActive : gameMode.GameModeViewData!.SpriteAddressInactive;

    /// <summary>Covers the parent. If the parent is low, the picture is cropped at the top and bottom.</summary>
    public static Picture PutModePicture(this SceneObject parent)
    {
        var icon = parent.Put<Picture>("Icon", picture => picture.CatchesTouches = false);
        icon.Object.Add<KeepAspect>(keep => (keep.Kind, keep.Ratio) = (AspectKind.Around, Ratio));
        icon.Rect.Pivot = new(0.5f, 0.3f); // the subject is in the picture's lower half
        return icon;
    }
}
