using App.UI.Texts;
using App.Utility;
using App.Utility.Texts;
using Engine;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;
using Engine.Time;
using ServiceSdk.Localization;

namespace App.Tests.UI;

public sealed class LocalizedTextTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly LocalizationManager texts = new(["en_GB", "de_DE"]);

    public LocalizedTextTests() => LocalizationManagerFacade.Use(texts);
    public void Dispose() => run.Dispose();

    [Fact]
    public void The_font_of_the_chosen_language_is_the_first_fallback()
    {
        var general = new Font("General");
        var a = new Font("A");
        var b = new Font("B");
        var c = new Font("C");
        var manager = new FontManager(general, new("aa_AA", a), new("bb_BB", b), new("cc_CC", c));

        manager.UpdateFallbackFontAssets(new("bb", "BB"));
        Assert.Equal([b, a, c], general.Fallbacks);
        Assert.Same(b, manager.GetFontAsset(new("bb", "BB")));

        manager.UpdateFallbackFontAssets(new("bb", "bb")); // languages are matched by their exact name only
        Assert.Equal([a, b, c], general.Fallbacks);
        Assert.Same(general, manager.GetFontAsset(new("bb", "bb")));

        Assert.Throws<ArgumentException>(() => new FontManager(general, new FontAssetLocalePair(" ", a)));
        Assert.NotNull(Packaged.Load<FontManager>("FontManager"));
    }

    [Fact]
    public void A_start_in_Chinese_uses_the_Chinese_font_from_the_first_text_on()
    {
        LocalizationManagerFacade.Use(new(["en_GB", "zh_CN", "ja_JP"], "zh_CN"));
        Assert.Equal("Noto Sans CJK SC", Font.Standard.Fallbacks[0].Family);
        LocalizationManagerFacade.ChangeLanguage(new("ja", "JP"));
        Assert.Equal("Noto Sans CJK JP", Font.Standard.Fallbacks[0].Family);
    }

    [Fact]
    public void Composed_texts_follow_the_language_even_while_hidden()
    {
        var canvas = Canvas.New("Canvas").Object;
        var label = canvas.PutLabel("Videos", "");
        label.ShowComposed(static () => "2 " + "MOSK_UI/Done".Localize());
        Assert.Equal("2 Done", label.Text);
        label.Object.Active = false;
        LocalizationManagerFacade.ChangeLanguage(new("de", "DE"));
        Assert.Equal("2 Fertig", label.Text);
        label.ShowComposed(static () => ""); // the old text must not return with the next language
        LocalizationManagerFacade.ChangeLanguage(new("en", "GB"));
        Assert.Equal("", label.Text);

        var early = new SceneObject("Hidden", canvas) { Active = false }.PutLabel("Title", "");
        early.ShowComposed(static () => "MOSK_UI/Done".Localize());
        LocalizationManagerFacade.ChangeLanguage(new("de", "DE"));
        early.Object.Parent!.Active = true;
        Assert.Equal("Fertig", early.Text);
    }

    [Fact]
    public void Texts_follow_the_language_until_they_are_destroyed()
    {
        var canvas = Canvas.New("Canvas").Object;
        var (shown, hidden) = (canvas.PutText("Shown", "MOSK_UI/Cancel"), canvas.PutText("Hidden", "MOSK_UI/Done"));
        hidden.Object.Active = false;
        Assert.Equal("Cancel", shown.Text);

        LocalizationManagerFacade.ChangeLanguage(new("de", "DE"));
        Assert.Equal(("Abbrechen", "Fertig"), (shown.Text, hidden.Text));

        shown.Get<Localize>()!.SetTerm("MOSK_UI/Switch Yes");
        Assert.Equal("Ja", shown.Text);
        shown.Object.DestroyNow();
        LocalizationManagerFacade.ChangeLanguage(new("en", "GB"));
        Assert.Equal("Ja", shown.Text);
    }

    /// <summary>Counts how often its object is laid out.</summary>
    private sealed class Counter : Component, IFitter
    {
        public int Count { get; private set; }
        public void Fit(Axis axis) => Count++;
    }

    [Fact]
    public void A_hidden_panel_is_laid_out_again_when_it_shows()
    {
        var panel = new SceneObject("Panel", Canvas.New("Canvas").Object);
        var counter = panel.Add<Counter>();
        panel.Add<LocaleChangedRebuilder>();
        HandClock.Advance(0.1);

        var before = counter.Count;
        LocalizationManagerFacade.ChangeLanguage(new("de", "DE"));
        Assert.Equal(before, counter.Count); // waits for the end of the frame, when the texts have their new sizes
        HandClock.Advance(HandClock.FrameTime);
        Assert.True(counter.Count > before);

        panel.Active = false;
        before = counter.Count;
        LocalizationManagerFacade.ChangeLanguage(new("en", "GB"));
        HandClock.Advance(0.1);
        Assert.Equal(before, counter.Count);

        panel.Active = true;
        HandClock.Advance(0.1);
        Assert.True(counter.Count > before);
        before = counter.Count;
        HandClock.Advance(0.1);
        Assert.Equal(before, counter.Count);
    }
}
