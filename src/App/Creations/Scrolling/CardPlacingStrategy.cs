using Engine.Objects;

namespace App.Creations.Scrolling;

/// <summary>Determines the parent of the next card in a scroll view.</summary>
public abstract class CardPlacingStrategy : Component
{
    /// <summary>Returns the parent of the next card. Each call counts as one card.</summary>
    public abstract SceneObject GetNextTransform();

    public virtual void ResetStrategy() { }
}

/// <summary>Puts all cards under one parent.</summary>
public sealed class TransformCardPlacingStrategy : CardPlacingStrategy
{
    [field: Designed] public SceneObject ContentTransform { get; set; } = null!;

    public override SceneObject GetNextTransform() => ContentTransform;
}

/// <summary>Distributes the cards over the columns in turn.</summary>
public sealed class VerticalColumnsCardPlacingStrategy : CardPlacingStrategy
{
    private int currentColumn;

    [field: Designed] public List<SceneObject> Columns { get; set; } = [];

    public override SceneObject GetNextTransform()
    {
        if (currentColumn >= Columns.Count) currentColumn = 0;
        return Columns[currentColumn++];
    }

    public override void ResetStrategy() => currentColumn = 0;
}
