using Engine.Objects;
using Engine.ThreeD;
using InstructionsLibrary.Bricks;

namespace ModelToolkit.Model;

/// <summary>One brick in the scene.</summary>
public class SceneBrick : Component
{
    /// <summary>The brick of the model that it shows.</summary>
    public Brick Brick { get; set; } = null!;

    public IReadOnlyList<ScenePart> Parts { get; set; } = [];
}

/// <summary>One part of a brick, and what shows it.</summary>
public class ScenePart : Component
{
    public IReadOnlyList<MeshView> Renderers { get; set; } = [];
}
