/*
 * Wraps a radio for tests that move the clock by hand: texts go in through Say, and all answers
 * gather in one list that the waiting methods search by their beginnings. Begin comes first, then
 * Connect for each toy. The list keeps old answers until Forget, so a wait for something that has
 * happened before is met at once unless the list was cleared.
 */
using Bridges.Bluetooth;
using Engine.Time;
using FigureSimulator.Toys;
using Radio;

/// <summary>A program's radio, with all that the program hears from it.</summary>
internal sealed class HeardRadio(string busAddress) : IDisposable
{
    private readonly List<string> heard = [];

    public SystemRadio Radio => field ??= new(heard.Add, busAddress);

    /// <summary>
    /// Builds the object path that the radio uses as a device's id: 02:00:00:00:00:09 on hci0 gives
    /// /org/bluez/hci0/dev_02_00_00_00_00_09.
    /// </summary>
    public static string IdOf(Toy toy, string adapter = "hci0") => $"/org/bluez/{adapter}/dev_{toy.Id.Replace(':', '_')}";

    public void Dispose() => Radio.Dispose();

    public void Begin(bool scans = true)
    {
        Say("Initialize|" + new BleSettings.Filtering { GattServices = GattService.AllServices });
        Until("ScanStateChanged|NotScanning");
        if (scans) Scan();
    }

    public void Scan()
    {
        Say("SetScanState|T");
        Until("ScanStateChanged|Scanning");
    }

    /// <summary>Connects a toy once it has been found.</summary>
    public void Connect(Toy toy, string adapter = "hci0")
    {
        var id = IdOf(toy, adapter);
        Until($"DeviceStateChanged|{id}|Visible|");
        // Drops any Connected text of an earlier link, which would otherwise end the wait below
        // too soon.
        Forget();
        Say($"ConnectToDevice|{id}|{Convert.ToBase64String("sendStrategy=HardAck;autoConnect=false;"u8)}");
        Until($"DeviceConnectionStateChanged|{id}|Connected|%");
    }

    public void Say(string text) => Radio.handleMessageFromPlovo(text);
    public void Forget() => heard.Clear();

    /// <summary>The place of the first such text; −1 if there is none.</summary>
    public int PlaceOf(string text) => heard.FindIndex(one => one.StartsWith(text, StringComparison.Ordinal));
    public bool HasHeard(string text) => PlaceOf(text) >= 0;

    public void Until(string text) => Until(() => HasHeard(text), $"\"{text}\"");

    public void Until(Func<bool> condition, string what) =>
        Assert.True(HandClock.AdvanceUntil(condition, 20), $"{what} did not come, but:\n{string.Join('\n', heard.TakeLast(12))}");
}
