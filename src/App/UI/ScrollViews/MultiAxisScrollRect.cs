using Engine.Controls;
using Engine.Input;

namespace App.UI.ScrollViews;

/// <summary>A list inside a row of lists: it handles drags in its own direction, and passes sideways drags to the row.</summary>
public sealed class MultiAxisScrollRect : ScrollView
{
    private ScrollView? parentScrollRect;
    private bool isHorizontalScrolling;

    public void SetParentScrollRect(ScrollView? scrollRect) => parentScrollRect = scrollRect;

    public override void DragBegan(Pointer pointer)
    {
        var way = pointer.Position - pointer.PressPosition;
        isHorizontalScrolling = MathF.Abs(way.X) > MathF.Abs(way.Y);
        if (isHorizontalScrolling) parentScrollRect?.DragBegan(pointer);
        else base.DragBegan(pointer);
    }

    public override void Dragged(Pointer pointer)
    {
        if (isHorizontalScrolling) parentScrollRect?.Dragged(pointer);
        else base.Dragged(pointer);
    }

    public override void DragEnded(Pointer pointer)
    {
        base.DragEnded(pointer);
        parentScrollRect?.DragEnded(pointer);
    }

    protected override void Created() => parentScrollRect ??= Object.Parent?.FindAbove<ScrollView>();
}
