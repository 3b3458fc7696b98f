using Engine.Devices;
using Engine.Time;
using Foundation.Logging;
using UiTools.Display;

namespace UiTools.Orientations;

public sealed class OrientationManager : IOrientationManager
{
    private const int MaxRetries = 2;
    private const double RetryDelay = 0.25;
    private static readonly ILog log = LogManager.GetLogger<OrientationManager>();

    private readonly IOrientationHandler orientationHandler = DisplayUtility.GetOrientationHandler();
    private Orientation[] phoneOrientations, tabletOrientations;
    private bool isActive = true;

    /// <param name="phoneOrientations">The orientations allowed on phones.</param>
    /// <param name="tabletOrientations">The orientations allowed on tablets; without any, those of phones.</param>
    public OrientationManager(Orientation[] phoneOrientations, Orientation[]? tabletOrientations = null)
    {
        (this.phoneOrientations, this.tabletOrientations) = (phoneOrientations, tabletOrientations ?? phoneOrientations);
        InterfaceEvents.ResolutionChanged += OnResolutionChanged;
        InterfaceEvents.OrientationChanged += OnOrientationChanged;
        Refresh();
    }

    public event Action<Orientation>? OrientationChanged;

    public bool IsRefreshing { get; private set; }

    public Orientation[] GetActiveOrientations() => DisplayUtility.IsTablet() ? tabletOrientations : phoneOrientations;

    public void SetPhoneOrientations(Orientation[] orientations)
    {
        phoneOrientations = orientations;
        Refresh();
    }

    public void SetTabletOrientations(Orientation[] orientations)
    {
        tabletOrientations = orientations;
        Refresh();
    }

    public void SetActive(bool active)
    {
        isActive = active;
        if (active) Refresh();
    }

    public Task WaitForRefreshed() => Frames.Until(() => !IsRefreshing);

    public void LockOrientation()
    {
        if (!orientationHandler.GetIsLocked()) orientationHandler.LockOrientation();
    }

    public void UnlockOrientation()
    {
        if (!orientationHandler.GetIsLocked()) return;
        orientationHandler.UnlockOrientation();
        Refresh();
    }

    public void Refresh()
    {
        if (!isActive || IsRefreshing || orientationHandler.GetIsLocked()) return;
        RefreshAsync().Unawaited();
    }

    public void Dispose()
    {
        InterfaceEvents.ResolutionChanged -= OnResolutionChanged;
        InterfaceEvents.OrientationChanged -= OnOrientationChanged;
    }

    private static Orientation FlipPartner(Orientation orientation) => orientation switch
    {
        Orientation.Portrait => Orientation.PortraitUpsideDown,
        Orientation.PortraitUpsideDown => Orientation.Portrait,
        Orientation.LandscapeLeft => Orientation.LandscapeRight,
        Orientation.LandscapeRight => Orientation.LandscapeLeft,
        _ => Orientation.Unknown,
    };

    private void OnResolutionChanged(Resolution resolution) => Refresh();
    private void OnOrientationChanged(Orientation orientation) => OrientationChanged?.Invoke(orientation);

    private async Task RefreshAsync()
    {
        IsRefreshing = true;
        try
        {
            var allowed = GetActiveOrientations();
            if (allowed.Length == 0)
            {
                log.Error("No orientations given to manager, aborting");
                return;
            }
            if (allowed.Length == 1)
            {
                await SetOrientation(allowed[0]);
                return;
            }
            var current = orientationHandler.GetCurrentOrientation();
            if (!allowed.Contains(current))
            {
                var partner = FlipPartner(current);
                if (partner != Orientation.Unknown && allowed.Contains(partner))
                {
                    await SetOrientation(partner);
                    return;
                }
                await SetOrientation(allowed[0]);
            }
            orientationHandler.SetAutoRotationModes(allowed.Contains(Orientation.Portrait),
                allowed.Contains(Orientation.PortraitUpsideDown),
                allowed.Contains(Orientation.LandscapeLeft), allowed.Contains(Orientation.LandscapeRight)).Unawaited();
            await SetOrientation(Orientation.AutoRotation);
        }
        finally { IsRefreshing = false; }
    }

    /// <summary>Requests the orientation again if the device has not turned after a moment, and gives up after the last retry.</summary>
    private async Task SetOrientation(Orientation orientation)
    {
        for (var retries = 0; retries < MaxRetries && orientationHandler.GetCurrentOrientation() != orientation; retries++)
        {
            await orientationHandler.SetOrientation(orientation);
            await Frames.Delay(RetryDelay);
        }
    }
}
