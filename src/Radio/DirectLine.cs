using System.Net.Sockets;
using Engine.Time;

namespace Radio;

/// <summary>A characteristic's own way to the device, past the bus: one packet after the other, with no question about each.</summary>
internal sealed class DirectLine(SafeSocketHandle handle, int mtu) : IDisposable
{
    private const int LargestPacket = 517;

    private readonly Socket socket = new(handle);

    /// <summary>The length of the link's longest packet, with its header.</summary>
    public int Mtu => mtu;

    /// <summary>Receives until the line ends; each packet arrives on the main thread.</summary>
    public async void Listen(Action<byte[]> hear)
    {
        var buffer = new byte[LargestPacket];
        try
        {
            while (await socket.ReceiveAsync(buffer).ConfigureAwait(false) is > 0 and var length)
            {
                var packet = buffer[..length];
                Loop.Post(() => hear(packet));
            }
        }
        catch (Exception error) when (error is SocketException or ObjectDisposedException) { } // the service tells of the link's end
    }

    /// <exception cref="SocketException">The link has ended.</exception>
    public async ValueTask Write(byte[] packet) => await socket.SendAsync(packet);

    public void Dispose() => socket.Dispose();
}
