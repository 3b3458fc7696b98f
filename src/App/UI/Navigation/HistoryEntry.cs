using App.UI.Navigation.Screens;

namespace App.UI.Navigation;

/// <summary>One step of the screen history.</summary>
public sealed class HistoryEntry(UiScreenType uiScreenType, TransitionConfigType transitionOutType, TransitionConfigType transitionInType,
    ScreenParameter? parameters)
{
    public UiScreenType UiScreenType { get; } = uiScreenType;
    public ScreenParameter? Parameters { get; } = parameters;

    /// <summary>The requested leaving transition of the screen that this one replaced.</summary>
    public TransitionConfigType TransitionOutType { get; } = transitionOutType;
    public TransitionConfigType TransitionInType { get; } = transitionInType;

    public override string ToString() => $"{UiScreenType}({Parameters?.GetType().Name})";
}
