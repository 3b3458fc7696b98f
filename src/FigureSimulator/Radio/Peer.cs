using Bridges.Bluetooth;
using FigureSimulator.Toys;

namespace FigureSimulator.Radio;

/// <summary>What the module knows of a toy that it has heard.</summary>
internal sealed class Peer(Toy toy)
{
    public readonly Toy Toy = toy;

    /// <summary>What the app was last told of the toy's advertising.</summary>
    public string Told = "";
    public Advertisement Advertisement = toy.Advertise();
    public bool IsVisible;
    public double LastHeard;

    public DeviceConnectionState Connection;
    public double ConnectingSince;
    public int Mtu = IToyRadio.SmallestMtu;

    /// <summary>Only for links that are not acknowledged.</summary>
    public SendWindow? Window;
    public readonly Queue<Packet> Waiting = [];

    /// <summary>Whether the next packet may leave now; it then has to.</summary>
    public bool CanTake(double now) => !Toy.IsWriting && (Window is null || Window.TryTake(now));
}

/// <param name="Id">Reported when the packet is dropped; −1 when the sender does not need that.</param>
/// <param name="SequenceNumber">Reported once the packet has left, where the sender asks for that.</param>
internal readonly record struct Packet(string Service, string Characteristic, byte[] Data, int Id, int? SequenceNumber);
