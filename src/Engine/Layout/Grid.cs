using System.Numerics;
using Engine.Objects;

namespace Engine.Layout;

/// <summary>Arranges children in cells of equal size.</summary>
public sealed class Grid : Group
{
    [Designed] private Vector2 cell = new(100), spacing;
    [Designed] private int columns, rows;
    [Designed] private bool goesDownFirst;

    public Vector2 Cell { get => cell; set => Set(ref cell, value); }
    public Vector2 Spacing { get => spacing; set => Set(ref spacing, value); }

    /// <summary>The fixed number of columns; 0 for as many as fit.</summary>
    public int Columns { get => columns; set => Set(ref columns, value); }

    /// <summary>The fixed number of rows; used only if <see cref="Columns"/> is 0.</summary>
    public int Rows { get => rows; set => Set(ref rows, value); }

    /// <summary>Whether the cells are filled column by column.</summary>
    public bool GoesDownFirst { get => goesDownFirst; set => Set(ref goesDownFirst, value); }

    public override SizeWish WishFor(Axis axis)
    {
        var count = Members.Count;
        if (axis == Axis.Horizontal)
        {
            var (least, wished) = columns > 0 ? (columns, columns)
                : rows > 0 ? (Parts(count, rows), Parts(count, rows))
                : (1, (int)MathF.Ceiling(MathF.Sqrt(count)));
            return new(Length(least, cell.X, spacing.X) + Padding.Across, Length(wished, cell.X, spacing.X) + Padding.Across,
                SizeWish.Unset);
        }
        var height = Length(Shape(count).Y, cell.Y, spacing.Y) + Padding.Along;
        return new(height, height, SizeWish.Unset);
    }

    public override void Arrange(Axis axis)
    {
        var members = Members;
        // The number of columns may depend on the height, so children are placed only when both sizes are known.
        if (axis == Axis.Horizontal)
        {
            foreach (var child in members) Put(child, Axis.Horizontal, 0, cell.X);
            return;
        }
        var shape = Shape(members.Count);
        var used = new Vector2(Length(shape.X, cell.X, spacing.X), Length(shape.Y, cell.Y, spacing.Y));
        var start = new Vector2(
            Padding.Left + (Rect.Width - Padding.Across - used.X) * AlignPart(Axis.Horizontal),
            Padding.Top + (Rect.Height - Padding.Along - used.Y) * AlignPart(Axis.Vertical));
        for (var i = 0; i < members.Count; i++)
        {
            var (column, row) = goesDownFirst ? (i / shape.Y, i % shape.Y) : (i % shape.X, i / shape.X);
            Put(members[i], Axis.Horizontal, start.X + column * (cell.X + spacing.X), cell.X);
            Put(members[i], Axis.Vertical, start.Y + row * (cell.Y + spacing.Y), cell.Y);
        }
    }

    /// <summary>Returns the columns and rows that hold <paramref name="count"/> children.</summary>
    private (int X, int Y) Shape(int count)
    {
        if (count == 0) return (0, 0);
        if (columns > 0) return Tight(columns, Parts(count, columns));
        if (rows > 0) return Tight(Parts(count, rows), rows);
        if (goesDownFirst)
        {
            var down = Math.Clamp(Fitting(Rect.Height - Padding.Along, cell.Y, spacing.Y), 1, count);
            return (Parts(count, down), down);
        }
        var across = Math.Clamp(Fitting(Rect.Width - Padding.Across, cell.X, spacing.X), 1, count);
        return (across, Parts(count, across));

        // With fewer children than the fixed number, only the cells in use count.
        (int, int) Tight(int x, int y) => goesDownFirst ? (x, Math.Min(y, count)) : (Math.Min(x, count), y);
    }

    private static int Parts(int count, int by) => (count + by - 1) / by;
    private static int Fitting(float room, float cell, float spacing) => (int)((room + spacing + 0.001f) / Math.Max(1, cell + spacing));
    private static float Length(int count, float cell, float spacing) => count == 0 ? 0 : count * (cell + spacing) - spacing;
}
