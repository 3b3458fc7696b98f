using System.Numerics;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Chrome.Popups;
using InstructionsPlatform.Settings;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Themes;

namespace InstructionsPlatform.PartsPanel;

/// <summary>A panel with the parts that the step needs. It is a strip, a column, or fills the screen.</summary>
public interface IElementOverviewControl : IControl, IShowHideControl, IInputLockable
{
    ElementOverviewState State { get; }

    /// <summary>The state that the builder has chosen.</summary>
    ElementOverviewState PreferredState { get; set; }

    /// <summary>The position in the scene beside the panel, where other elements may start.</summary>
    Vector2 AnchorPosition { get; }

    /// <summary>Called when the builder has seen the step's parts: at once, or when the panel no longer fills the screen.</summary>
    Action? OnElementPreviewComplete { get; set; }

    void ProcessBagAnimation(BiStep? startBiStep, BiStep endBiStep);

    /// <param name="seamless">Whether the panel keeps its state.</param>
    void SetStepInfo(BiStep biStep, bool seamless);
    void Show(ElementOverviewState initialState, Action? onComplete = null);
    void ShowImmediate(ElementOverviewState initialState);
    void AddEopIconSubscriber(IEopItemIconSubscriber subscriber);
    void RemoveEopIconSubscriber(IEopItemIconSubscriber subscriber);
    bool InStateTransition();
    void EnableBagSwitchAnimation(bool enable);
}

/// <param name="CanShowBrickCount">Whether the number of bricks is shown, which the youngest builders cannot read.</param>
public sealed record CreateElementOverviewOptions(
    IPlatformAppSettingsController? SettingsController, IPopupManagerControl? PopupManager, IImageService? ImageService,
    FranchiseManager? FranchiseManager, bool CanShowBrickCount);

/// <summary>The panel has changed its size, so that the room for the model may have changed.</summary>
public sealed class EopEnlargementChangedDataEventArgument : EventArgument
{
    public ElementOverviewState EopState { get; init; }
}

/// <summary>Reports the present position of the panel's edge in the scene.</summary>
public sealed class ElementOverviewWidthChangedEvent : EventArgument
{
    public Vector2 AnchorPosition { get; init; }
}

public sealed class EopEnlargeEnteredEvent : EventArgument;

public sealed class EopEnlargeExitedEvent : EventArgument;
