namespace FigureSimulator.Toys;

/// <summary>One service that a toy offers when connected. A toy can have several; the first is the one it advertises.</summary>
public abstract class RadioService(Toy toy, string uuid)
{
    /// <summary>In lower case.</summary>
    public string Uuid { get; } = uuid;

    protected Toy Toy { get; } = toy;

    /// <summary>The app has connected; what is sent now is the first it hears.</summary>
    protected internal virtual void LinkUp() { }

    protected internal virtual void LinkDown() { }

    protected internal abstract void Receive(string characteristic, byte[] data);

    protected void Notify(string characteristic, byte[] data) => Toy.Notify(Uuid, characteristic, data);
}
