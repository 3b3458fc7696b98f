using System.Numerics;

namespace InstructionsPlatform.Snapshots;

/// <summary>A grid of pictures: each column is as wide as its widest picture, each row as high as its highest one.</summary>
public sealed class EopGrid
{
    /// <param name="items">The sizes of the pictures, row by row.</param>
    public EopGrid(IReadOnlyList<Vector2> items, int rows)
    {
        (ColumnWidths, RowHeights) = (new float[(items.Count + rows - 1) / rows], new float[rows]);
        for (var i = 0; i < items.Count; i++)
        {
            var (row, column) = Math.DivRem(i, ColumnWidths.Length);
            ColumnWidths[column] = MathF.Max(ColumnWidths[column], items[i].X);
            RowHeights[row] = MathF.Max(RowHeights[row], items[i].Y);
        }
    }

    public float[] ColumnWidths { get; }
    public float[] RowHeights { get; }

    /// <summary>Returns the part of the size that does not depend on the scale.</summary>
    public Vector2 GetExtraSize(Vector2 spacing, Vector2 padding)
    {
        var count = new Vector2(ColumnWidths.Length, RowHeights.Length);
        return count * padding + (count - Vector2.One) * spacing;
    }

    public Vector2 GetStrippedSize(float scale) => new Vector2(ColumnWidths.Sum(), RowHeights.Sum()) * scale;
    public Vector2 GetSize(Vector2 spacing, Vector2 padding, float scale) => GetStrippedSize(scale) + GetExtraSize(spacing, padding);
}

/// <summary>Finds the grid in which the pictures have the largest scale.</summary>
public static class CombineGridSolver
{
    /// <summary>
    /// Returns the best grid; of several with the same scale, the one with the fewest rows. Returns null if there is no room.
    /// </summary>
    /// <param name="largestScale">The upper limit for the scale.</param>
    public static (EopGrid BestGridVariant, float SolutionScale)? Solve(IReadOnlyList<Vector2> items, Vector2 spacing, Vector2 padding,
        Vector2 totalSize, float largestScale = float.PositiveInfinity, int mostColumns = int.MaxValue)
    {
        (EopGrid, float SolutionScale)? best = null;
        for (var rows = (items.Count - 1) / mostColumns + 1; rows <= items.Count; rows++)
        {
            var grid = new EopGrid(items, rows);
            var fitting = (totalSize - grid.GetExtraSize(spacing, padding)) / grid.GetStrippedSize(1);
            var scale = MathF.Min(MathF.Min(fitting.X, fitting.Y), largestScale);
            if (scale > (best?.SolutionScale ?? 0)) best = (grid, scale);
        }
        return best;
    }
}
