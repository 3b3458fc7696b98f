using Engine.Objects;
using Foundation.Logging;

namespace UiTools.SafeZones;

/// <summary>A safe zone with shared settings.</summary>
public sealed class SafeZonesFromSettingsComponent : BaseSafeZoneComponent
{
    private static readonly ILog log = LogManager.GetLogger<SafeZonesFromSettingsComponent>();

    [field: Designed] public SafeZoneSettings? SettingsObject { get; set; }

    public override void Refresh()
    {
        if (SettingsObject is { } settings) ApplySafeZones(settings);
        else log.Warn("No settings object given");
    }
}
