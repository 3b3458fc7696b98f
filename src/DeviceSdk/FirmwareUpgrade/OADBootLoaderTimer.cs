using System.Collections;
using DeviceSdk.Devices;
using Engine.Time;
using Foundation.Logging;

namespace DeviceSdk.FirmwareUpgrade;

/// <summary>Waits a moment for a device to say that it enters its boot mode; calls back with false when it does not.</summary>
internal sealed class OADBootLoaderTimer
{
    public const double MINIMUM_RESPONSE_TIME = 1.5;

    private static readonly ILog log = LogManager.GetLogger<OADBootLoaderTimer>();

    private readonly Routine routine;

    public OADBootLoaderTimer(IZEKODevice device, Action<bool> onCompletion)
    {
        log.Debug("OADBootLoaderTimer created");
        routine = Routine.Start(Wait());

        IEnumerator Wait()
        {
            yield return Engine.Time.Wait.Seconds(MINIMUM_RESPONSE_TIME);
            log.Debug("Bootloader mode minimum-timer triggered");
            if (device.IsBootLoader) yield break;
            log.Warn("The wait for 'bootloader' response aborted: Hub bootloader response missing at global timeout");
            onCompletion(false);
        }
    }

    public void Stop() => routine.Stop();
}
