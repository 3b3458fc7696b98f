using Engine.Objects;
using Engine.ThreeD;

namespace ModelToolkit.Model;

/// <summary>One brick in the scene.</summary>
public class SceneBrick : Component
{
    public IReadOnlyList<ScenePart> Parts { get; set; } = [];
}

/// <summary>One part of a brick, and what shows it.</summary>
public class ScenePart : Component
{
    public IReadOnlyList<MeshView> Renderers { get; set; } = [];
}
