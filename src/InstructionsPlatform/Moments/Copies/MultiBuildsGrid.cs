using System.Numerics;

namespace InstructionsPlatform.Moments.Copies;

/// <summary>A grid for pictures of the same size: two are placed side by side, more in as many rows as columns.</summary>
internal readonly struct MultiBuildsGrid
{
    private readonly Vector2 cell;
    private readonly float filled;
    private readonly int columns;

    /// <param name="size">The size of the whole grid in points.</param>
    /// <param name="padding">The part of each cell that stays empty.</param>
    public MultiBuildsGrid(int itemsCount, Vector2 size, float padding)
    {
        if (padding is < 0 or >= 1)
            throw new ArgumentOutOfRangeException(nameof(padding), $"Padding value must be between 0 and 1, but was {padding}");
        (ItemsCount, filled) = (itemsCount, 1 - padding);
        columns = itemsCount < 3 ? 2 : (int)MathF.Ceiling(MathF.Sqrt(itemsCount));
        cell = size / new Vector2(columns, itemsCount < 3 ? 1 : columns);
    }

    public int ItemsCount { get; }

    public Vector2 GetGridItemSize() => cell * filled;

    /// <summary>Returns the middle of the cell, from the upper left corner of the grid.</summary>
    public Vector2 GetPositionInGrid(int index)
    {
        if (index < 0 || index >= ItemsCount)
            throw new IndexOutOfRangeException(
                $"Trying to access an index={index} that is out of range of the grid's setup count of {ItemsCount}");
        return cell * new Vector2(index % columns + 0.5f, -(index / columns + 0.5f));
    }

    /// <summary>Like <see cref="GetPositionInGrid"/>, but without holes: cells that stay empty are shared between both sides.</summary>
    public Vector2 GetCentredPosition(int index)
    {
        var (row, rows) = (index / columns, (ItemsCount + columns - 1) / columns);
        var inRow = row < rows - 1 ? columns : ItemsCount - row * columns;
        var emptyRows = ItemsCount < 3 ? 0 : columns - rows;
        return GetPositionInGrid(index) + cell * new Vector2(columns - inRow, -emptyRows) / 2;
    }
}
