using System.Numerics;
using Engine.Layout;
using InstructionsPlatform.Snapshots;
using UiTools.Display;

namespace InstructionsPlatform.PartsPanel;

/// <summary>Where the cards of the parts stand: one below the other in the column, in equal fields on the whole screen.</summary>
/// <param name="Cards">Left, top, width and height in points.</param>
/// <param name="Scale">Points of a centimetre: the same for all parts, so that each is known by its size, unless it could hardly be seen.</param>
internal sealed record PartsLayout(IReadOnlyList<Vector4> Cards, float Scale, PartsLayout.Look Room)
{
    /// <param name="Gap">Between cards.</param>
    /// <param name="Inset">Around what is on them.</param>
    /// <param name="Text">Size of the numbers.</param>
    /// <param name="Largest">Points of a centimetre, however much room there is.</param>
    /// <param name="Smallest">Points of a picture, however large the others are.</param>
    public readonly record struct Look(float Gap, float Inset, float Text, float Largest, float Smallest, float Corners)
    {
        /// <summary>What the numbers take on the left.</summary>
        public float Number => Text * 1.5f;

        /// <summary>For long lists: everything small, and pictures reach below the numbers.</summary>
        public Look Tight => new(Gap / 3, MathF.Min(Inset / 3, 4), MathF.Min(Text, 14), Largest, Smallest, Corners / 2);
    }

    /// <summary>Pictures smaller than this say less than tight ones.</summary>
    private const float WellSeen = 0.3f;

    /// <summary>Points of a centimetre for one part.</summary>
    public float ScaleOf(Vector2 size, Vector4 card)
    {
        var fits = MathF.Min((card.Z - Room.Inset) / size.X, (card.W - Room.Inset) / size.Y);
        return MathF.Max(Scale, MathF.Min(Room.Smallest / MathF.Max(size.X, size.Y), fits));
    }

    /// <param name="sizes">Of the pictures, in centimetres.</param>
    public static PartsLayout Of(IReadOnlyList<Vector2> sizes, Vector2 room, bool isWide)
    {
        var look = (isWide, DisplayUtility.IsTablet()) switch
        {
            (false, true) => new Look(12, 12, 20, 50, 32, 20),
            (false, false) => new Look(4, 7, 14, 27, 18, 12),
            (true, true) => new Look(16, 20, 26, 120, 44, 24),
            (true, false) => new Look(8, 12, 20, 56, 26, 16),
        };
        if (isWide)
        {
            // The same field for all, as large as the largest part needs.
            var largest = sizes.Aggregate(Vector2.Max);
            sizes = [.. sizes.Select(_ => largest)];
        }
        var usual = Solve(sizes, room, look, look.Number);
        var tight = usual?.Scale >= look.Largest * WellSeen ? usual : Solve(sizes, room, look.Tight, 0);
        if (usual?.Scale >= (tight?.Scale ?? 0) || tight is null) return Place(sizes.Count, usual, room, look, look.Number, isWide);
        return Place(sizes.Count, tight, room, look.Tight, 0, isWide);
    }

    private static (EopGrid Grid, float Scale)? Solve(IReadOnlyList<Vector2> sizes, Vector2 room, Look look, float number) =>
        CombineGridSolver.Solve(sizes, new(look.Gap), new(look.Inset * 2 + number, look.Inset * 2), room);

    private static PartsLayout Place(int count, (EopGrid Grid, float Scale)? solved, Vector2 room, Look look, float number, bool isWide)
    {
        if (solved is not var (grid, scale)) return new(new Vector4[count], 0, look);
        scale = MathF.Min(scale, look.Largest);
        var (cards, columns, rows) = (new Vector4[count], grid.ColumnWidths.Length, grid.RowHeights.Length);
        var free = room - grid.GetSize(new(look.Gap), new(look.Inset * 2 + number, look.Inset * 2), scale);
        var (wider, higher) = (free.X / columns, isWide ? free.Y / rows : 0);
        var top = 0f;
        for (var row = 0; row < rows; row++)
        {
            var (left, height) = (0f, grid.RowHeights[row] * scale + look.Inset * 2 + higher);
            for (var column = 0; column < columns && row * columns + column < count; column++)
            {
                var width = grid.ColumnWidths[column] * scale + look.Inset * 2 + number + wider;
                cards[row * columns + column] = new(left, top, width, height);
                left += width + look.Gap;
            }
            top += height + look.Gap;
        }
        return new(cards, scale, look);
    }
}
