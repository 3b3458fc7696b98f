using System.Net.Sockets;
using Bridges.Bluetooth.TextProtocol;
using Engine.Time;
using Tmds.DBus.Protocol;

namespace Radio;

/// <param name="Id">Reported when the packet is dropped; −1 when the sender does not need that.</param>
/// <param name="SequenceNumber">Reported once the packet has left, where the sender asks for that.</param>
internal readonly record struct Packet(string Service, string Characteristic, byte[] Data, int Id, int? SequenceNumber)
{
    public void TellDropped(string device, Action<string> tell)
    {
        if (Id != -1) tell(ModuleEvents.Dropped(device, Service, Characteristic, Id));
    }
}

/// <summary>One link to a device, from the request for it to its end.</summary>
/// <param name="main">The service by which the app knows what kind of device it is.</param>
/// <param name="ports">Those that the device has now.</param>
/// <param name="isAnswered">Whether the device acknowledges each packet.</param>
internal sealed class Link(string path, string main, IReadOnlyDictionary<(string Service, string Uuid), Port> ports,
    BluetoothService service, Action<string> tell, bool isAnswered) : IDisposable
{
    public const int SmallestMtu = 23;
    private const double SecondsToResolve = 20, SecondsToSubscribe = 5;

    private readonly TaskCompletionSource resolved = new();
    private readonly List<DirectLine> lines = [];

    /// <summary>The lines for outgoing packets by characteristic; null for a characteristic without a line of its own.</summary>
    private readonly Dictionary<string, DirectLine?> linesOut = [];
    private readonly Queue<Packet> waiting = [];

    /// <summary>Texts that arrived before the app knew of the link.</summary>
    private readonly List<string> early = [];
    private SendWindow? window = isAnswered ? null : new(packets: 20, seconds: 0.001);
    private bool isSending, isOver;

    /// <summary>Whether the app can use the link.</summary>
    public bool IsOpen { get; set; }
    public int Mtu { get; private set; } = SmallestMtu;

    /// <summary>The service knows what the device offers.</summary>
    public void Resolve() => resolved.TrySetResult();

    /// <summary>Asks the service for the link, and to hear the device.</summary>
    /// <exception cref="OperationCanceledException">The link has ended meanwhile.</exception>
    public async Task Open(HashSet<string> notifying)
    {
        await service.Call(path, BluetoothService.Device, "Connect");
        await Task.WhenAny(resolved.Task, Frames.Delay(SecondsToResolve));
        await service.ListAgain(path);
        StopIfOver();
        if (!resolved.Task.IsCompleted || !ports.Values.Any(IsMain)) throw new TimeoutException("The device does not say what it offers.");
        await ListenToAll(notifying);
        StopIfOver();
        if (lines.Count == 0) await AskForMtu(ports.Values.First()); // else a line has told it
    }

    public void TellEarly()
    {
        foreach (var text in early) tell(text);
        early.Clear();
    }

    public void Receive(Port port, byte[] data)
    {
        var text = ModuleEvents.Received(path, port.Service, port.Uuid, data);
        if (IsOpen) tell(text);
        else early.Add(text);
    }

    public void SetWindow(int packets, double seconds)
    {
        if (window is not null) window = new(packets, seconds);
    }

    public void Send(Packet packet)
    {
        waiting.Enqueue(packet);
        if (!isSending) SendAll();
    }

    public void Dispose()
    {
        isOver = true;
        foreach (var line in lines) line.Dispose();
        while (waiting.TryDequeue(out var packet)) packet.TellDropped(path, tell);
    }

    private void StopIfOver()
    {
        if (isOver) throw new OperationCanceledException();
    }

    private bool IsMain(Port port) => port.Service == main;

    /// <summary>Only the main service has to be heard: the others may refuse that, or not answer.</summary>
    private async Task ListenToAll(HashSet<string> notifying)
    {
        var wanted = ports.Values.Where(port => notifying.Contains(port.Uuid)).ToLookup(IsMain);
        await Task.WhenAll(wanted[true].Select(Subscribe));
        StopIfOver();
        try { await Task.WhenAll(wanted[false].Select(Subscribe)); }
        catch (Exception error) when (error is DBusErrorReplyException or TimeoutException)
        {
            tell(ModuleEvents.Log($"Only a part of the device is heard: {error.Message}", "warn"));
        }

        async Task Subscribe(Port port)
        {
            var listening = Listen(port);
            if (await Task.WhenAny(listening, Frames.Delay(SecondsToSubscribe)) != listening)
                throw new TimeoutException($"The device does not answer at {port.Uuid}.");
            await listening;
        }
    }

    private async Task Listen(Port port)
    {
        if (port.HasLineIn && await Acquire(port, "AcquireNotify") is { } line)
        {
            Mtu = Math.Max(line.Mtu, SmallestMtu);
            line.Listen(data =>
            {
                if (!isOver) Receive(port, data);
            });
            return;
        }
        try { await service.Call(port.Path, BluetoothService.Characteristic, "StartNotify"); }
        catch (DBusErrorReplyException error) when (error.ErrorName == BluetoothService.InProgress) { } // it goes on from the last link
    }

    /// <summary>A line of the characteristic's own, which ends with the link; null if the service has none for it.</summary>
    private async Task<DirectLine?> Acquire(Port port, string method)
    {
        var line = await service.Acquire(port.Path, method);
        if (line is not null) lines.Add(line);
        if (isOver) line?.Dispose();
        StopIfOver();
        return line;
    }

    private async Task AskForMtu(Port port)
    {
        try { Mtu = Math.Max(await service.ReadMtu(port.Path), SmallestMtu); }
        catch (DBusErrorReplyException) { } // an old service; the smallest size always works
    }

    /// <summary>Sends the waiting packets one after the other, so that none overtakes another.</summary>
    private async void SendAll()
    {
        isSending = true;
        while (waiting.TryDequeue(out var packet))
        {
            while (window?.Take(Clock.Running) is > 0 and var seconds) await Hold(seconds);
            try
            {
                StopIfOver();
                await Write(ports[(packet.Service, packet.Characteristic)], packet.Data);
                tell(packet.SequenceNumber is { } number ? ModuleEvents.Transmitted(path, packet.Service, packet.Characteristic, number)
                    : ModuleEvents.Sent(path, packet.Service, packet.Characteristic));
            }
            catch (Exception error) when (error is DBusExceptionBase or SocketException or ObjectDisposedException
                or OperationCanceledException or KeyNotFoundException)
            {
                packet.TellDropped(path, tell);
            }
        }
        isSending = false;
    }

    /// <summary>
    /// Waits until the next packet may leave. During a transfer that is much shorter than a frame, and than any timer can
    /// wait.
    /// </summary>
    private static async Task Hold(double seconds)
    {
        if (Clock.IsHandDriven || seconds > 0.001) await Frames.Delay(seconds);
        else for (var until = Clock.Running + seconds; Clock.Running < until;) await Task.Yield();
    }

    private async ValueTask Write(Port port, byte[] data)
    {
        if (!isAnswered && port.HasLineOut && !linesOut.ContainsKey(port.Path))
            linesOut[port.Path] = await Acquire(port, "AcquireWrite");
        if (!isAnswered && linesOut.GetValueOrDefault(port.Path) is { } line) await line.Write(data);
        else await service.Write(port.Path, data, isAnswered);
    }
}
