using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Objects;
using SkiaSharp;

namespace Engine.Layout;

/// <summary>
/// All elements below a canvas as one flat list, from back to front. It is rebuilt only when objects are added, removed or reordered; an
/// element that moves keeps its entry and gets a new matrix.
/// </summary>
internal sealed class DrawingOrder(Canvas canvas)
{
    private const int None = -1;

    private enum Kind : byte { Element, BeginMask, EndMask }

    private struct Step
    {
        public Kind Kind;
        public Element? Element;
        public Mask? Mask;
        public UiRect Rect;
        public int Group;
        public int WithinMask;
        public int Version;
        public Vector2 Size;
        public SKMatrix Matrix;
    }

    private struct Group
    {
        public UiGroup Owner;
        public int Above;
        public float Opacity;
    }

    private readonly List<Step> steps = [];
    private readonly List<Group> groups = [];
    private int order = None;
    private SKMatrix frame;

    /// <summary>Draws the elements onto a surface with this many pixels, y counted from the top.</summary>
    public void Draw(SKCanvas surface, in SKMatrix frame)
    {
        Refresh();
        var isElsewhere = frame != this.frame;
        this.frame = frame;
        foreach (ref var group in CollectionsMarshal.AsSpan(groups))
            group.Opacity = group.Owner.Opacity * (group.Above == None ? 1 : groups[group.Above].Opacity);

        foreach (ref var step in CollectionsMarshal.AsSpan(steps))
        {
            var opacity = step.Group == None ? 1 : groups[step.Group].Opacity;
            if (opacity <= 0 && step.Kind == Kind.Element) continue;
            if (step.Version != step.Rect.Version || isElsewhere) Place(ref step);
            surface.SetMatrix(step.Matrix);
            switch (step.Kind)
            {
                case Kind.Element:
                    if (step.Size.X > 0 && step.Size.Y > 0) Draw(surface, step.Element!, step.Size, opacity);
                    break;
                case Kind.BeginMask: step.Mask!.Begin(surface, step.Element, step.Size); break;
                case Kind.EndMask: step.Mask!.End(surface, step.Element, step.Matrix, step.Size); break;
            }
        }
    }

    /// <summary>Returns the topmost element that catches touches at a point in the world.</summary>
    public Element? At(Vector2 point)
    {
        Refresh();
        for (var i = steps.Count - 1; i >= 0; i--)
        {
            var step = steps[i];
            if (step.Kind == Kind.Element && Covers(step, point) && step.Element!.IsTouchable && MasksShow(step.WithinMask, point))
                return step.Element;
        }
        return null;
    }

    private static void Draw(SKCanvas surface, Element element, Vector2 size, float opacity)
    {
        var saved = surface.SaveCount;
        try { element.DrawWithMaterial(surface, size, opacity); }
        catch (Exception error)
        {
            EngineLog.Error(error, element);
            surface.RestoreToCount(saved);
        }
    }

    private static bool Covers(in Step step, Vector2 point)
    {
        if (step.Rect.ToLocal == default) return false; // an element with a scale of 0 has no area
        var (local, size) = (step.Rect.PointToLocal(new(point, 0)), step.Rect.Size);
        var inside = new Vector2(local.X - step.Rect.Min.X, step.Rect.Max.Y - local.Y);
        return inside.X >= 0 && inside.Y >= 0 && inside.X < size.X && inside.Y < size.Y
            && (step.Element?.Covers(inside, size) ?? true);
    }

    private bool MasksShow(int mask, Vector2 point)
    {
        for (; mask != None; mask = steps[mask].WithinMask)
            if (!Covers(steps[mask], point)) return false;
        return true;
    }

    private void Place(ref Step step)
    {
        var (world, min, max) = (step.Rect.ToWorld, step.Rect.Min, step.Rect.Max);
        step.Version = step.Rect.Version;
        step.Size = max - min;
        // Converts from the rectangle's top left corner (y down) to the world (y up) and on to the surface (y down).
        var left = min.X * world.M11 + max.Y * world.M21 + world.M41;
        var top = min.X * world.M12 + max.Y * world.M22 + world.M42;
        step.Matrix = new(
            frame.ScaleX * world.M11 + frame.SkewX * world.M12, -frame.ScaleX * world.M21 - frame.SkewX * world.M22,
            frame.ScaleX * left + frame.SkewX * top + frame.TransX,
            frame.SkewY * world.M11 + frame.ScaleY * world.M12, -frame.SkewY * world.M21 - frame.ScaleY * world.M22,
            frame.SkewY * left + frame.ScaleY * top + frame.TransY,
            0, 0, 1);
    }

    private void Refresh()
    {
        if (order == Redraw.Order) return;
        order = Redraw.Order;
        steps.Clear();
        groups.Clear();
        Add(canvas.Object, GroupsAbove(canvas.Object.Parent), None);
    }

    private int GroupsAbove(SceneObject? at)
    {
        if (at is null) return None;
        var above = GroupsAbove(at.Parent);
        return at.Get<UiGroup>() is { On: true } group ? Enter(group, above) : above;
    }

    private int Enter(UiGroup group, int above)
    {
        groups.Add(new() { Owner = group, Above = above });
        return groups.Count - 1;
    }

    private void Add(SceneObject at, int group, int mask)
    {
        if (!at.ActiveInScene || at.Place is not UiRect rect) return;
        if (at != canvas.Object && at.Get<Canvas>() is { IsActiveAndOn: true, IsApart: true }) return;

        Mask? cut = null;
        Element? shape = null;
        foreach (var component in at.ComponentList)
        {
            if (!component.On) continue;
            if (component is UiGroup own) group = Enter(own, group);
            else if (component is Mask found) cut = found;
            else if (component is Element element) shape ??= element;
        }
        foreach (var component in at.ComponentList)
            if (component is Element { On: true } element && (element != shape || cut is not { ShowsPicture: false }))
                steps.Add(new() { Kind = Kind.Element, Element = element, Rect = rect, Group = group, WithinMask = mask, Version = None });

        var step = new Step { Mask = cut, Element = shape, Rect = rect, Group = group, Version = None };
        if (cut is not null)
        {
            steps.Add(step with { Kind = Kind.BeginMask, WithinMask = mask });
            mask = steps.Count - 1;
        }
        foreach (var child in at.Children) Add(child, group, mask);
        if (cut is not null) steps.Add(step with { Kind = Kind.EndMask, WithinMask = mask });
    }
}
