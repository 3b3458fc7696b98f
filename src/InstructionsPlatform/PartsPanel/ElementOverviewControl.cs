using System.Numerics;
using Engine.Input;
using Engine.Time;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Settings;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Themes;
using InstructionsPlatform.Tracking;
using RenderingCore.Quality;

namespace InstructionsPlatform.PartsPanel;

internal sealed class ElementOverviewAgent() : Agent<IElementOverviewControl, CreateElementOverviewOptions>(static (made, options) =>
    new ElementOverviewControl(made.Presentation<ElementOverviewPresentation>(), new(options, made.Tracking, made.DebugSettings),
        made.Parent));

public sealed class ElementOverviewAbstraction(CreateElementOverviewOptions options, ITrackingService tracking,
    DebugSettingsController debugSettings) : Abstraction
{
    public CreateElementOverviewOptions Options => options;
    public ITrackingService TrackingService => tracking;
    public DebugSettingsController DebugSettings => debugSettings;
}

/// <summary>Controls the panel. The builder chooses its state, which is kept for all steps and for later sessions.</summary>
public sealed class ElementOverviewControl : Control<ElementOverviewPresentation, ElementOverviewAbstraction>, IElementOverviewControl
{
    // The positions of the released edge, as fractions of the screen's width, that decide the state of the panel.
    private const float CollapsesUpTo = 0.15f, FillsScreenFrom = 0.5f, StaysLargeFrom = 0.9f;

    private readonly IBadgesWidgetControl? badges; // null while the constructor runs
    private Action? queuedStepInit;
    private BiStep? step;
    private double filledScreenAt;
    private bool takesInput = true, isSliding, animatesBags, isChangingStep;

    public ElementOverviewControl(ElementOverviewPresentation presentation, ElementOverviewAbstraction abstraction, IMediator parent)
        : base(presentation, abstraction, parent)
    {
        presentation.Panel.Tapped += TapPanel;
        presentation.Panel.SlideBegan += BeginSlide;
        presentation.Panel.Slid += Slide;
        presentation.Panel.SlideEnded += EndSlide;
        presentation.Edge.Tapped += () => { if (takesInput) Choose(ElementOverviewState.Open); };
        presentation.Edge.SlideBegan += BeginEdgeSlide;
        presentation.Edge.SlideEnded += EndEdgeSlide;
        presentation.OnContentResize += OnContentResize;

        var options = abstraction.Options;
        if (options.FranchiseManager is { } themes)
        {
            themes.FranchiseChanged += OnFranchiseChanged;
            OnFranchiseChanged(themes.CurrentFranchiseData);
        }
        presentation.BricksWidget.SetOptions(options.ImageService, options.CanShowBrickCount);
        badges = CreateChild<IBadgesWidgetControl>(new() { Insert = SortOrderArgument.InsertType.NoOverride }, presentation.BadgesArea);
        SetState(ElementOverviewState.Hidden, instant: true);
        if (options.PopupManager is not { } popups) return;
        popups.OnPopupShown += OnPopupShown;
        popups.OnPopupClosed += OnPopupClosed;
    }

    public ElementOverviewState State { get; private set; } = ElementOverviewState.Collapsed;

    public ElementOverviewState PreferredState
    {
        get => Abstraction.Options.SettingsController?.GetElementOverviewPreferredState() is { } wanted
            && !(wanted == ElementOverviewState.Fullscreen && Abstraction.DebugSettings.DataModel.skipFullscreenEop)
            ? wanted
            : ElementOverviewState.Open;
        set => Abstraction.Options.SettingsController?.SetElementOverviewPreferredState(value);
    }

    public Vector2 AnchorPosition => Presentation.AnchorPosition;

    public Action? OnElementPreviewComplete { get; set; }

    public void ProcessBagAnimation(BiStep? startBiStep, BiStep endBiStep) { }

