using App.Utility;
using Engine.Controls;
using Engine.Objects;

namespace App.UI.Buttons;

/// <summary>The app's labelled button, as large as its text.</summary>
public sealed class ExpandableButtonManager : Component
{
    private const float ClickLimit = 1;
    private ButtonClickRateLimiter? buttonClickRateLimiter;

    [field: Designed] public Button Button { get; set; } = null!;
    [field: Designed] public ExpandableButtonView ButtonView { get; set; } = null!;

    /// <summary>Call it once for each button.</summary>
    public void SetupButton(ButtonData buttonData)
    {
        ButtonView.ApplyButtonData(buttonData);
        buttonClickRateLimiter = new(Button, ClickLimit);
        // A popup may still add its return to the action.
        if (buttonData.Action is not null) Button.Clicked += () => OnClickWithLimiter(buttonData.Action);
    }

    public void OnClickWithLimiter(Action action)
    {
        if (buttonClickRateLimiter?.RegisterClick() != false) action();
    }
}
