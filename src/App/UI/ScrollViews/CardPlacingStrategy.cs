using Engine.Objects;

namespace App.UI.ScrollViews;

/// <summary>Says where the next card of a scroll view goes.</summary>
public abstract class CardPlacingStrategy : Component
{
    /// <summary>The object under which it belongs; each call counts as a card.</summary>
    public abstract SceneObject GetNextTransform();

    public virtual void ResetStrategy() { }
}

/// <summary>All cards to one place.</summary>
public sealed class TransformCardPlacingStrategy : CardPlacingStrategy
{
    [field: Designed] public SceneObject ContentTransform { get; set; } = null!;

    public override SceneObject GetNextTransform() => ContentTransform;
}

/// <summary>One card to each column, and then from the first one on again.</summary>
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
