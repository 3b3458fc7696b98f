using Engine.ThreeD;
using Foundation.Logging;

namespace ModelToolkit.Rendering;

/// <summary>Gives numbers to layer names: the engine's own to those that it knows, free ones to the others.</summary>
public sealed class RenderingLayers
{
    public const int MAX_LAYERS = Layers.Count;

    private readonly List<string> _names = [];
    private readonly string[] _layers = new string[MAX_LAYERS];
    private readonly Dictionary<string, int> _layerData = [];

    public void Init()
    {
        _names.Clear();
        _layerData.Clear();
        Array.Fill(_layers, "");
    }

    public void AddLayer(string name) => _names.Add(name);

    public void PrepareLayers()
    {
        Array.Fill(_layers, "");
        foreach (var name in _names)
            if (Layers.Find(name) is >= 0 and var known) Put(name, known);

        var next = 0;
        foreach (var name in _names)
        {
            if (_layerData.ContainsKey(name)) continue;
            while (next < MAX_LAYERS && _layers[next] != "") next++;
            if (next == MAX_LAYERS)
            {
                ZEKOLogger.LogError("ModelSDK.Rendering", "Maximum number of layers exceeded");
                return;
            }
            Put(name, next);
        }
    }

    /// <summary>For an unknown name, a number that no layer can have.</summary>
    public int GetLayer(string name) => _layerData.GetValueOrDefault(name, MAX_LAYERS + 1);

    public List<string> GetSupportedLayers() => [.. _layers.Select((name, number) => name == "" ? $"--unused_{number}" : name)];

    private void Put(string name, int number)
    {
        _layers[number] = name;
        _layerData[name] = number;
    }
}
