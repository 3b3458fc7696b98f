using Engine.Devices;
using Engine.Layout;
using Engine.Objects;
using InstructionsPlatform.Services;
using UiTools.Orientations;
using UiTools.SafeZones;

namespace InstructionsPlatform.Agents;

/// <summary>
/// An agent's user interface, on the root of its object: it draws, takes touches, lays itself out and animates. It is built by a
/// template with <see cref="PresentationFactory.DefaultPresentationDirectory"/> or
/// <see cref="PresentationFactory.NaturalScaleDirectory"/> as its label.
/// </summary>
public abstract partial class Presentation : Component, IUIPresentationSortOrder, IDebugRequestHandler
{
    private int sortOrder;
    private UISortingManager? sortingManager;
    private Orientation lastOrientation;

    public HighRefreshRateManager? HighRefreshRateManager { get; internal set; }
    public OrientationManager? OrientationManager { get; internal set; }

    public ILocalizationService? LocalizationService
    {
        get;
        set
        {
            field = value;
            UpdateLocalizations();
        }
    }

    private Canvas? Canvas => field ??= Get<Canvas>();
    private ShowHideAnimator? Animator => field ??= Get<ShowHideAnimator>();

    public virtual void EnableInput() => SetInput(true);
    public virtual void DisableInput() => SetInput(false);

    // Most presentations are always visible; those that can be shown and hidden override these.
    public virtual void Show(Action? onComplete = null) => onComplete?.Invoke();
    public virtual void ShowImmediate() { }
    public virtual void Hide(Action? onComplete = null) => onComplete?.Invoke();
    public virtual void HideImmediate() { }

    public virtual bool IsShowing() => Animator?.IsShowing() ?? Object.ActiveInScene;
    public virtual bool IsHidden() => Animator?.IsHidden() ?? !Object.ActiveInScene;

    public virtual void SetSafeZoneSettings(SafeZoneSettings settings)
    {
        if (Get<SafeZonesFromSettingsComponent>() is not { } safeZone) return;
        safeZone.SettingsObject = settings;
        safeZone.Refresh();
    }

    /// <summary>Draws the presentation on a canvas of its own with this sort order; 0 draws it in the order of the hierarchy.</summary>
    public virtual void SetSortOrder(int sortOrder)
    {
        this.sortOrder = sortOrder;
        if (Canvas is { } canvas) canvas.Order = sortOrder == UISortingManager.SORTORDER_NO_OVERRIDE ? null : sortOrder;
    }

    public virtual int GetSortOrder() => sortOrder;

    /// <summary>Draws the presentation in the order of the hierarchy again, until the next sort order or activation.</summary>
    public void DisableSortOrder()
    {
        if (Canvas is { } canvas) canvas.Order = null;
    }

    public UISortingManager? GetSortingManager() => sortingManager;
    public void SetSortingManager(UISortingManager manager) => sortingManager = manager;

    public DebugRequestResponse? HandleDebugRequest(DebugRequest request) => OnHandleDebugRequest(request);

    /// <summary>Destroys the whole object at the end of the frame, and removes the presentation from all lists at once.</summary>
    public new virtual void Destroy()
    {
        Object.Destroy();
        LeaveLists();
    }

    /// <summary>Called in the first frame, and whenever the screen has been turned.</summary>
    protected virtual void UpdateLayout() { }

    protected virtual void UpdateLocalizations() { }

    /// <summary>Called when the object has been destroyed, by <see cref="Destroy"/> or otherwise.</summary>
    protected virtual void InternalOnDestroy() { }

    protected virtual DebugRequestResponse? OnHandleDebugRequest(DebugRequest request) => null;

    protected override void Enabled() => SetSortOrder(sortOrder);

    protected override void Started()
    {
        lastOrientation = Device.Orientation;
        UpdateLayout();
    }

    protected override void EachFrame()
    {
        if (lastOrientation == Device.Orientation) return;
        lastOrientation = Device.Orientation;
        UpdateLayout();
    }

    protected sealed override void Destroyed()
    {
        LeaveLists();
        InternalOnDestroy();
    }

    private void SetInput(bool on)
    {
        if (Canvas is { } canvas) canvas.CatchesTouches = on;
    }

    private void LeaveLists()
    {
        sortingManager?.Remove(this);
        HighRefreshRateManager?.RemovePresentation(this);
    }
}
