using SkiaSharp;

namespace Engine.Pictures;

/// <summary>
/// A family of typefaces, and the fonts to use for characters that it lacks: its fallbacks, in their order, then any font of the system.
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

    /// <summary>The house font, with characters for Japanese, Korean and Chinese.</summary>
    public static Font Standard { get; } = new("Quicksand", new("Noto Sans CJK JP"), new("Noto Sans CJK KR"), new("Noto Sans CJK SC"));

    /// <summary>Increases when the fallbacks of any font change: texts are then laid out again.</summary>
    [OutlivesRun("only compared")]
    internal static int Version { get; private set; }

    public string Family { get; }

    /// <summary>
    /// The fonts for missing characters. They can be changed while texts are shown: each language prefers its own forms of the shared
    /// characters.
    /// </summary>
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

    /// <summary>Reads a font from a file; null if it is not one.</summary>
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

    /// <summary>Returns the typeface for a character that the font itself lacks.</summary>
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
        // Some systems list the weights between regular and bold as separate families.
        foreach (var (named, name) in weightNames)
            if (named == weight && manager.MatchFamily($"{Family} {name}", style) is { } own) return own;
        return plain ?? SKTypeface.Default;
    }
}
