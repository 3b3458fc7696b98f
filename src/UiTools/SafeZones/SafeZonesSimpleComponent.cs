using Engine.Objects;

namespace UiTools.SafeZones;

/// <summary>A safe zone with settings of its own.</summary>
public sealed class SafeZonesSimpleComponent : BaseSafeZoneComponent
{
    [field: Designed] public SafeZoneSettings Settings { get; set; } = new();

    public override void Refresh() => ApplySafeZones(Settings);
}
