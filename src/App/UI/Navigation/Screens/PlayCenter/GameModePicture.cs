using App.Play.GameModes;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;

namespace App.UI.Navigation.Screens.PlayCenter;

/// <summary>The large picture of a game mode; another one while figures play in it.</summary>
internal static class GameModePicture
{
    private const float Ratio = 608 / 800f;

    public static string GetIcon(this GameModeEventData gameMode, bool isActive) =>
        isActive ? gameMode.GameModeViewData!.SpriteAddressActive : gameMode.GameModeViewData!.SpriteAddressInactive;

    /// <summary>Covers the parent. Where that is low, the picture's upper and lower edges are cut.</summary>
    public static Picture PutModePicture(this SceneObject parent)
    {
        var icon = parent.Put<Picture>("Icon", picture => picture.CatchesTouches = false);
        icon.Object.Add<KeepAspect>(keep => (keep.Kind, keep.Ratio) = (AspectKind.Around, Ratio));
        icon.Rect.Pivot = new(0.5f, 0.3f); // what it is about stands in its lower half
        return icon;
    }
}
