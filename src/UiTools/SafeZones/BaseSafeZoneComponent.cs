using Engine;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;
using UiTools.Display;

namespace UiTools.SafeZones;

/// <summary>
/// Keeps its rectangle, which fills the screen, out of notches and rounded corners. A safe zone inside another one adds only the
/// margins that the outer one does not have, and follows its changes.
/// </summary>
public abstract class BaseSafeZoneComponent : Component
{
    private readonly List<BaseSafeZoneComponent> followed = [];
    private CanvasScale? canvasScaler;
    private BaseSafeZoneComponent? rootComponent;
    private DisplayMargins appliedMargins;
    private bool hasSetRootComponent;

    /// <summary>Raised with the current margins each time they have been applied.</summary>
    public event Action<DisplayMargins>? Refreshed;

    [field: Designed] public bool ApplyLeft { get; set; } = true;
    [field: Designed] public bool ApplyTop { get; set; } = true;
    [field: Designed] public bool ApplyRight { get; set; } = true;
    [field: Designed] public bool ApplyBottom { get; set; } = true;

    public DisplayMargins GetAppliedMargins() => appliedMargins;

    public void SetApplyAll(bool value)
    {
        ApplyLeft = ApplyTop = ApplyRight = ApplyBottom = value;
        RefreshInternal();
    }

    /// <summary>Applies the settings again.</summary>
    public abstract void Refresh();

    public void ApplySafeZones(SafeZoneSettings settings)
    {
        if (!canvasScaler.Exists()) return;
        var insets = DisplayUtility.GetSafeAreasAsPixels() / canvasScaler.Scale;
        // On a canvas with physical units the minimum margins do not apply: only the display's own insets count.
        ApplyTransforms(canvasScaler.Kind == ScaleKind.Physical ? insets : new(
            Math.Max(insets.Top, settings.ScreenTopMinMargin),
            Math.Max(insets.Left, settings.ScreenLeftMinMargin),
            Math.Max(insets.Right, settings.ScreenRightMinMargin),
            Math.Max(insets.Bottom, settings.ScreenBottomMinMargin)), settings);
    }

    protected virtual void Configure() { }

    protected void RefreshInternal()
    {
        CheckIsRoot();
        Refresh();
    }

    protected override void Enabled()
    {
        canvasScaler ??= FindCanvasScaler();
        Listen(!rootComponent.Exists());
        Configure();
        RefreshInternal();
    }

    protected override void Disabled() => Listen(false);

    protected override void Destroyed()
    {
        foreach (var above in followed)
            if (above.Exists()) above.Refreshed -= OnRootRefreshed;
    }

    private CanvasScale? FindCanvasScaler()
    {
        for (var at = Object; at is not null; at = at.Parent)
            if (at.Get<CanvasScale>() is { IsActiveAndOn: true } found) return found;
        return null;
    }

    private void Listen(bool on)
    {
        InterfaceEvents.OrientationChanged -= OnOrientationChanged;
        InterfaceEvents.ResolutionChanged -= OnResolutionChanged;
        if (!on) return;
        InterfaceEvents.OrientationChanged += OnOrientationChanged;
        InterfaceEvents.ResolutionChanged += OnResolutionChanged;
    }

    private void OnOrientationChanged(Orientation orientation) => RefreshInternal();
    private void OnResolutionChanged(Resolution resolution) => RefreshInternal();
    private void OnRootRefreshed(DisplayMargins margins)
    {
        if (IsActiveAndOn) RefreshInternal();
    }

    /// <summary>Finds out whether this is the outermost safe zone: only that one reads the insets of the display.</summary>
    private void CheckIsRoot()
    {
        if (rootComponent.Exists()) return;
        if (hasSetRootComponent)
        {
            Listen(true);
            (rootComponent, hasSetRootComponent) = (null, false);
        }
        for (var at = Object; at is not null; at = at.Parent)
        {
            if (at.Get<BaseSafeZoneComponent>() is not { IsActiveAndOn: true } above || above == this) continue;
            Listen(false);
            (rootComponent, hasSetRootComponent) = (above, true);
            if (followed.Contains(above)) continue;
            followed.Add(above);
            above.Refreshed += OnRootRefreshed;
        }
    }

    private void ApplyTransforms(DisplayMargins margins, SafeZoneSettings settings)
    {
        var given = rootComponent.Exists() ? rootComponent.appliedMargins : default;
        var own = new DisplayMargins(
            Own(ApplyTop, settings.ScreenTopInnerPadding + margins.Top, given.Top),
            Own(ApplyLeft, settings.ScreenLeftInnerPadding + margins.Left, given.Left),
            Own(ApplyRight, settings.ScreenRightInnerPadding + margins.Right, given.Right),
            Own(ApplyBottom, settings.ScreenBottomInnerPadding + margins.Bottom, given.Bottom));
        (Rect.OffsetHigh, Rect.OffsetLow) = (new(-own.Right, -own.Top), new(own.Left, own.Bottom));
        appliedMargins = own + given;
        Refreshed?.Invoke(appliedMargins);

        static float Own(bool isApplied, float wished, float given) => isApplied ? Math.Max(0, wished - given) : 0;
    }
}