    public void SetStepInfo(BiStep biStep, bool seamless)
    {
        step = biStep;
        queuedStepInit = null; // drops the parts of an earlier step that were never shown
        var parts = PartsOfStep.Of(biStep, Abstraction.Options.CanShowBrickCount);
        var hasAny = !biStep.DontShowEop && (parts.Entries.Count > 0 || biStep.HasSticker);
        var isPreview = hasAny && !seamless && PreferredState == ElementOverviewState.Fullscreen;

        isChangingStep = true;
        if (!hasAny) SetState(ElementOverviewState.Hidden); // the panel slides out with the old parts
        else if (isPreview) SetState(ElementOverviewState.Fullscreen);
        else if (PreferredState == ElementOverviewState.Fullscreen) SetState(ElementOverviewState.Open, instant: true);
        else SetState(PreferredState);
        isChangingStep = false;

        if (isPreview)
        {
            // The old parts disappear with the column, and the new ones appear with the large panel.
            queuedStepInit = () => Presentation.SetElementsData(parts, showBricks: false, biStep);
            if (Presentation.IsWide) RunQueued();
            return;
        }
        if (hasAny) Presentation.SetElementsData(parts, showBricks: true, biStep);
        OnElementPreviewComplete?.Invoke();
    }

    public void Show(ElementOverviewState initialState, Action? onComplete = null) => SetState(initialState, onComplete: onComplete);
    public void ShowImmediate(ElementOverviewState initialState) => SetState(initialState, instant: true);
    public void Show(Action? onComplete = null) =>
        SetState(State == ElementOverviewState.Hidden ? PreferredState : State, onComplete: onComplete);
    public void ShowImmediate(Action? onComplete = null) => SetState(State, instant: true, onComplete);
    public void Hide(Action? onComplete = null) => SetState(ElementOverviewState.Hidden, onComplete: onComplete);
    public void HideImmediate(Action? onComplete = null) => SetState(ElementOverviewState.Hidden, instant: true, onComplete);

    public void AddEopIconSubscriber(IEopItemIconSubscriber subscriber) => Presentation.BricksWidget.AddEopIconSubscriber(subscriber);
    public void RemoveEopIconSubscriber(IEopItemIconSubscriber subscriber) => Presentation.BricksWidget.RemoveEopIconSubscriber(subscriber);
    public bool InStateTransition() => Presentation.InStateTransition();
    public void EnableBagSwitchAnimation(bool enable) => animatesBags = enable;

    public void EnableInput() => takesInput = true;

    public void DisableInput()
    {
        (takesInput, isSliding) = (false, false);
    }

    protected override void OnDispose()
    {
        var options = Abstraction.Options;
        if (options.FranchiseManager is { } themes) themes.FranchiseChanged -= OnFranchiseChanged;
        if (options.PopupManager is { } popups)
        {
            popups.OnPopupShown -= OnPopupShown;
            popups.OnPopupClosed -= OnPopupClosed;
        }
    }

    private void SetState(ElementOverviewState state, bool instant = false, Action? onComplete = null)
    {
        if (state != State)
        {
            RunQueued();
            var before = State;
            State = state;
            if (state == ElementOverviewState.Fullscreen) filledScreenAt = Clock.Now;
            if (before == ElementOverviewState.Fullscreen)
                Abstraction.TrackingService.TrackEvent(new ElementOverviewFullscreenTimeSpent((float)(Clock.Now - filledScreenAt)));
            if (before == ElementOverviewState.Fullscreen && !isChangingStep) OnElementPreviewComplete?.Invoke();
            if (State != state) return; // a listener may have changed the state again
            if (!instant && step is not null && MakesRoom(before, state))
                Notify(new EopEnlargementChangedDataEventArgument { EopState = state });
        }
        // A panel slides out as it is.
        if (state != ElementOverviewState.Hidden && step is not null && badges is not null)
        {
            badges.SetBiBadges(step, animatesBags && !instant);
            Presentation.SetHasBadges(!badges.IsEmpty());
        }
        Presentation.TransitionTo(state, instant, onComplete);
    }

