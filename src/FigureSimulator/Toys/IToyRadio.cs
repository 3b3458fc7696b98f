namespace FigureSimulator.Toys;

/// <summary>The other end of a toy's link.</summary>
public interface IToyRadio
{
    /// <summary>The longest packet of a link that nobody has asked for more.</summary>
    public const int SmallestMtu = 23;

    /// <summary>The longest packet, with its header.</summary>
    int MtuOf(Toy toy);
    void Notify(Toy toy, string service, string characteristic, byte[] data);

    /// <summary>The toy ends the link.</summary>
    void DropLink(Toy toy, string? reason = null);
}
