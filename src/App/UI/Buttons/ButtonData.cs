using Engine.Maths;

namespace App.UI.Buttons;

/// <summary>Describes a labelled button.</summary>
public sealed class ButtonData
{
    public Action? Action { get; set; }
    public ButtonIcon.ButtonIconType IconLeft { get; set; }

    /// <summary>If null, the icon has the colour of the text.</summary>
    public Color? IconLeftColor { get; set; }
    public ButtonIcon.ButtonIconType IconRight { get; set; }
    public Color? IconRightColor { get; set; }

    /// <summary>In a popup: return after the action, which closes the popup unless the popup's back behaviour says otherwise.</summary>
    public bool ShouldExecuteBackAction { get; set; }
    public ButtonStyle.ButtonStyleType StyleType { get; set; }
    public string TextTerm { get; set; } = "";
}
