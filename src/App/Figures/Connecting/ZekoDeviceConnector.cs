using System.Collections;
using App.Counts;
using App.Toys;
using DeviceSdk.Devices;
using Engine.Time;
using Foundation.Logging;

namespace App.Figures.Connecting;

/// <summary>
/// A single attempt to connect a figure. It reports its result once; the caller closes a connection that is only partly open.
/// </summary>
internal sealed class ZekoDeviceConnector
{
    private const double SecondsOfGrace = 2;

    private readonly IMoskLogger logger = new MoskLogger<ZekoDeviceConnector>();
    private readonly IFigureModel figureToConnect;
    private readonly Action<bool> onComplete;
    private Routine? timeout, grace;
    private bool isOver;

    /// <param name="seconds">The time after which the attempt fails.</param>
    public ZekoDeviceConnector(IFigureModel figureToConnect, Action<bool> onComplete, IZEKODeviceManager manager, double seconds)
    {
        (this.figureToConnect, this.onComplete) = (figureToConnect, onComplete);
        var device = figureToConnect.Device;
        logger.Info($"Connect called. isDeviceConnected: {device.State == DeviceState.InterrogationFinished}");
        if (device.State == DeviceState.InterrogationFinished)
        {
            Complete(connected: true);
            return;
        }
        logger.Info($"StartConnecting called, starting timeout routine with {seconds} seconds, then connecting to device.");
        timeout = Routine.Start(FailAfter(seconds));
        device.OnDeviceStateUpdated += DeviceStateUpdated;
        figureToConnect.OnDisconnect += CancelConnection;
        manager.ConnectToDevice(device);
    }

    private void CancelConnection(IZEKODevice device) => Complete(connected: false);

    private IEnumerator FailAfter(double seconds)
    {
        logger.Info($"TimeoutRoutine called, starting timer with the duration of {seconds} seconds.");
        yield return Wait.Seconds(seconds);
        logger.Info($"Timout reached after {seconds} seconds.");
        Complete(connected: false);
    }

    private void DeviceStateUpdated(IZEKODevice device, DeviceState old, DeviceState now)
    {
        logger.Info($"ZekoDeviceConnector - DeviceID: {device.DeviceID} | old DeviceState: {old} | new DeviceState: {now}");
        grace?.Stop();
        switch (now)
        {
            case DeviceState.InterrogationFinished: Complete(connected: true); break;
            case DeviceState.InterrogationFailed: Complete(connected: false); break;
            case DeviceState.DisconnectedAdvertising or DeviceState.DisconnectedNotAdvertising:
                grace = Routine.Start(FailAfter(SecondsOfGrace)); break;
        }
    }

    private void Complete(bool connected)
    {
        if (isOver) return;
        isOver = true;
        timeout?.Stop();
        grace?.Stop();
        figureToConnect.Device.OnDeviceStateUpdated -= DeviceStateUpdated;
        figureToConnect.OnDisconnect -= CancelConnection;
        logger.Info(connected ? "Connection succeeded." : "Connection failed.");
        if (!connected) AnalyticsEventBus.DeviceConnectionFailedEvent.Publish(figureToConnect.ForAnalytics());
        onComplete(connected);
    }
}
