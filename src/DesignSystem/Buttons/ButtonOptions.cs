using DesignSystem.Resources;
using DesignSystem.Tokens;
using UiTools.Display;

namespace DesignSystem.Buttons;

/// <summary>Everything that determines how a button looks.</summary>
public sealed record ButtonOptions
{
    public Types.Appearance Appearance { get; init; }
    public Types.Size Size { get; init; } = Types.Size.Medium;
    public Types.ColorStyle Style { get; init; }
    public string Text { get; init; } = "";
    public Types.Icon Icon { get; init; }

    /// <summary>The kind of spinner that is shown while the button waits.</summary>
    public Types.Spinner Spinner { get; init; } = Types.Spinner.Default;
    public bool Shadow { get; init; }

    /// <summary>Whether the icon has the text's colour; if not it keeps its own.</summary>
    public bool ColorizeIcon { get; init; } = true;
    public bool IconOnLeft { get; init; }

    /// <summary>Whether there is space at the sides even without a text.</summary>
    public bool HasPadding { get; init; } = true;

    /// <summary>Whether the button is as wide as its contents; if not it keeps the width that it was given.</summary>
    public bool FitMinWidth { get; init; } = true;

    /// <summary>Whether the button is one size larger on tablets.</summary>
    public bool AutoSizeWithBreakpoints { get; init; }
    public bool ShowProgress { get; init; }

    /// <summary>The height of the icon; 0 derives it from the button's size.</summary>
    public int OverrideIconHeight { get; init; }

    /// <summary>A picture to show in place of <see cref="Icon"/>.</summary>
    public SpriteData? OverwriteIconSpriteData { get; init; }

    public Types.Size GetSize() => AutoSizeWithBreakpoints && Size < Types.Size.XtraLarge && DisplayUtility.IsTablet() ? Size + 1 : Size;
    public SpriteData? GetIcon() => OverwriteIconSpriteData ?? TessaroResources.Instance.GetIcon(Icon);
}

/// <summary>The buttons along the upper edge of the instruction view.</summary>
public static class ButtonVariants
{
    public static readonly ButtonOptions CloseButton = TopButton(Types.Icon.Close), BackButton = TopButton(Types.Icon.ArrowLeft),
        SettingsButton = TopButton(Types.Icon.Gear);

    private static ButtonOptions TopButton(Types.Icon icon) => new()
    {
        Appearance = Types.Appearance.Filled,
        Style = Types.ColorStyle.TonalOnDark,
        Icon = icon,
        IconOnLeft = true,
        HasPadding = false,
        AutoSizeWithBreakpoints = true,
    };
}
