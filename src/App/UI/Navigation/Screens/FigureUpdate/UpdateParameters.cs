using App.Figures;
using Engine.Objects;

namespace App.UI.Navigation.Screens.FigureUpdate;

/// <param name="returnScreenType">Where an update leads that is not wanted, or that fails.</param>
/// <param name="previousScreen">Hidden once the new screen has come in.</param>
public sealed class ScreenParameterDeviceFlashBegin(
    UiScreenType previousScreenType, UiScreenType returnScreenType, UiScreenType nextScreenType, bool shouldDisconnectDeviceOnCancel, SceneObject? previousScreen) : ScreenParameter
{
    /// <summary>One screen is where it comes from, where it leads and where it may go back to.</summary>
    public ScreenParameterDeviceFlashBegin(UiScreenType nextScreenType, SceneObject? previousScreen, bool shouldDisconnectDeviceOnCancel)
        : this(nextScreenType, nextScreenType, nextScreenType, shouldDisconnectDeviceOnCancel, previousScreen) { }

    public UiScreenType PreviousScreenType { get; } = previousScreenType;
    public UiScreenType ReturnScreenType { get; } = returnScreenType;
    public UiScreenType NextScreenType { get; } = nextScreenType;
    public bool ShouldDisconnectDeviceOnCancel { get; } = shouldDisconnectDeviceOnCancel;
    public SceneObject? PreviousScreen { get; } = previousScreen;
}

/// <param name="backParams">For the screen to which it returns.</param>
public sealed class ScreenParameterDeviceFlashError(
    UiScreenType returnScreenType, FigureType figureType, ScreenParameter? backParams, bool shouldDisconnectDeviceOnCancel) : ScreenParameter
{
    public FigureType FigureType { get; } = figureType;
    public UiScreenType ReturnScreenType { get; } = returnScreenType;
    public ScreenParameter? BackParams { get; } = backParams;
    public bool ShouldDisconnectDeviceOnCancel { get; } = shouldDisconnectDeviceOnCancel;
}

/// <param name="figureType">The figure that has to be connected by hand.</param>
public sealed class ScreenParameterDeviceConnectAgain(FigureType figureType) : ScreenParameter
{
    public FigureType FigureType { get; } = figureType;
}

public sealed class ScreenParameterDeviceFlashing(UiScreenType returnScreenType) : ScreenParameter
{
    public UiScreenType ReturnScreenType { get; } = returnScreenType;

    /// <summary>Somebody has started this update, and it is not over.</summary>
    public bool FlashingTriggered { get; set; } = true;
}

public sealed class ScreenParameterDeviceFlashFinish(UiScreenType returnScreenType) : ScreenParameter
{
    public UiScreenType ReturnScreenType { get; } = returnScreenType;
}

/// <param name="shouldFadeFromBlue">The screen before it has the colour of a running update.</param>
public sealed class ScreenParameterDeviceFlashFigureDisconnected(UiScreenType returnScreenType, bool shouldFadeFromBlue, bool shouldDisconnectDeviceOnCancel) : ScreenParameter
{
    public UiScreenType ReturnScreenType { get; } = returnScreenType;
    public bool ShouldFadeFromBlue { get; } = shouldFadeFromBlue;
    public bool ShouldDisconnectDeviceOnCancel { get; } = shouldDisconnectDeviceOnCancel;
}
