using Engine;

namespace ModelToolkit.Rendering;

/// <summary>A layer of the scene by its name. Its number is assigned at its first use.</summary>
public sealed class RenderingLayer : IDisposable
{
    private const int None = -1;

    [OutlivesRun("layers keep their numbers as long as the program runs")]
    private static readonly List<RenderingLayer> _layerList = [];

    public RenderingLayer(string name)
    {
        this.name = name;
        _layerList.Add(this);
    }

    public string name { get; }

    /// <summary>The layer's number, not a mask; −1 before it has one.</summary>
    internal int mask { get; set; } = None;

    public static implicit operator RenderingLayer(string name) => new(name);
    public static implicit operator int(RenderingLayer layer) => layer.GetMask();

    /// <summary>The layer's number.</summary>
    public int GetMask()
    {
        if (mask == None) RenderConstants.PrepareLayers();
        if (mask == None) mask = RenderConstants.NumberOf(name);
        return mask;
    }

    public static void ForEachLayer(Action<RenderingLayer> function) => _layerList.ForEach(function);

    public void Dispose() => _layerList.Remove(this);

    public override string ToString() => name;
}
