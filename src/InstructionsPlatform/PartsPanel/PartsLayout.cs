using System.Numerics;
using InstructionsPlatform.Snapshots;
using UiTools.Display;

namespace InstructionsPlatform.PartsPanel;

/// <summary>
/// Computes the places of the cards: one below the other in the column, in equal cells on the whole screen, and with smaller
/// gaps for many parts.
/// </summary>
/// <param name="Cards">The left, top, width and height of each card in points.</param>
/// <param name="Scales">
/// Points per centimetre for each part. All parts have the same scale, so that their sizes can be compared; only parts that
/// would be too small to recognise are enlarged.
/// </param>
internal sealed record PartsLayout(IReadOnlyList<Vector4> Cards, IReadOnlyList<float> Scales, PartsLayout.Look Room)
{
    /// <param name="Gap">The distance between cards.</param>
    /// <param name="Inset">The distance between a card's edge and its contents.</param>
    /// <param name="Text">The font size of the numbers; 0 if there is no room for them.</param>
    /// <param name="Largest">The highest scale in points per centimetre.</param>
    /// <param name="Smallest">The smallest length of a picture in points, whatever the scale is.</param>
    public readonly record struct Look(float Gap, float Inset, float Text, float Largest, float Smallest, float Corners)
    {
        /// <summary>The number of digits in the longest number.</summary>
        public int Digits { get; init; } = 1;

        /// <summary>The width that the numbers need at the left.</summary>
        public float Number => Text * (0.9f + 0.6f * Digits);

        /// <summary>The same look with smaller gaps and numbers, for long lists.</summary>
        public Look Tight => this with { Gap = Gap / 3, Inset = Inset / 3, Text = Text * 0.6f, Corners = Corners / 3 };
    }

    /// <summary>If the scale is below this fraction of the largest one, the tight look is used.</summary>
    private const float WellSeen = 0.3f;

    /// <summary>Cards for small parts are enlarged only if the others keep at least this fraction of their scale.</summary>
    private const float Kept = 0.8f;

    /// <summary>In a long list, the cells are large enough for this fraction of the parts; larger parts are scaled down to fit.</summary>
    private const float Usual = 0.75f;

    /// <param name="sizes">The sizes of the pictures in centimetres.</param>
    /// <param name="digits">The number of digits in the longest number on the cards.</param>
    /// <param name="buttons">
    /// The width of the buttons on each card. If there are any, the column has one card per row, because buttons on a narrow
    /// card would cover the part.
    /// </param>
    public static PartsLayout Of(IReadOnlyList<Vector2> sizes, int digits, Vector2 room, bool isWide, IReadOnlyList<float>? buttons = null)
    {
        var look = (isWide, DisplayUtility.IsTablet()) switch
        {
            (false, true) => new Look(12, 12, 20, 50, 32, 20),
            (false, false) => new Look(4, 7, 14, 27, 18, 12),
            (true, true) => new Look(16, 20, 26, 120, 44, 24),
            (true, false) => new Look(8, 12, 20, 56, 26, 16),
        } with
        { Digits = digits };
        // On the whole screen parts are placed side by side. In the column each part gets its own row as long as the parts stay
        // large enough.
        var mostColumns = !isWide && buttons?.Max() > 0 && IsWellSeen(Solve(sizes, room, look, mostColumns: 1)) ? 1 : int.MaxValue;
        if (mostColumns == 1)
            look = look with
            {
                Largest = sizes.Zip(buttons!,
                (size, width) => width > 0 ? (room.X - Around(look).X - width) / size.X : look.Largest).Append(look.Largest).Min()
            };
        var usual = isWide ? Solve(Equal(1), room, look, look.Largest) : Solve(sizes, room, look, mostColumns: mostColumns);
        if (IsWellSeen(usual))
        {
            // A small part beside a long one gets a higher card than its size needs.
            var (scale, smallest) = (MathF.Min(usual!.Value.SolutionScale, look.Largest), look.Smallest);
            var raised = isWide ? null : Solve([.. sizes.Select(size => size * MathF.Max(1, smallest / scale / Longer(size)))], room, look,
                mostColumns: mostColumns);
            return Place(sizes, raised?.SolutionScale >= scale * Kept ? raised : usual, room, look, isWide);
        }

        var (tight, fields) = (look.Tight, Equal(Usual));
        var solved = Solve(fields, room, tight);
        if (solved is not var (grid, fitting) || grid.RowHeights[0] * fitting < tight.Text)
            solved = Solve(fields, room, tight = tight with { Text = 0 });
        return Place(sizes, solved, room, tight, isWide);

        bool IsWellSeen((EopGrid, float Scale)? found) =>
            found is var (_, scale) && (scale >= look.Largest * WellSeen || scale * sizes.Min(Longer) >= look.Smallest);

        // Returns equal sizes for all parts, into which this share of them fits.
        Vector2[] Equal(float share)
        {
            var last = (int)((sizes.Count - 1) * share);
            var field = new Vector2(sizes.Select(static size => size.X).Order().ElementAt(last),
                sizes.Select(static size => size.Y).Order().ElementAt(last));
            return [.. Enumerable.Repeat(field, sizes.Count)];
        }
    }

    private static float Longer(Vector2 size) => MathF.Max(size.X, size.Y);
    private static Vector2 Around(Look look) => new(look.Inset * 2 + look.Number, look.Inset * 2);

    private static (EopGrid BestGridVariant, float SolutionScale)? Solve(IReadOnlyList<Vector2> fields, Vector2 room, Look look,
        float largestScale = float.PositiveInfinity, int mostColumns = int.MaxValue) =>
        CombineGridSolver.Solve(fields, new(look.Gap), Around(look), room, largestScale, mostColumns);

    private static PartsLayout Place(IReadOnlyList<Vector2> sizes, (EopGrid BestGridVariant, float SolutionScale)? solved, Vector2 room,
        Look look, bool isWide)
    {
        var (cards, scales) = (new Vector4[sizes.Count], new float[sizes.Count]);
        if (solved is not var (grid, scale)) return new(cards, scales, look);
        scale = MathF.Min(scale, look.Largest);
        var (columns, rows, around) = (grid.ColumnWidths.Length, grid.RowHeights.Length, Around(look));
        var free = room - grid.GetSize(new(look.Gap), around, scale);
        var (wider, higher, top) = (free.X / columns, isWide ? free.Y / rows : 0, 0f);
        for (var row = 0; row < rows; row++)
        {
            var (left, height) = (0f, grid.RowHeights[row] * scale + around.Y + higher);
            for (var column = 0; column < columns && row * columns + column < cards.Length; column++)
            {
                var (i, width) = (row * columns + column, grid.ColumnWidths[column] * scale + around.X + wider);
                cards[i] = new(left, top, width, height);
                var fits = (new Vector2(width, height) - around) / sizes[i];
                scales[i] = MathF.Min(MathF.Max(scale, look.Smallest / Longer(sizes[i])), MathF.Min(fits.X, fits.Y));
                left += width + look.Gap;
            }
            top += height + look.Gap;
        }
        return new(cards, scales, look);
    }
}
