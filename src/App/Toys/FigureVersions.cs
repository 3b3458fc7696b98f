using AssetPacks;
using Newtonsoft.Json;

namespace App.Toys;

/// <summary>The versions that a figure reports. Older figures report only the first two.</summary>
public sealed record FigureVersionComposite(
    VersionModel AssetVersionNumber, VersionModel LastAttemptedAssetVersionNumber, VersionModel AssetVersionNumberExpectedByGame,
    VersionModel GameEngineVersionExpectedByGame, VersionModel GameEngineVersion)
{
    /// <summary>The value of versions that were not reported.</summary>
    public static VersionModel InvalidVersion => new(-1, -1, -1, -1);

    public static IReadOnlyList<VersionModel> CorruptVersions { get; } = [VersionModel.FromUInt32(0),
        VersionModel.FromUInt32(uint.MaxValue)];

    public bool LastUpgradeFail => AssetVersionNumber != LastAttemptedAssetVersionNumber;
    public bool AssetVersionCorrupt => CorruptVersions.Contains(AssetVersionNumber);
    public bool LastAttemptedAssetVersionCorrupt => CorruptVersions.Contains(LastAttemptedAssetVersionNumber);
    public bool GameAssetPackMismatch => AssetVersionNumber != AssetVersionNumberExpectedByGame;
    public bool IsAssetPackCorrupted => LastUpgradeFail || AssetVersionCorrupt || LastAttemptedAssetVersionCorrupt || GameAssetPackMismatch;
    public bool GameExpectsNewerGameEngine => GameEngineVersionExpectedByGame > GameEngineVersion;

    /// <summary>What a corrupted pack expects says nothing.</summary>
    public bool NeedsNewerGameEngine => !IsAssetPackCorrupted && GameExpectsNewerGameEngine;
}

/// <summary>The versions of a figure when it was last connected.</summary>
public sealed record FigureModelVersions
{
    [JsonConstructor]
    public FigureModelVersions()
    {
    }

    public FigureModelVersions(IFigureModel figure)
    {
        DeviceId = DeviceInfoSerializer.DeserializedDeviceInfo(figure.DeviceName).DeviceID;
        FigureType = figure.FigureType.ToString();
        HardwareRevision = figure.Device.DeviceInfo?.HardwareRevision.ToString() ?? "";
        FirmwareRevision = figure.Device.DeviceInfo?.FirmwareRevision.ToString() ?? "";
        AssetPackRevision = figure.AssetPackVersion?.ToString() ?? "";
        GameEngineVersion = figure.GameEngineVersion?.ToString() ?? "";
    }

    [JsonProperty("deviceId")] public string DeviceId { get; init; } = "";
    [JsonProperty("figureType")] public string FigureType { get; init; } = "";
    [JsonProperty("hardwareRevision")] public string HardwareRevision { get; init; } = "";
    [JsonProperty("firmwareRevision")] public string FirmwareRevision { get; init; } = "";
    [JsonProperty("assetPackRevision")] public string AssetPackRevision { get; init; } = "";
    [JsonProperty("gameEngineVersion")] public string GameEngineVersion { get; init; } = "";
}
