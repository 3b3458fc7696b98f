using Engine.Pictures;

namespace App.UI.Buttons;

/// <summary>A picture beside the text of a labelled button.</summary>
public sealed record ButtonIcon(ButtonIcon.ButtonIconType IconType, Sprite Sprite)
{
    public enum ButtonIconType
    {
        None = 0,
        Checkmark = 1,
        Link = 2,
    }
}
