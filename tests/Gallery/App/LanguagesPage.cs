using App.Settings;
using App.UI.Buttons;
using App.UI.Layout;
using App.UI.Texts;
using App.Utility;
using App.Utility.Texts;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;
using ServiceSdk.Localization;

namespace Gallery.App;

public sealed class LanguagesPage : LocalizedPage
{
    public override string Title => "Texts and fonts follow the language that is tapped";

    protected override void BuildContent(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        var scroll = root.PutScrollView("Languages");
        (scroll.Rect.AnchorLow, scroll.Rect.AnchorHigh, scroll.Rect.Pivot) = (new(0, 0), new(0, 1), new(0, 0.5f));
        (scroll.Rect.ExtraSize, scroll.Rect.Position2) = (new(408, 0), default);
        var list = scroll.Content!.Get<Column>()!;
        (list.Padding, list.Spacing) = (24, 16);
        scroll.Object.Add<Choice>();

        var card = root.Put<Shape>("Card", shape => (shape.Corners, shape.Shadow) = (24, 4)).Object;
        card.Rect.Pin(new(1, 1), new(-24, -24), new(320, 0));
        card.Add<Column>(column => (column.Padding, column.Spacing) = (24, 16));
        card.Add<FitContent>(fit => (fit.Width, fit.Height) = (Fit.Preferred, Fit.Preferred));
        card.Add<ForceRebuildLayout>();
        foreach (var term in (string[])["MOSK_UI/Help Message", "MOSK_UI/Customer Service", "MOSK_UI/Delete Creation"])
            card.PutText(term, term, 22, 700);
        card.PutExpandableButton(new() { TextTerm = "MOSK_UI/Done" });
    }

    /// <summary>Offers every language and marks the current one, as the list in the settings does.</summary>
    private sealed class Choice : Component
    {
        private readonly List<LanguageOption> options = [];
        private readonly FontManager fonts = Packaged.Load<FontManager>("FontManager")!;

        protected override void Created()
        {
            foreach (var _ in LocalizationManagerFacade.SupportedLocales)
                options.Add(Templates.Copy<LanguageOption>(Get<ScrollView>()!.Content));
            LocalizationManagerFacade.OnLanguageChangedEvent += Show;
            Show(LocalizationManagerFacade.CurrentLocale);
        }

        protected override void Destroyed() => LocalizationManagerFacade.OnLanguageChangedEvent -= Show;

        private void Show(Locale current)
        {
            foreach (var (option, locale) in options.Zip(LocalizationManagerFacade.SupportedLocales))
                option.UpdateLocale(locale, fonts.GetFontAsset(locale), locale == current);
        }
    }
}
