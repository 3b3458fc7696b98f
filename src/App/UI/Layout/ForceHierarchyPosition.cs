using Engine.Objects;

namespace App.UI.Layout;

/// <summary>Keeps its object the first or last of its siblings, also when others are added.</summary>
public sealed class ForceHierarchyPosition : Component
{
    public enum HierarchyPosition { LastSibling = 0, FirstSibling = 1 }

    [field: Designed] public HierarchyPosition Position { get; set; }

    public void UpdatePosition()
    {
        if (Object.Parent is not { } parent) return;
        var wanted = Position == HierarchyPosition.FirstSibling ? 0 : parent.ChildCount - 1;
        if (Object.ChildIndex != wanted) Object.ChildIndex = wanted;
    }

    protected override void Started() => UpdatePosition();
    protected override void EachFrame() => UpdatePosition();
}
