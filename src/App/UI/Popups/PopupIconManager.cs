using Engine.Controls;
using Engine.Objects;

namespace App.UI.Popups;

/// <summary>The icon on the popup's top edge and the line below it.</summary>
public sealed class PopupIconManager : Component
{
    [field: Designed] public Shape Background { get; set; } = null!;
    [field: Designed] public Picture IconImage { get; set; } = null!;
    [field: Designed] public Shape Line { get; set; } = null!;
    [field: Designed] public PopupIconProvider PopupIconProvider { get; set; } = null!;

    public void UpdatePopupIcon(PopupIcon.PopupIconType type)
    {
        var icon = PopupIconProvider.GetPopupIconSprite(type);
        Background.Tint = icon.BackgroundColor;
        (IconImage.Sprite, IconImage.Tint) = (icon.Sprite, icon.SpriteColor);
    }

    public void SetIconLine(bool visible) => Line.Object.Active = visible;
}
