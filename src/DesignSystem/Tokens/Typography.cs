/*
 * Holds the text styles of the design and finds one by type and size. GetTextStyle first moves the
 * size into the range of the type with ClampSize, then searches the list of all styles for an
 * exact match. The weight and height getters go through the same search, so they agree with the
 * style it returns.
 */
using Engine;

namespace DesignSystem.Tokens;

public static class Typography
{
    public enum TextType { Header, Body, Label }

    /// <summary>
    /// Must stay in ascending order, because Clamp compares the members by their numbers.
    /// </summary>
    public enum TextSize { xxs, xs, sm, md, lg, xl, xxl, xxxl }

    /// <param name="Name">The path of the token.</param>
    /// <param name="Size">The font size.</param>
    public sealed record TextStyle(string Name, string ReadableName, TextSize ShirtSize, TextType Type, int Weight, int Size,
        bool Uppercase);

    /// <summary>
    /// Font weights on the usual scale from 100 to 900.
    /// </summary>
    private const int Regular = 400, Bold = 700;

    public static readonly TextStyle
        Heading3XL = new("heading/3xl", "Heading 3XL", TextSize.xxxl, TextType.Header, Bold, 40, false),
        Heading2XL = new("heading/2xl", "Heading 2XL", TextSize.xxl, TextType.Header, Bold, 32, false),
        HeadingXL = new("heading/xl", "Heading XL", TextSize.xl, TextType.Header, Bold, 28, false),
        HeadingLG = new("heading/lg", "Heading LG", TextSize.lg, TextType.Header, Bold, 24, false),
        HeadingMD = new("heading/md", "Heading MD", TextSize.md, TextType.Header, Bold, 20, false),
        HeadingSM = new("heading/sm", "Heading SM", TextSize.sm, TextType.Header, Bold, 18, false),
        HeadingXS = new("heading/xs", "Heading XS", TextSize.xs, TextType.Header, Bold, 14, true),
        Heading2XS = new("heading/xxs", "Heading 2XS", TextSize.xxs, TextType.Header, Bold, 14, false),
        BodyLG = new("body/lg", "Body LG", TextSize.lg, TextType.Body, Regular, 18, false),
        BodyMD = new("body/md", "Body MD", TextSize.md, TextType.Body, Regular, 16, false),
        BodySM = new("body/sm", "Body SM", TextSize.sm, TextType.Body, Regular, 14, false),
        LabelXL = new("label/xl", "Label XL", TextSize.xl, TextType.Label, Bold, 26, false),
        LabelLG = new("label/lg", "Label LG", TextSize.lg, TextType.Label, Bold, 22, false),
        LabelMD = new("label/md", "Label MD", TextSize.md, TextType.Label, Bold, 18, false),
        LabelSM = new("label/sm", "Label SM", TextSize.sm, TextType.Label, Bold, 16, false),
        LabelXS = new("label/xs", "Label XS", TextSize.xs, TextType.Label, Bold, 14, false),
        Label2XS = new("label/xxs", "Label 2XS", TextSize.xxs, TextType.Label, Bold, 12, false);

    /// <summary>
    /// Must come after the styles: static fields are initialised in textual order, and an earlier
    /// array would be filled with nulls. A style missing here cannot be found by GetTextStyle.
    /// </summary>
    private static readonly TextStyle[] all =
    [
        Heading3XL, Heading2XL, HeadingXL, HeadingLG, HeadingMD, HeadingSM, HeadingXS, Heading2XS, BodyLG, BodyMD, BodySM,
        LabelXL, LabelLG, LabelMD, LabelSM, LabelXS, Label2XS,
    ];

    /// <summary>The style of this type whose size is nearest to <paramref name="size"/>.</summary>
    public static TextStyle GetTextStyle(TextType type, TextSize size)
    {
        // Body has only sm to lg, so xxxl becomes lg and yields BodyLG, and xxs becomes sm and
        // yields BodySM.
        size = ClampSize(type, size);
        foreach (var style in all)
            if (style.Type == type && style.ShirtSize == size) return style;
        // Each type has a style for every size in its range, so this is reached only with a type
        // outside the enumeration, whose size ClampSize returns unchanged. The caller still gets a
        // usable style and never null.
        EngineLog.Warning($"{type} {size} does not exist");
        return BodyMD;
    }

    /// <summary>The nearest size that the type has: not every type has all sizes.</summary>
    public static TextSize ClampSize(TextType type, TextSize size) => type switch
    {
        TextType.Header => Clamp(size, TextSize.xxs, TextSize.xxxl),
        TextType.Body => Clamp(size, TextSize.sm, TextSize.lg),
        TextType.Label => Clamp(size, TextSize.xxs, TextSize.xl),
        _ => size,
    };

    /// <summary>
    /// Searches the list on each call; a caller that needs several properties can fetch the style
    /// once.
    /// </summary>
    public static int GetFontWeight(TextType type, TextSize size) => GetTextStyle(type, size).Weight;
    /// <summary>
    /// Returns the font size of the style as a float, for example 18 for Label and md.
    /// </summary>
    public static float GetFontHeight(TextType type, TextSize size) => GetTextStyle(type, size).Size;

    /// <summary>
    /// Expects min not to be above max; both ends are included.
    /// </summary>
    public static TextSize Clamp(TextSize value, TextSize min, TextSize max) => value < min ? min : value > max ? max : value;
}
