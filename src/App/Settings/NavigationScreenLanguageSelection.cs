using System.Numerics;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.Utility.Texts;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;
using Foundation.Logging;
using ServiceSdk.Localization;

namespace App.Settings;

/// <summary>Lists all languages by their own names. A selected language is applied at once.</summary>
public sealed class NavigationScreenLanguageSelection : NavigationScreenBase
{
    private readonly IMoskLogger logger = new MoskLogger<NavigationScreenLanguageSelection>();

    [field: Designed] public SceneObject ContentListTransform { get; set; } = null!;
    [field: Designed] public Button CloseButton { get; set; } = null!;

    public override void Return() =>
        Return(TransitionConfigType.SlideOutToBottom, TransitionConfigType.None);

    protected override void Created()
    {
        CloseButton.Clicked += Return;
        LocalizationManagerFacade.OnLanguageChangedEvent += OnLanguageChanged;
        OnLanguageChanged(LocalizationManagerFacade.CurrentLocale);
    }

    protected override void Destroyed() => LocalizationManagerFacade.OnLanguageChangedEvent -= OnLanguageChanged;

    private void OnLanguageChanged(Locale locale)
    {
        logger.Verbose("Changing language.");
        UpdateLanguageList(locale);
        logger.Info($"Changed language. Language: {locale.FullLocale}.");
    }

    private void UpdateLanguageList(Locale current)
    {
        var fonts = Packaged.Load<FontManager>(nameof(FontManager))!;
        foreach (var option in ContentListTransform.Children) option.Destroy();
        foreach (var locale in LocalizationManagerFacade.SupportedLocales)
            Templates.Copy<LanguageOption>(ContentListTransform).UpdateLocale(locale, fonts.GetFontAsset(locale), locale == current);
    }
}

[Template("Screens/SettingsLanguageSelection", Label = NavigationView.ScreenTemplateLabel)]
internal static class LanguageSelectionTemplate
{
    internal static NavigationScreenLanguageSelection Make()
    {
        var root = ScreenBuilding.New("LanguageSelection", "");
        root.PutTitle("MOSK_SETTINGS/Language");
        var close = root.PutBackButton(LineIcon.Cross);
        var view = root.PutScrollView("Languages");
        view.Rect.Fill(0, 0, 0, Device.IsTablet ? 104 : 68);
        var (width, height, gap) = Device.IsTablet ? (360, 64, 24) : (300, 56, 16);
        var list = view.Content!.Put<Grid>("List", grid =>
        {
            grid.Cell = new Vector2(width, height);
            grid.Spacing = new(gap, gap);
            grid.Columns = 2;
        }).Object;
        var side = (int)(Device.Points.X - 2 * width - gap) / 2;
        view.Content!.Get<Column>()!.Padding = new(side, Device.IsTablet ? 24 : 8, side, 32);
        return root.Add<NavigationScreenLanguageSelection>(screen =>
        {
            (screen.ScreenType, screen.NavigationAnalyticsEvent) = (UiScreenType.SettingsLanguageSelection, "settings_language");
            (screen.ScreenDisplayLayer, screen.ScreenOverlayLayerPriority) = (UiScreenDisplayLayer.Overlay, 3);
            screen.DefaultTransitionInType = TransitionConfigType.SlideInFromBottom;
            (screen.ContentListTransform, screen.CloseButton) = (list, close);
        });
    }
}
