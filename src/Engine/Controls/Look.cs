using Engine.Maths;

namespace Engine.Controls;

/// <summary>
/// The colours of controls, named after their purpose. These are neutral defaults; a program with a look of its own derives from this
/// class, and the derived class is found automatically.
/// </summary>
public class Look
{
    private static readonly Lazy<Look> now = new(static () =>
        HouseTypes.All.FirstOrDefault(static type => type.IsSubclassOf(typeof(Look))) is { } own
            ? (Look)Activator.CreateInstance(own, nonPublic: true)!
            : new());

    public static Look Now => now.Value;

    public Color Ink { get; protected init; } = Color.Hex("222222");
    public Color Faint { get; protected init; } = Color.Hex("707070");

    /// <summary>Texts and icons of controls that cannot be used.</summary>
    public Color Off { get; protected init; } = Color.Hex("999999");

    /// <summary>Lines between elements, and controls that are switched off.</summary>
    public Color Line { get; protected init; } = Color.Hex("C8C8C8");
    public Color Track { get; protected init; } = Color.Hex("DDDDDD");

    /// <summary>The ground of input fields and of areas on a white card.</summary>
    public Color Inset { get; protected init; } = Color.Hex("F2F2F2");

    // Each colour comes with the darker edge of a raised face in that colour.
    public Color Accent { get; protected init; } = Color.Hex("4A5A6A");
    public Color AccentLip { get; protected init; } = Color.Hex("2C3843");
    public Color Main { get; protected init; } = Color.Hex("C4CED8");
    public Color MainLip { get; protected init; } = Color.Hex("8A97A4");
    public Color Danger { get; protected init; } = Color.Hex("B03A2E");
    public Color DangerLip { get; protected init; } = Color.Hex("7A2820");
    public Color Good { get; protected init; } = Color.Hex("2E7D4F");
    public Color GoodLip { get; protected init; } = Color.Hex("1E5435");
    public Color WhiteLip { get; protected init; } = Color.Hex("B0B0B0");

    /// <summary>The field that is being typed in, and links.</summary>
    public Color Focus { get; protected init; } = Color.Hex("35608C");

    /// <summary>The chosen one of several options.</summary>
    public Color Choice { get; protected init; } = Color.Hex("D4DEE8");

    public Color Night { get; protected init; } = Color.Hex("1C1C1C");
    public Color Shadow { get; protected init; } = Color.Black.WithOpacity(0.16f);
    public Color Scrim { get; protected init; } = Color.Black.WithOpacity(0.6f);

    /// <summary>The colours that texts can refer to by name.</summary>
    public IReadOnlyDictionary<string, Color> Names { get; protected init; } =
        new Dictionary<string, Color>(StringComparer.OrdinalIgnoreCase)
        {
            ["white"] = Color.White,
            ["black"] = Color.Black,
            ["red"] = Color.Hex("FF0000"),
            ["green"] = Color.Hex("008000"),
            ["blue"] = Color.Hex("0000FF"),
            ["yellow"] = Color.Hex("FFFF00"),
            ["orange"] = Color.Hex("FFA500"),
            ["purple"] = Color.Hex("800080"),
            ["grey"] = Color.Hex("808080"),
            ["gray"] = Color.Hex("808080"),
        };
}
