using Engine.Maths;
using SkiaSharp;
using Topten.RichTextKit;

namespace Engine.Pictures;

/// <summary>A part of a text with a look of its own.</summary>
internal readonly record struct TextPiece(string Text, bool Bold = false, Color? Color = null, string? Link = null);

internal readonly record struct TextSetting(Font Font, float Size, int Weight, float LineSpacing, bool HasEvenLines = false, int? MostLines = null);

/// <summary>
/// A text broken into lines and shaped once, ready to be drawn many times. All lines are as high as the main font's,
/// whichever fallback their signs come from.
/// </summary>
internal sealed partial class TextLayout : IDisposable
{
    private readonly record struct Run(SKTextBlob Glyphs, int Line, Color? Color);

    private static readonly Fallback fallback = new();
    private readonly TextBlock block;
    private readonly List<Run> runs = [];
    private readonly IReadOnlyList<TextPiece> pieces;
    private readonly int[] ends; // of each piece, in whole signs, with the breaks that were added
    private readonly List<int> addedBreaks = [];

    static TextLayout() => FontFallback.CharacterMatcher = fallback;

    /// <param name="pieces">The text.</param>
    /// <param name="setting">Its look.</param>
    /// <param name="width">Where lines break; null: only where the text says so.</param>
    public TextLayout(IReadOnlyList<TextPiece> pieces, in TextSetting setting, float? width)
    {
        (this.pieces, ends) = (pieces, new int[pieces.Count]);
        block = new() { FontMapper = new Mapper(setting.Font), Alignment = TextAlignment.Left, BaseDirection = TextDirection.LTR };
        fallback.Font = setting.Font;
        BreakIntoLines(width, setting);

        using var main = new SKFont(setting.Font.Face(setting.Weight), setting.Size);
        var metrics = main.Metrics;
        var natural = metrics.Descent - metrics.Ascent + metrics.Leading;
        LineHeight = natural * setting.LineSpacing;
        Ascent = (LineHeight - natural) / 2 - metrics.Ascent;
        CapitalHeight = metrics.CapHeight > 0 ? metrics.CapHeight : setting.Size * 0.7f;
        Width = block.MeasuredWidth;
        Shape();
    }

    public float Width { get; }
    public float Height => Math.Max(1, LineCount) * LineHeight;
    public float LineHeight { get; }
    public int LineCount => block.Lines.Count;

    /// <summary>From a line's top to the foot of its letters.</summary>
    public float Ascent { get; }
    public float CapitalHeight { get; }

    public float LineWidth(int line) => block.Lines[line].Width;

    /// <summary>Draws with the first line's top left corner at x, y; <paramref name="align"/> 0 is left, 1 right.</summary>
    public void Draw(SKCanvas canvas, float x, float y, float width, float align, Color tint, float opacity)
    {
        foreach (var run in runs)
        {
            var color = run.Color is { } own ? own with { A = own.A * tint.A } : tint;
            canvas.DrawText(run.Glyphs, x + (width - block.Lines[run.Line].Width) * align, y + run.Line * LineHeight + Ascent,
                Layout.Paints.Fill(color, opacity));
        }
    }

    /// <summary>The link at a point, seen from the top left corner of a text that is drawn as wide.</summary>
    public string? LinkAt(float x, float y, float width, float align)
    {
        var line = (int)MathF.Floor(y / LineHeight);
        if (line < 0 || line >= LineCount) return null;
        var hit = block.HitTestLine(line, x - (width - block.Lines[line].Width) * align);
        return hit.OverCodePointIndex < 0 ? null : PieceAt(hit.OverCodePointIndex).Link;
    }

    /// <summary>The place between signs that is nearest to a point, counted in whole signs.</summary>
    public int SignAt(float x, float y)
    {
        if (LineCount == 0) return 0;
        var sign = block.HitTestLine(Math.Clamp((int)(y / LineHeight), 0, LineCount - 1), x).ClosestCodePointIndex;
        return sign - addedBreaks.Count(added => added < sign);
    }

    /// <summary>Where the caret stands before a sign, and on which line.</summary>
    public (float X, int Line) CaretAt(int sign)
    {
        if (LineCount == 0) return default;
        foreach (var added in addedBreaks)
            if (added <= sign) sign++;
        var caret = block.GetCaretInfo(new(sign));
        return (caret.CaretXCoord, Math.Max(0, caret.LineIndex));
    }

    public void Dispose()
    {
        foreach (var run in runs) run.Glyphs.Dispose();
        runs.Clear();
    }

    private void Shape()
    {
        for (var line = 0; line < block.Lines.Count; line++)
        {
            foreach (var run in block.Lines[line].Runs)
            {
                if (run.RunKind is not (FontRunKind.Normal or FontRunKind.Ellipsis) || run.Glyphs.Length == 0) continue;
                using var font = new SKFont(run.Typeface, run.Style.FontSize) { Subpixel = true, Edging = SKFontEdging.Antialias, Hinting = SKFontHinting.None };
                using var builder = new SKTextBlobBuilder();
                var points = run.GlyphPositions.ToArray();
                // The kit gives places in the whole block; lines have a height of their own here.
                for (var i = 0; i < points.Length; i++) points[i].Y -= block.Lines[line].YCoord + block.Lines[line].BaseLine;
                builder.AddPositionedRun(run.Glyphs.ToArray(), font, points);
                if (builder.Build() is { } glyphs) runs.Add(new(glyphs, line, PieceAt(run.Start).Color));
            }
        }
    }

    private TextPiece PieceAt(int sign)
    {
        var at = Array.FindIndex(ends, end => sign < end);
        return at < 0 ? default : pieces[at];
    }

    private sealed class Mapper(Font font) : FontMapper
    {
        public override SKTypeface TypefaceFromStyle(IStyle style, bool ignoreFontVariants) => font.Face(style.FontWeight);
    }

    private sealed class Fallback : ICharacterMatcher
    {
        /// <summary>Whose text is being laid out; only the main thread does so.</summary>
        public Font Font { get; set; } = Font.Standard;

        public SKTypeface? MatchCharacter(string familyName, int weight, int width, SKFontStyleSlant slant, string[] bcp47, int character) =>
            Font.FaceFor(character, weight);
    }
}
