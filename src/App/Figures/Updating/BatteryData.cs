using Engine.Devices;
using Foundation.Logging;

namespace App.Figures.Updating;

/// <summary>Tells whether the battery of this device, not of the figure, is too low for an update.</summary>
public static class BatteryData
{
    public const float SafeBatteryLimit = 0.35f;

    private static readonly IMoskLogger logger = new MoskLogger(typeof(BatteryData));

    public static bool ShouldShowBatteryWarning()
    {
        var shouldConnect = Device.BatteryLevel < SafeBatteryLimit && !Device.IsCharging;
        logger.Info(
            $"Battery Status. Level: {Device.BatteryLevel}, status: {(Device.IsCharging ? "Charging" : "Discharging")}, "
            + $"should connect charger: {shouldConnect}");
        return shouldConnect;
    }
}
