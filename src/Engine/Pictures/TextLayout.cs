using Engine.Maths;
using SkiaSharp;
using Topten.RichTextKit;

namespace Engine.Pictures;

/// <summary>A part of a text with its own style.</summary>
internal readonly record struct TextPiece(string Text, bool Bold = false, Color? Color = null, string? Link = null);

internal readonly record struct TextSetting(Font Font, float Size, int Weight, float LineSpacing, bool HasEvenLines = false,
    int? MostLines = null);

/// <summary>
/// A text that has been broken into lines and shaped once, and can be drawn many times. All lines have the height of the main font,
/// whichever fallback fonts their characters come from.
/// </summary>
internal sealed partial class TextLayout : IDisposable
{
    private readonly record struct Run(SKTextBlob Glyphs, int Line, Color? Color);

    private static readonly Fallback fallback = new();
    private readonly TextBlock block;
    private readonly List<Run> runs = [];
    private readonly IReadOnlyList<TextPiece> pieces;
    private readonly int[] ends; // the end of each piece in characters, including inserted line breaks
    private readonly List<int> addedBreaks = [];

    static TextLayout() => FontFallback.CharacterMatcher = fallback;

    /// <param name="pieces">The text.</param>
    /// <param name="setting">The style of the text.</param>
    /// <param name="width">The width at which lines break; null breaks only at the text's own line breaks.</param>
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

    /// <summary>The distance from a line's top to its baseline.</summary>
    public float Ascent { get; }
    public float CapitalHeight { get; }

    /// <summary>Draws the text with the first line's top left corner at x, y. An <paramref name="align"/> of 0 is left, 1 right.</summary>
    public void Draw(SKCanvas canvas, float x, float y, float width, float align, Color tint, float opacity)
    {
        foreach (var run in runs)
        {
            var color = run.Color is { } own ? own with { A = own.A * tint.A } : tint;
            canvas.DrawText(run.Glyphs, x + (width - block.Lines[run.Line].Width) * align, y + run.Line * LineHeight + Ascent,
                Paints.Fill(color, opacity));
        }
    }

    /// <summary>
    /// Returns the link at a point, relative to the top left corner of a text that is drawn with the same width and alignment.
    /// </summary>
    public string? LinkAt(float x, float y, float width, float align)
    {
        var line = (int)MathF.Floor(y / LineHeight);
        if (line < 0 || line >= LineCount) return null;
        var hit = block.HitTestLine(line, x - (width - block.Lines[line].Width) * align);
        return hit.OverCodePointIndex < 0 ? null : PieceAt(hit.OverCodePointIndex).Link;
    }

    /// <summary>Returns the position between characters that is nearest to a point, counted in whole characters.</summary>
    public int SignAt(float x, float y)
    {
        if (LineCount == 0) return 0;
        var sign = block.HitTestLine(Math.Clamp((int)(y / LineHeight), 0, LineCount - 1), x).ClosestCodePointIndex;
        return sign - addedBreaks.Count(added => added < sign);
    }

    /// <summary>Returns the position and line of the caret before a character.</summary>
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
                using var font = new SKFont(run.Typeface, run.Style.FontSize)
                {
                    Subpixel = true,
                    Edging = SKFontEdging.Antialias,
                    Hinting = SKFontHinting.None,
                };
                using var builder = new SKTextBlobBuilder();
                var points = run.GlyphPositions.ToArray();
                // The text library gives positions within the whole block, but lines have their own height here.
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
        /// <summary>The font of the text that is being laid out; used only on the main thread.</summary>
        public Font Font { get; set; } = Font.Standard;

        public SKTypeface? MatchCharacter(string familyName, int weight, int width, SKFontStyleSlant slant, string[] bcp47,
            int character) =>
            Font.FaceFor(character, weight);
    }
}
