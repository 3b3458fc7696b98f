namespace App.Figures.Updating;

public enum PayloadType { Firmware = 0, AssetPack = 1 }

/// <summary>An image that is to be put on a figure.</summary>
public sealed record Payload(PayloadType Type, byte[] Content);

/// <summary>What one figure needs to be brought up to date. There is one firmware at most.</summary>
public sealed class DeviceFlashingProcess(bool shouldRestore)
{
    private readonly List<Payload> payloads = [];

    /// <summary>Everything is to be put on the figure anew, also what it has.</summary>
    public bool ShouldRestore { get; } = shouldRestore;

    /// <summary>In the order in which they are to be sent: firmware restarts the figure, so it comes last.</summary>
    public IReadOnlyList<Payload> Payloads => [.. payloads.OrderByDescending(static payload => payload.Type)];

    public bool IsFlashingRequired => payloads.Count > 0;
    public bool HasFirmwarePayload => Has(PayloadType.Firmware);
    public bool HasAssetPackPayload => Has(PayloadType.AssetPack);

    /// <summary>Asset packs alone do not restart a figure.</summary>
    public bool NeedsManualReboot => IsFlashingRequired && !HasFirmwarePayload;

    public void AddPayload(Payload? payload)
    {
        if (payload is null || payload.Type == PayloadType.Firmware && HasFirmwarePayload) return;
        payloads.Add(payload);
    }

    private bool Has(PayloadType type) => payloads.Exists(payload => payload.Type == type);
}