    /// <summary>Whether this change of state gives the model more or less room.</summary>
    private bool MakesRoom(ElementOverviewState before, ElementOverviewState now) => now switch
    {
        ElementOverviewState.Collapsed => PreferredState == ElementOverviewState.Open,
        ElementOverviewState.Open => before is ElementOverviewState.Collapsed or ElementOverviewState.Fullscreen,
        _ => false,
    };

    private void BeginSlide(Pointer pointer)
    {
        isSliding = takesInput && IsSmall;
        // The panel's edge keeps its distance to the finger, wherever the panel is held.
        pointer.Grip = new(pointer.PressPosition.X - Presentation.EdgePixel, 0);
    }

    private void Slide(Pointer pointer)
    {
        if (isSliding && IsSmall) Presentation.SlidePanelTo(PartOfScreen(pointer.Held.X));
    }

    private void EndSlide(Pointer pointer)
    {
        if (!isSliding || !IsSmall) return;
        isSliding = false;
        if (pointer.IsCancelled)
        {
            SetState(State);
            return;
        }
        var state = PartOfScreen(pointer.Held.X) switch
        {
            <= CollapsesUpTo => ElementOverviewState.Collapsed,
            >= FillsScreenFrom => ElementOverviewState.Fullscreen,
            _ => ElementOverviewState.Open
        };
        SetState(state);
        Keep(state);
    }

    private void BeginEdgeSlide(Pointer pointer)
    {
        isSliding = takesInput && State == ElementOverviewState.Fullscreen;
        if (isSliding) Presentation.SlideFullscreenHandle();
    }

    private void EndEdgeSlide(Pointer pointer)
    {
        if (!isSliding || State != ElementOverviewState.Fullscreen) return;
        isSliding = false;
        var closes = !pointer.IsCancelled && PartOfScreen(pointer.Position.X) < StaysLargeFrom;
        Choose(closes ? ElementOverviewState.Open : ElementOverviewState.Fullscreen);
    }

    private void TapPanel()
    {
        if (!takesInput) return;
        if (State == ElementOverviewState.Open) Choose(ElementOverviewState.Fullscreen);
        else if (State == ElementOverviewState.Collapsed) Choose(ElementOverviewState.Open);
    }

    private bool IsSmall => State is ElementOverviewState.Collapsed or ElementOverviewState.Open;

    private static float PartOfScreen(float x) => x / QualityManager.GetBaseScreenSize().Width;

    private void Choose(ElementOverviewState state)
    {
        Keep(state);
        SetState(state);
    }

    private void Keep(ElementOverviewState state)
    {
        var before = PreferredState;
        PreferredState = state;
        Abstraction.Options.SettingsController?.Save();
        if (state != before)
            Abstraction.TrackingService.TrackEvent(new SettingChangedEvent("ElementOverviewPreferredState", $"{state}", $"{before}"));
    }

    private void RunQueued()
    {
        var queued = queuedStepInit;
        queuedStepInit = null;
        queued?.Invoke();
    }

    private void OnContentResize(float partOfScreen)
    {
        if (partOfScreen > FillsScreenFrom) RunQueued();
        badges?.SetMaxWidth(Presentation.BadgesArea.Width);
        Notify(new ElementOverviewWidthChangedEvent { AnchorPosition = Presentation.AnchorPosition });
    }

    private void OnFranchiseChanged(FranchiseData theme) => Presentation.SetFranchiseColor(
        theme.EopBackgroundColor.A > 0 ? theme.EopBackgroundColor : theme.BxLight,
        theme.BxDark.A > 0 ? theme.BxDark : theme.EopOutlineColor);

    private void OnPopupShown() => Presentation.BricksWidget.SetElementsInteractable(false);
    private void OnPopupClosed() => Presentation.BricksWidget.SetElementsInteractable(State == ElementOverviewState.Fullscreen);
}
