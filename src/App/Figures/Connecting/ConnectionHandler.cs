using System.Collections;
using App.Toys;
using DeviceSdk.Devices;
using Engine.Time;
using Foundation.Logging;

namespace App.Figures.Connecting;

/// <summary>Finds advertising figures, and opens and closes their connections.</summary>
public interface IConnectionHandler
{
    /// <summary>All devices that have advertised and are still in reach.</summary>
    IEnumerable<IZEKODevice> KnownDevices { get; }

    /// <summary>Raised with the kind of figure that is being connected.</summary>
    event Action<FigureType>? OnConnecting;

    /// <summary>Raised each time that a figure starts advertising again.</summary>
    event Action<IZEKODevice>? OnDeviceFound;
    event Action<IZEKODevice>? OnDeviceStoppedAdvertising;

    void StartScanning();
    void StopScanning();
    bool IsScanning { get; }
    void ConnectZekoDevice(IFigureModel figureModel, Action<bool> onComplete);
    void ClearPersistedModeInformationCache();
    void DisconnectAllDevices();
    void DisconnectOtherDevices(IFigureModel figureToKeep);

    /// <summary>
    /// Returns the device with the strongest signal of all that may be connected. A first figure whose friend is out of reach is returned
    /// only if there is no other, because it cannot stay without its friend.
    /// </summary>
    IZEKODevice? GetNearestDevice();
}

public sealed class ConnectionHandler : IConnectionHandler
{
    private const double Timeout = 30;

    /// <summary>The seconds for which a figure may stop advertising without being reported, so that its card does not flicker.</summary>
    private const double AntiFlickerInterval = 1.25;
    private const double LongestWaitForManufacturerData = 0.5;

    private readonly IMoskLogger logger = new MoskLogger<ConnectionHandler>();
    private readonly IFigureModelManager figureModelManager;
    private readonly IZEKODeviceManager zekoDeviceManager;
    private readonly Dictionary<string, Routine> antiFlickerRoutines = [];

    /// <summary>By device id. A device that disappears and comes back is another object.</summary>
    private readonly Dictionary<string, IZEKODevice> known = [];

    public ConnectionHandler(IFigureModelManager figureModelManager, IZEKODeviceManager zekoDeviceManager)
    {
        (this.figureModelManager, this.zekoDeviceManager) = (figureModelManager, zekoDeviceManager);
        zekoDeviceManager.OnDeviceStateUpdated += DeviceStateUpdated;
        zekoDeviceManager.OnDeviceDisconnected += DeviceDisconnected;
    }

    public event Action<FigureType>? OnConnecting;
    public event Action<IZEKODevice>? OnDeviceFound;
    public event Action<IZEKODevice>? OnDeviceStoppedAdvertising;

    public IEnumerable<IZEKODevice> KnownDevices =>
        zekoDeviceManager.Devices.Where(device => known.GetValueOrDefault(device.DeviceID) == device);
    public bool IsScanning => zekoDeviceManager.ScanState == DeviceManagerState.Scanning;

    public void StartScanning()
    {
        logger.Debug("StartScanning");
        if (!IsScanning) zekoDeviceManager.Scan();
    }

    public void StopScanning()
    {
        logger.Debug("StopScanning");
        zekoDeviceManager.StopScanning();
    }

    public IZEKODevice? GetNearestDevice()
    {
        IZEKODevice[] near = [.. KnownDevices.Where(static device =>
            device.State == DeviceState.DisconnectedAdvertising && device.IsConnectionAllowed())];
        return near.OrderBy(device => !figureModelManager.IsFigureConnected && device.HasFriend() && !near.Any(device.IsFriendOf))
            .ThenByDescending(static device => device.RSSIValue).FirstOrDefault();
    }

    public void ConnectZekoDevice(IFigureModel figureModel, Action<bool> onComplete)
    {
        logger.Debug($"DeviceId: {figureModel.DeviceID}");
        OnConnecting?.Invoke(figureModel.FigureType);
        figureModelManager.Watch(figureModel);
        // The connection stays open until the model requests its end.
        figureModel.OnDisconnect += RequestDisconnectFromDevice;
        _ = new ZekoDeviceConnector(figureModel, Complete, zekoDeviceManager, Timeout);

        void Complete(bool connected)
        {
            logger.Debug($"Connection completed. connected = {connected}.");
            onComplete(connected);
        }
    }

    public void ClearPersistedModeInformationCache() => zekoDeviceManager.ClearPersistedModeInformationCache();

    public void DisconnectAllDevices()
    {
        logger.Debug("Disconnecting all devices.");
        foreach (var figure in figureModelManager.FigureModels.ToArray()) RequestDisconnectFromDevice(figure.Device);
    }

    public void DisconnectOtherDevices(IFigureModel figureToKeep)
    {
        foreach (var figure in figureModelManager.FigureModels.Where(figure => figure != figureToKeep).ToArray())
            RequestDisconnectFromDevice(figure.Device);
    }

    private void RequestDisconnectFromDevice(IZEKODevice device)
    {
        logger.Debug($"Requesting disconnect from DeviceID: {device.DeviceID}");
        zekoDeviceManager.DisconnectDevice(device);
    }

    private void DeviceDisconnected(IZEKODevice device, DeviceDisconnectReason reason)
    {
        logger.Debug($"Device: {device.DeviceID} disconnected with reason: {reason}");
        if (figureModelManager.IsDeviceConnected(device.DeviceID)) figureModelManager.Remove(device.DeviceID);
    }

    private void DeviceStateUpdated(IZEKODevice device, DeviceState old, DeviceState now)
    {
        logger.Debug($"DeviceId: {device.DeviceID} state changed old: {old} new: {now}, unique: {device.GetHashCode()}");
        if (antiFlickerRoutines.Remove(device.DeviceID, out var waiting)) waiting.Stop();
        if (now == DeviceState.DisconnectedNotAdvertising)
        {
            logger.Debug($"DeviceStoppedAdvertising with id: {device.DeviceID}");
            antiFlickerRoutines[device.DeviceID] = Routine.Start(ReportAsGone(device));
        }
        else if (now == DeviceState.DisconnectedAdvertising) Routine.Start(ReportAsFound(device));
    }

    private IEnumerator ReportAsGone(IZEKODevice device)
    {
        yield return Wait.Seconds(AntiFlickerInterval);
        OnDeviceStoppedAdvertising?.Invoke(device);
    }

    /// <summary>Waits for the manufacturer's data, because only these show whether the figure is connected to another device.</summary>
    private IEnumerator ReportAsFound(IZEKODevice device)
    {
        var hasData = false;
        device.OnManufacturerDataUpdated += Updated;
        for (var until = Clock.Now + LongestWaitForManufacturerData; !hasData && Clock.Now < until;) yield return null;
        device.OnManufacturerDataUpdated -= Updated;
        known[device.DeviceID] = device;
        if (device.State != DeviceState.DisconnectedAdvertising || !device.IsConnectionAllowed()) yield break;
        logger.Debug($"Found device with id: {device.DeviceID}");
        OnDeviceFound?.Invoke(device);

        void Updated(IZEKODevice sender, ZEKOManufacturerData before, ZEKOManufacturerData? after) => hasData = true;
    }
}
