using App.Utility;
using Engine.Maths;
using Engine.Pictures;

namespace App.UI.EllipsisMenu;

public enum PresetColor { Custom = 0, Black = 1, Red = 2 }

/// <summary>Colours used only by the menu.</summary>
public sealed record PresetColors(Color Black, Color Red);

/// <summary>The icon, text and colour of a menu item.</summary>
public abstract record AMenuItemPreset(Sprite? Icon, PresetColor ColorOption, Color CustomColor)
{
    protected AMenuItemPreset(Sprite? icon, PresetColor color) : this(icon, color, Color.Black) { }
    protected AMenuItemPreset(Sprite? icon, Color color) : this(icon, PresetColor.Custom, color) { }

    public abstract string GetText();
}

/// <summary>An item with a localised text.</summary>
public sealed record MenuItemPreset : AMenuItemPreset
{
    private string localizationTerm;

    public MenuItemPreset(Sprite? icon, string term, PresetColor color) : base(icon, color) => localizationTerm = term;
    public MenuItemPreset(Sprite? icon, string term, Color color) : base(icon, color) => localizationTerm = term;

    public void SetLocalizationTerm(string term) => localizationTerm = term;
    public override string GetText() => localizationTerm.Localize();
}

/// <summary>An item whose text was entered by a user, and is not translated.</summary>
public sealed record MenuItemPresetNotLocalized : AMenuItemPreset
{
    private string textNotLocalized;

    public MenuItemPresetNotLocalized(Sprite? icon, string text, PresetColor color) : base(icon, color) => textNotLocalized = text;
    public MenuItemPresetNotLocalized(Sprite? icon, string text, Color color) : base(icon, color) => textNotLocalized = text;

    public void SetText(string text) => textNotLocalized = text;
    public override string GetText() => textNotLocalized;
}
