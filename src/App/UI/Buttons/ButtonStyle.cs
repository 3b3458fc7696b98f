using Engine.Maths;

namespace App.UI.Buttons;

/// <summary>The colours of a labelled button.</summary>
public sealed record ButtonStyle(ButtonStyle.ButtonStyleType Style, Color BackgroundColor, Color HardShadowColor, Color ForegroundColor)
{
    public enum ButtonStyleType
    {
        Primary = 0,
        Secondary = 1,
        Alert = 2,
        Link = 3,
        Login = 4,
    }
}
