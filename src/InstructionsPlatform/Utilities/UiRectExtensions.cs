using System.Numerics;
using Engine.Layout;
using Engine.Objects;
using RenderingCore.Quality;

namespace InstructionsPlatform.Utilities;

public static class UiRectExtensions
{
    /// <summary>Returns the height of the column's other children, including the spacing after each of them and the padding.</summary>
    public static float GetOccupiedHeight(this Column column, UiRect? except = null) =>
        OthersOf(column, except).Sum(child => child.Height + column.Spacing) + column.Padding.Top + column.Padding.Bottom;

    /// <summary>Returns the width of the widest other child of the row, including the padding.</summary>
    public static float GetOccupiedWidth(this Row row, UiRect? except = null) =>
        OthersOf(row, except).Select(static child => child.Width).DefaultIfEmpty(0).Max() + row.Padding.Left + row.Padding.Right;

    /// <summary>Returns the lower left corner and the size of the rectangle on the screen.</summary>
    public static (Vector2 Low, Vector2 Size) GetScreenCoordinates(this UiRect rect)
    {
        Span<Vector3> corners = stackalloc Vector3[4];
        rect.WorldCorners(corners);
        var (low, high) = (corners[0], corners[2]);
        return (new(low.X, low.Y), new(high.X - low.X, high.Y - low.Y));
    }

    public static Vector2 GetScreenCenterPosition(this UiRect rect)
    {
        var (low, size) = rect.GetScreenCoordinates();
        return low + size / 2;
    }

    /// <summary>Whether the whole rectangle is on the screen, with a tolerance of a thousandth of a pixel.</summary>
    public static bool IsWithinScreen(this UiRect rect)
    {
        Span<Vector3> corners = stackalloc Vector3[4];
        rect.WorldCorners(corners);
        var (width, height) = QualityManager.GetBaseScreenSize();
        foreach (var corner in corners)
        {
            var (x, y) = (MathF.Round(corner.X, 3), MathF.Round(corner.Y, 3));
            if (x < 0 || y < 0 || x > width || y > height) return false;
        }
        return true;
    }

    /// <summary>Applies the position and size of the other rectangle without changing the anchors.</summary>
    public static void AlignAnchoredPositionAndSize(this UiRect to, UiRect from)
    {
        to.Position2 = from.Position2;
        to.SetWidth(from.Width);
        to.SetHeight(from.Height);
    }

    private static List<UiRect> OthersOf(Component group, UiRect? except)
    {
        var others = new List<UiRect>();
        foreach (var child in group.Object.Children)
            if (child.ActiveInScene && child.Place is UiRect rect && rect != except && child.Get<SizeHints>() is not { IgnoreLayout: true })
                others.Add(rect);
        return others;
    }
}

/// <summary>Sets the size of its rectangle to that of its active children together.</summary>
public sealed class SizeFitFromChildren : Component
{
    [field: Designed] public bool FitWidth { get; set; } = true;
    [field: Designed] public bool FitHeight { get; set; } = true;

    /// <summary>The padding on each side.</summary>
    [field: Designed] public float Padding { get; set; }

    public void AdjustSize()
    {
        var sum = Vector2.Zero;
        foreach (var child in Object.Children)
            if (child.ActiveInScene && child.Place is UiRect rect) sum += rect.ExtraSize;
        if (FitWidth) Rect.SetWidth(sum.X + 2 * Padding);
        if (FitHeight) Rect.SetHeight(sum.Y + 2 * Padding);
    }

    protected override void Started() => AdjustSize();
    protected override void EachFrame() => AdjustSize();
}
