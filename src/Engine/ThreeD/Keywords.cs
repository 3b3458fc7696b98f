using Engine.Objects;

namespace Engine.ThreeD;

/// <summary>Switches that are defined as macros in shaders.</summary>
public sealed class Keywords
{
    private readonly SortedSet<string> on = new(StringComparer.Ordinal);

    public int Version { get; private set; }
    public IReadOnlyCollection<string> On => on;

    public bool this[string keyword]
    {
        get => on.Contains(keyword);
        set
        {
            if (!(value ? on.Add(keyword) : on.Remove(keyword))) return;
            Version++;
            Redraw.Ask();
        }
    }

    internal void CopyFrom(Keywords other)
    {
        on.Clear();
        on.UnionWith(other.on);
        Version++;
    }
}
