using System.Numerics;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Chrome;
using InstructionsPlatform.Chrome.Popups;
using InstructionsPlatform.Settings;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.Timeline;

namespace InstructionsPlatform.PartsPanel;

/// <summary>The panel that tells which parts the step needs: a strip, a column, or the whole screen.</summary>
public interface IElementOverviewControl : IControl, IShowHideControl, IInputLockable
{
    ElementOverviewState State { get; }

    /// <summary>The one that the builder has chosen.</summary>
    ElementOverviewState PreferredState { get; set; }

    /// <summary>Called once the step's parts have been seen: at once, or when the panel leaves the whole screen.</summary>
    Action? OnElementPreviewComplete { get; set; }

    void ProcessBagAnimation(BiStep? startBiStep, BiStep endBiStep);

    /// <param name="seamless">Without a change of the panel's state.</param>
    void SetStepInfo(BiStep biStep, bool seamless);
    void Show(ElementOverviewState initialState, Action? onComplete = null);
    void ShowImmediate(ElementOverviewState initialState);
    void AddEopIconSubscriber(IEopItemIconSubscriber subscriber);
    void RemoveEopIconSubscriber(IEopItemIconSubscriber subscriber);
    bool InStateTransition();
    void EnableBagSwitchAnimation(bool enable);
}

public enum ElementOverviewState { Collapsed, Open, Fullscreen, Hidden }

/// <param name="CanShowBrickCount">Not for the youngest builders.</param>
public sealed record CreateElementOverviewOptions(
    IPlatformAppSettingsController? SettingsController, IPopupManagerControl? PopupManager, IImageService? ImageService,
    FranchiseManager? FranchiseManager, bool CanShowBrickCount);

/// <summary>The panel takes another place, so the model may have more or less.</summary>
public sealed class EopEnlargementChangedDataEventArgument : EventArgument
{
    public ElementOverviewState EopState { get; init; }
}

/// <summary>Tells where the panel's edge is now, in the scene.</summary>
public sealed class ElementOverviewWidthChangedEvent : EventArgument
{
    public Vector2 AnchorPosition { get; init; }
}

public sealed class EopEnlargeEnteredEvent : EventArgument;

public sealed class EopEnlargeExitedEvent : EventArgument;
