using App.UI.Buttons;

namespace App.UI.Popups;

/// <summary>The two answers to most questions: one acts, and the other only closes the popup, as the first one does too.</summary>
public static class PopupAnswers
{
    public static ButtonData[] Make(ButtonStyle.ButtonStyleType style, string term, Action action, string otherTerm = "MOSK_UI/Cancel",
        ButtonIcon.ButtonIconType icon = default) =>
    [
        new() { TextTerm = term, Action = action, ShouldExecuteBackAction = true, StyleType = style, IconRight = icon },
        new() { TextTerm = otherTerm, ShouldExecuteBackAction = true, StyleType = ButtonStyle.ButtonStyleType.Secondary },
    ];
}
