namespace DeviceSdk.Devices;

/// <summary>Is told when a packet has been dropped before it could be sent.</summary>
public interface IPacketDropFeedback
{
    void OnDropped();
}

/// <param name="Group">Packets of one group may replace each other while they wait.</param>
public readonly record struct PacketDroppingInfo(int Group, IPacketDropFeedback Feedback);

/// <summary>
/// The senders to tell when a packet is dropped, by packet id. Packets that were sent are never reported, so the map does
/// not keep their senders alive, and removes dead entries whenever it has doubled in size.
/// </summary>
internal sealed class PacketDroppedMap
{
    private const int TRIVIALITY_THRESHOLD = 16;

    private readonly Dictionary<int, WeakReference<IPacketDropFeedback>> table = [];
    private int nextPruningSize = TRIVIALITY_THRESHOLD;

    public int Count => table.Count;

    public bool ContainsKey(int packetID) => table.ContainsKey(packetID);

    public void Add(int packetID, IPacketDropFeedback feedback)
    {
        if (table.Count >= nextPruningSize)
        {
            foreach (var (id, sender) in table)
                if (!sender.TryGetTarget(out _)) table.Remove(id);
            nextPruningSize = Math.Max(2 * table.Count, TRIVIALITY_THRESHOLD);
        }
        table.Add(packetID, new(feedback));
    }

    public IPacketDropFeedback? TryGetAndRemoveValue(int packetID) =>
        table.Remove(packetID, out var sender) && sender.TryGetTarget(out var feedback) ? feedback : null;
}
