using Engine.Objects;
using ModelToolkit.Rendering;

namespace InstructionsPlatform.Arrows;

/// <summary>Keeps lines in groups. All lines of one owner are shown and hidden together.</summary>
public sealed class LineController(SceneObject root, string name)
{
    private readonly SceneObject container = new(name, root);
    private readonly Dictionary<object, List<BaseConfigureRenderer>> lines = new(ReferenceEqualityComparer.Instance);

    /// <summary>Adds a line, which is hidden at first.</summary>
    public void AddLine<T>(object owner, LineData data, RenderingLayer layer) where T : BaseConfigureRenderer, new()
    {
        var line = new SceneObject(typeof(T).Name, container) { Layer = layer.GetMask() };
        var renderer = line.Add<T>(made => made.Data = data);
        line.Active = false;
        if (!lines.TryGetValue(owner, out var same)) lines.Add(owner, same = []);
        same.Add(renderer);
    }

    public IReadOnlyList<BaseConfigureRenderer> GetLines(object owner) => lines.GetValueOrDefault(owner) ?? [];

    public void Show(object owner)
    {
        container.Active = true;
        foreach (var line in GetLines(owner)) line.Show();
    }

    public void HideAll()
    {
        foreach (var line in lines.Values.SelectMany(static same => same)) line.Object.Active = false;
    }

    /// <summary>Shows or hides all lines at once, without changing which groups are switched on.</summary>
    public void Toggle(bool on) => container.Active = on;

    public void Clear()
    {
        // The camera may leap to the next step within this frame.
        foreach (var line in lines.Values.SelectMany(static same => same)) line.Object.DestroyNow();
        lines.Clear();
    }
}
