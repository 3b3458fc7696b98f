using App.Figures.Connecting;
using App.Toys;
using App.UI.Navigation.Screens;
using Engine.Objects;

namespace App.Figures.Updating.Screens;

/// <param name="returnScreenType">The screen to which a declined or failed update returns.</param>
/// <param name="previousScreen">Is hidden once the new screen has arrived.</param>
public sealed class ScreenParameterDeviceFlashBegin(
    UiScreenType previousScreenType, UiScreenType returnScreenType, UiScreenType nextScreenType, bool shouldDisconnectDeviceOnCancel,
    SceneObject? previousScreen) : ScreenParameter
{
    /// <summary>Uses <paramref name="nextScreenType"/> also as the previous screen and as the return screen.</summary>
    public ScreenParameterDeviceFlashBegin(UiScreenType nextScreenType, SceneObject? previousScreen, bool shouldDisconnectDeviceOnCancel)
        : this(nextScreenType, nextScreenType, nextScreenType, shouldDisconnectDeviceOnCancel, previousScreen) { }

    public UiScreenType PreviousScreenType { get; } = previousScreenType;
    public UiScreenType ReturnScreenType { get; } = returnScreenType;
    public UiScreenType NextScreenType { get; } = nextScreenType;
    public bool ShouldDisconnectDeviceOnCancel { get; } = shouldDisconnectDeviceOnCancel;
    public SceneObject? PreviousScreen { get; } = previousScreen;
}

/// <param name="backParams">The parameters for the return screen.</param>
public sealed class ScreenParameterDeviceFlashError(
    UiScreenType returnScreenType, FigureType figureType, ScreenParameter? backParams, bool shouldDisconnectDeviceOnCancel)
    : ScreenParameter
{
    public FigureType FigureType { get; } = figureType;
    public UiScreenType ReturnScreenType { get; } = returnScreenType;
    public ScreenParameter? BackParams { get; } = backParams;
    public bool ShouldDisconnectDeviceOnCancel { get; } = shouldDisconnectDeviceOnCancel;
}

/// <param name="figureType">The figure that has to be connected manually.</param>
/// <param name="trouble">Why the figure was not allowed to stay connected.</param>
/// <param name="friend">The figure's friend, if it is known.</param>
public sealed class ScreenParameterDeviceConnectAgain(
    FigureType figureType, FriendshipTrouble trouble = FriendshipTrouble.None, FigureType friend = FigureType.Unknown) : ScreenParameter
{
    public FigureType FigureType { get; } = figureType;
    public FriendshipTrouble Trouble { get; } = trouble;
    public FigureType Friend { get; } = friend;
}

public sealed class ScreenParameterDeviceFlashing(UiScreenType returnScreenType) : ScreenParameter
{
    public UiScreenType ReturnScreenType { get; } = returnScreenType;

    /// <summary>The user has started this update, and it has not ended.</summary>
    public bool FlashingTriggered { get; set; } = true;
}

public sealed class ScreenParameterDeviceFlashFinish(UiScreenType returnScreenType) : ScreenParameter
{
    public UiScreenType ReturnScreenType { get; } = returnScreenType;
}

/// <param name="shouldFadeFromBlue">Whether the previous screen has the blue of a running update.</param>
public sealed class ScreenParameterDeviceFlashFigureDisconnected(UiScreenType returnScreenType, bool shouldFadeFromBlue,
    bool shouldDisconnectDeviceOnCancel) : ScreenParameter
{
    public UiScreenType ReturnScreenType { get; } = returnScreenType;
    public bool ShouldFadeFromBlue { get; } = shouldFadeFromBlue;
    public bool ShouldDisconnectDeviceOnCancel { get; } = shouldDisconnectDeviceOnCancel;
}
