using SkiaSharp;

namespace Engine.Pictures;

/// <summary>
/// A family of typefaces, and where to look for the signs that it lacks: in its fallbacks, in their order, then in
/// whatever the system has.
/// </summary>
public sealed class Font
{
    private static readonly (int Weight, string Name)[] weightNames =
        [(300, "Light"), (500, "Medium"), (600, "SemiBold"), (800, "ExtraBold"), (900, "Black")];

    private readonly Dictionary<int, SKTypeface> faces = [];
    private readonly SKTypeface? fromFile;
    private IReadOnlyList<Font> fallbacks;
    private SKFont? reader;

    public Font(string family, params Font[] fallbacks) => (Family, this.fallbacks) = (family, fallbacks);

    private Font(SKTypeface face) : this(face.FamilyName) => fromFile = face;

    /// <summary>The house font, with signs for Japanese, Korean and Chinese.</summary>
    public static Font Standard { get; } = new("Quicksand", new("Noto Sans CJK JP"), new("Noto Sans CJK KR"), new("Noto Sans CJK SC"));

    /// <summary>Grows when any font's fallbacks change: texts are then laid out anew.</summary>
    [OutlivesRun("only compared")]
    internal static int Version { get; private set; }

    public string Family { get; }

    /// <summary>Can be changed while texts show: each language wants its own shapes of the shared signs first.</summary>
    public IReadOnlyList<Font> Fallbacks
    {
        get => fallbacks;
        set
        {
            fallbacks = [.. value];
            Version++;
            Objects.Redraw.Ask();
        }
    }

    /// <summary>A font from a file's bytes; null if they are none.</summary>
    public static Font? From(Stream file) => SKTypeface.FromStream(file) is { } face ? new(face) : null;

    public bool Has(int sign)
    {
        reader ??= new(Face(400));
        return reader.ContainsGlyph(sign);
    }

    internal SKTypeface Face(int weight)
    {
        if (fromFile is not null) return fromFile;
        if (!faces.TryGetValue(weight, out var face)) faces[weight] = face = Find(weight);
        return face;
    }

    /// <summary>The typeface that has a sign which the font's own lacks.</summary>
    internal SKTypeface? FaceFor(int sign, int weight)
    {
        foreach (var font in fallbacks)
            if (font.Has(sign)) return font.Face(weight);
        return SKFontManager.Default.MatchCharacter(null, weight, (int)SKFontStyleWidth.Normal, SKFontStyleSlant.Upright, null, sign);
    }

    public override string ToString() => Family;

    private SKTypeface Find(int weight)
    {
        var manager = SKFontManager.Default;
        var style = new SKFontStyle(weight, (int)SKFontStyleWidth.Normal, SKFontStyleSlant.Upright);
        var plain = manager.MatchFamily(Family, style);
        if (plain?.FontWeight == weight) return plain;
        // Some systems file the weights between regular and bold as families of their own.
        foreach (var (named, name) in weightNames)
            if (named == weight && manager.MatchFamily($"{Family} {name}", style) is { } own) return own;
        return plain ?? SKTypeface.Default;
    }
}
