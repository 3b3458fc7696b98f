using Bridges.Bluetooth;
using Bridges.Bluetooth.TextProtocol;
using FigureSimulator;
using FigureSimulator.Radio;
using Radio;

namespace Desktop;

/// <summary>
/// Combines simulated toys and real devices. The app knows one adapter, the simulated one; the machine's own listens as
/// well, and each command goes to the one that has the device.
/// </summary>
internal sealed class SharedAir : ITRILNative, IDisposable
{
    private readonly ITRILNative simulated = TRILNative.getInstance();
    private readonly ToyBox toys;
    private bool isScanning;

    /// <param name="busAddress">Where the machine's Bluetooth service is; null for its usual place.</param>
    public SharedAir(ToyBox toys, string? busAddress)
    {
        this.toys = toys;
        Radio = new(Hear, busAddress);
        Radio.StatusChanged += () =>
        {
            if (Radio.Status == RadioStatus.On && isScanning) Scan(true);
        };
        toys.TextPassed += Follow;
        TRILNative.Instance = this;
    }

    public SystemRadio Radio { get; }

    public void handleMessageFromPlovo(string message)
    {
        var words = message.Split('|', 3);
        var isForAll = words[0] is "Initialize" or "SetScanState" or "SetLogLevel";
        var isReal = !isForAll && words.Length > 1 && SystemRadio.Owns(words[1]);
        if (!isReal) simulated.handleMessageFromPlovo(message);
        if (isReal || isForAll) Radio.handleMessageFromPlovo(message);
    }

    public void Dispose()
    {
        toys.TextPassed -= Follow;
        Radio.Dispose();
    }

    private static void Hear(string text)
    {
        if (!text.StartsWith("ScanStateChanged|", StringComparison.Ordinal)) ModuleEvents.Tell(text);
    }

    private void Scan(bool on) => Radio.handleMessageFromPlovo($"SetScanState|{(on ? 'T' : 'F')}");

    private void Follow(ModuleText text)
    {
        if (text.FromApp || !text.Text.StartsWith("ScanStateChanged|", StringComparison.Ordinal)) return;
        isScanning = text.Text == ModuleEvents.ScanState(AdapterScanState.Scanning);
        if (toys.IsBluetoothOn) return;
        Scan(false);
        Radio.ForgetAll("Bluetooth was switched off.");
    }
}
