using Newtonsoft.Json;

namespace App.Figures;

/// <summary>What a figure was when it was last connected.</summary>
public sealed record FigureModelVersions
{
    [JsonProperty("deviceId")] public string DeviceId { get; init; } = "";
    [JsonProperty("figureType")] public string FigureType { get; init; } = "";
    [JsonProperty("hardwareRevision")] public string HardwareRevision { get; init; } = "";
    [JsonProperty("firmwareRevision")] public string FirmwareRevision { get; init; } = "";
    [JsonProperty("assetPackRevision")] public string AssetPackRevision { get; init; } = "";
    [JsonProperty("gameEngineVersion")] public string GameEngineVersion { get; init; } = "";
}
