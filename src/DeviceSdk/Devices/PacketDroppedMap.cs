namespace DeviceSdk.Devices;

/// <summary>Told when a packet never left.</summary>
public interface IPacketDropFeedback
{
    void OnDropped();
}

/// <param name="Group">Packets of one group may replace each other while they wait.</param>
public readonly record struct PacketDroppingInfo(int Group, IPacketDropFeedback Feedback);

/// <summary>
/// Who to tell when a packet is dropped. Nobody reports the packets that did leave, so the map does not keep their
/// senders alive, and clears them out whenever it has doubled.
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
