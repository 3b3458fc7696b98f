using App.UI.Buttons;
using App.Utility;
using App.Utility.Texts;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;
using ServiceSdk.Localization;

namespace App.Settings;

/// <summary>A selectable language, shown by its own name and in its own script.</summary>
[Template]
public sealed class LanguageOption : Component
{
    private Locale locale;

    [field: Designed] public Picture RegionFlag { get; set; } = null!;
    [field: Designed] public Element Checkmark { get; set; } = null!;
    [field: Designed] public Label Label { get; set; } = null!;
    [field: Designed] public Color UnselectedColor { get; set; } = ColorLibrary.AlmostBlack;
    [field: Designed] public Color SelectedColor { get; set; } = ColorLibrary.Blue;

    public void UpdateLocale(Locale locale, Font fontAsset, bool isSelected)
    {
        this.locale = locale;
        Label.Text = TermFor(locale).Localize();
        Label.Font = fontAsset;
        Label.Tint = Checkmark.Tint = isSelected ? SelectedColor : UnselectedColor;
        Checkmark.Object.Active = isSelected;
        RegionFlag.Sprite = locale.Flag;
    }

    /// <summary>The term of the language's own name, which is the same in all languages.</summary>
    internal static string TermFor(Locale locale) => "MOSK_LANGUAGES/" + locale.FullLocale.ToLowerInvariant();

    public void RequestLocaleChange() => LocalizationManagerFacade.ChangeLanguage(locale);

    protected override void Created() => Get<Button>()!.Clicked += RequestLocaleChange;

    private static LanguageOption Make()
    {
        var made = SceneObject.NewUi(nameof(LanguageOption));
        made.Rect.ExtraSize = new(360, 64);
        var face = made.Add<Shape>(shape => (shape.Corners, shape.Lip, shape.LipColor) = (20, Button.Lip, ColorLibrary.WhiteLip));
        made.Add<SizeHints>(hints => (hints.Width, hints.Height) = (360, 64));
        var content = new SceneObject("Content", made);
        content.Rect.Fill();
        var flag = content.Put<Picture>("Flag", picture => picture.KeepsAspect = true);
        flag.Rect.Pin(new(0, 0.5f), new(20, 0), new(48, 36));
        var label = content.PutLabel("Name", "", 22, 700);
        (label.Wraps, label.Stand) = (false, TextStand.Capitals);
        label.Rect.Fill(84, 0, 60, 0);
        var check = content.Put<LineIcon>("Check", icon => (icon.Path, icon.Width) = (LineIcon.Check, 5));
        check.Rect.Pin(new(1, 0.5f), new(-20, 0), new(32));
        made.Add<Button>(button => (button.Face, button.Content) = (face, content));
        made.Add<ButtonAudio>();
        return made.Add<LanguageOption>(option => (option.RegionFlag, option.Checkmark, option.Label) = (flag, check, label));
    }
}
