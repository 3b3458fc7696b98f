using DesignSystem.Tokens;
using Engine.Maths;
using Engine.Pictures;

namespace DesignSystem.Panels;

/// <summary>The colours and measures of a <see cref="StylizedPanel"/>.</summary>
public sealed record StylizedPanelOptions
{
    /// <summary>The colour of the face.</summary>
    public Color PrimaryColor { get; init; } = Color.White;

    /// <summary>The colour of the border around the face. White stands for a darker primary colour.</summary>
    public Color SecondaryColor { get; init; } = Color.White;

    /// <summary>Twice the radius of the corners; see <see cref="RoundingOf"/>.</summary>
    public float Rounding { get; init; }

    /// <summary>The distance of the face from the panel's edges.</summary>
    public Insets Padding { get; init; }
    public bool ShadowEnabled { get; init; } = true;

    /// <summary>How far the shadow reaches beyond each edge.</summary>
    public Insets ShadowSize { get; init; } = new(0, Bottom: 5, 0, 0);
    public Color ShadowColor { get; init; } = Colors.Shadow;

    public static float RoundingOf(BorderRadius radius) => 2 * Border.Radius.values[radius];
}

/// <summary>The options of a panel in the terms of the design tokens.</summary>
public sealed record StylizedPanelTessaroOptions
{
    public Color PrimaryColor { get; init; } = Color.White;
    public Color SecondaryColor { get; init; } = Color.White;
    public BorderRadius Rounding { get; init; }
    public BorderWidthVector4 Padding { get; init; }
    public bool ShadowEnabled { get; init; } = true;
    public ShadowSizeVector4 ShadowSize { get; init; } = new(ShadowLevel.None, ShadowLevel.None, ShadowLevel.None,
        Bottom: ShadowLevel.Level1);

    public StylizedPanelOptions ToStylizedPanelOptions() => new()
    {
        PrimaryColor = PrimaryColor, SecondaryColor = SecondaryColor, Rounding = StylizedPanelOptions.RoundingOf(Rounding),
        Padding = Padding.ToInsets(), ShadowEnabled = ShadowEnabled, ShadowSize = ShadowSize.ToInsets(),
    };
}

public readonly record struct BorderWidthVector4(BorderWidth Left, BorderWidth Right, BorderWidth Top, BorderWidth Bottom)
{
    public Insets ToInsets() =>
        new(Border.Width.values[Left], Border.Width.values[Bottom], Border.Width.values[Right], Border.Width.values[Top]);
}

public readonly record struct ShadowSizeVector4(ShadowLevel Left, ShadowLevel Right, ShadowLevel Top, ShadowLevel Bottom)
{
    public Insets ToInsets() =>
        new(Shadow.Size.values[Left], Shadow.Size.values[Bottom], Shadow.Size.values[Right], Shadow.Size.values[Top]);
}
