using App.Figures.Access;
using App.Toys;
using DeviceSdk.Devices;
using Foundation.Logging;

namespace App.Figures.Connecting;

/// <summary>Shows the figures that have been found.</summary>
public interface IDeviceRosterView
{
    /// <summary>Called repeatedly for the same device.</summary>
    void DeviceFound(IZEKODevice device, string? deviceName, FigureType figureType);
    void DeviceStoppedAdvertising(IZEKODevice device);
}

/// <summary>Waits until Bluetooth may be used and then scans for figures. Returns to waiting when Bluetooth becomes unavailable.</summary>
internal sealed class SearchingStates
{
    private readonly IMoskLogger logger = new MoskLogger<SearchingStates>();
    private readonly StateHandler states;
    private readonly IAccessHandler access;
    private readonly Action<bool> onPermissionsRequired;

    public SearchingStates(StateHandler states, IAccessHandler access, IConnectionHandler connections, Action<bool> onPermissionsRequired)
    {
        this.states = states;
        this.access = access;
        this.onPermissionsRequired = onPermissionsRequired;
        // Figures also go while nothing scans: all do when Bluetooth is switched off.
        connections.OnDeviceStoppedAdvertising += device => RosterView?.DeviceStoppedAdvertising(device);

        states.Configure(State.Active)
            .InternalTransition(Command.Activate, AwaitPermissions)
            .Permit(Command.Cancel, State.Idling)
            .PermitIf(Command.AwaitPermissions, State.AwaitingPermissions, () => !states.IsIn(State.AwaitingPermissions))
            .Permit(Command.RestoreDevice, State.EnsuringDeviceVersions)
            .OnEntryFrom(Command.Activate, () =>
            {
                access.OnPermissionsOrFeaturesUpdated += WatchAccess;
                AwaitPermissions();
            })
            .OnEntryFrom(StateHandler.With<IFigureModel>(Command.RestoreDevice), figure => states.TryFire(Command.RestoreDevice, figure))
            .OnExit(() =>
            {
                logger.Debug("Exiting.");
                access.OnPermissionsOrFeaturesUpdated -= WatchAccess;
            });

        states.Configure(State.AwaitingPermissions).SubstateOf(State.Active)
            .PermitIf(Command.Scan, State.Scanning, access.HasPermissionsAndFeatures)
            .OnEntry(() =>
            {
                logger.Debug("AwaitingPermissionsState.OnEntry");
                _ = WaitForAccess();
            })
            .OnExit(() =>
            {
                logger.Debug("AwaitingPermissionsState.OnExit");
                access.OnPermissionsOrFeaturesUpdated -= StartScanningIfAllowed;
                IsAccessMissing = false;
            });

        states.Configure(State.Scanning).SubstateOf(State.Active)
            .Permit(Command.Connect, State.Connecting)
            .PermitReentry(Command.Scan)
            .OnEntry(() =>
            {
                logger.Info("ScanningState.OnEntry");
                connections.OnDeviceFound += DeviceFound;
                connections.StartScanning();
            })
            .OnExit(() =>
            {
                logger.Info("ScanningState.OnExit");
                connections.StopScanning();
                connections.OnDeviceFound -= DeviceFound;
            });
    }

    public IDeviceRosterView? RosterView { get; set; }
    public bool IsAccessMissing { get; private set; }

    private void DeviceFound(IZEKODevice device) => RosterView?.DeviceFound(device, device.DeviceName, device.GetFigureType());
    private void AwaitPermissions() => states.TryFire(Command.AwaitPermissions);

    private void WatchAccess(IAccessState state)
    {
        var has = access.HasPermissionsAndFeatures();
        logger.Verbose($"Has permissions and features: {has}");
        if (!has) AwaitPermissions();
    }

    private async Task WaitForAccess()
    {
        var isHere = states.Here();
        access.RequestPermissionAndFeatureStatuses();
        await access.CheckPermissionsAndFeatures();
        if (!isHere()) return;
        access.OnPermissionsOrFeaturesUpdated += StartScanningIfAllowed;
        StartScanningIfAllowed(null);
    }

    private void StartScanningIfAllowed(IAccessState? state)
    {
        var isAllowed = access.HasPermissionsAndFeatures();
        logger.Debug($"isAllowedToScan is {isAllowed}. stateMachine.State is {states.CurrentState}.");
        IsAccessMissing = !isAllowed;
        onPermissionsRequired(!isAllowed);
        if (isAllowed) states.TryFire(Command.Scan);
    }
}
