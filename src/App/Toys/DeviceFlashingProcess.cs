namespace App.Toys;

public enum PayloadType { Firmware = 0, AssetPack = 1 }

/// <summary>An image that is to be installed on a figure.</summary>
public sealed record Payload(PayloadType Type, byte[] Content);

/// <summary>The images that one figure needs; at most one of them is firmware.</summary>
public sealed class DeviceFlashingProcess(bool shouldRestore)
{
    private readonly List<Payload> payloads = [];

    /// <summary>Whether everything is installed again, including current versions.</summary>
    public bool ShouldRestore { get; } = shouldRestore;

    /// <summary>The images in the order in which they are sent. Firmware is the last, because it restarts the figure.</summary>
    public IReadOnlyList<Payload> Payloads => [.. payloads.OrderByDescending(static payload => payload.Type)];

    public bool IsFlashingRequired => payloads.Count > 0;
    public bool HasFirmwarePayload => Has(PayloadType.Firmware);
    public bool HasAssetPackPayload => Has(PayloadType.AssetPack);

    /// <summary>Whether the figure must be restarted by command, because asset packs alone do not restart it.</summary>
    public bool NeedsManualReboot => IsFlashingRequired && !HasFirmwarePayload;

    public void AddPayload(Payload? payload)
    {
        if (payload is null || payload.Type == PayloadType.Firmware && HasFirmwarePayload) return;
        payloads.Add(payload);
    }

    private bool Has(PayloadType type) => payloads.Exists(payload => payload.Type == type);
}
