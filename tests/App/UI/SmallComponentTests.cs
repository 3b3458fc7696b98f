using App.Configuration;
using App.Field.Scanning;
using App.UI.Progress;
using App.UI.Texts;
using App.Utility.Texts;
using Engine;
using Engine.Controls;
using Engine.Input;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;

namespace App.Tests.UI;

public sealed class SmallComponentTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly SceneObject canvas = Canvas.New("Canvas").Object;

    public SmallComponentTests() => LocalizationManagerFacade.Use(new(["en_GB", "de_DE", "ru_RU"]));
    public void Dispose() => run.Dispose();

    [Fact]
    public void A_progress_bar_shows_its_progress_and_moves_its_stripes_only_while_active()
    {
        var bar = Templates.Copy<ProgressBar>(canvas);
        bar.SetProgress(0.25f);
        HandClock.Advance(0.1);
        Assert.Equal(-300, bar.Progress.LocalPosition.X);
        Assert.Equal(bar.Place.Position.X, bar.StripeContainer.Position.X, 3);

        var rest = bar.Stripes.Position2.X;
        HandClock.Advance(0.5);
        Assert.NotEqual(rest, bar.Stripes.Position2.X);
        bar.Object.Active = false;
        rest = bar.Stripes.Position2.X;
        for (var i = 0; i < 5; i++)
        {
            bar.Object.Active = true;
            HandClock.Advance(0.7);
            bar.Object.Active = false;
        }
        Assert.Equal(rest, bar.Stripes.Position2.X);
    }

    [Fact]
    public void A_text_field_is_as_wide_as_its_text_or_else_as_its_hint()
    {
        var field = canvas.PutTextInput("Field", "Your name");
        field.Object.Add<InputResizeOnInput>();
        var hints = field.Get<SizeHints>()!;
        var empty = field.Label!.PreferredSize("Your name").X + 30;
        Assert.Equal(empty, hints.Width);

        field.Select();
        Hand.Type("Mika and all her friends");
        HandClock.Advance(0.1);
        var typed = field.Label.PreferredSize("Mika and all her friends").X;
        Assert.Equal(typed, hints.Width);
        LocalizationManagerFacade.ChangeLanguage(new("de", "DE"));
        HandClock.Advance(0.1);
        Assert.Equal(typed, hints.Width);

        field.Text = "";
        field.Deselect();
        Assert.Equal(empty, hints.Width);
    }

    [Fact]
    public void Some_elements_are_shown_only_in_some_languages_or_stores()
    {
        var notRussian = new SceneObject("A", canvas);
        notRussian.Add<RussianComponentDisabler>();
        LocalizationManagerFacade.ChangeLanguage(new("ru", "RU"));
        Assert.False(notRussian.Active);
        LocalizationManagerFacade.ChangeLanguage(new("de", "DE"));
        Assert.True(notRussian.Active);

        foreach (var (store, isShown) in ((AppStoreType, bool)[])[(AppStoreType.Huawei, false), (AppStoreType.GooglePlay, true)])
        {
            var one = new SceneObject("B", canvas);
            one.Active = false;
            one.Add<ChineseAppStoreComponentDisabler>().InjectDependencies(new() { AppStoreType = store });
            one.Active = true;
            HandClock.Advance(0.1);
            Assert.Equal(isShown, one.Active);
        }
    }

    [Fact]
    public void A_sentence_is_split_between_two_labels_at_its_placeholder()
    {
        var (first, second) = (canvas.PutLabel("First", ""), canvas.PutLabel("Second", ""));
        canvas.Add<ScanToAddNotification>(one => (one.FirstLabel, one.SecondLabel) = (first, second));
        Assert.Equal(("Let your figure scan the ", " tag on the set"), (first.Text, second.Text));
        LocalizationManagerFacade.ChangeLanguage(new("de", "DE"));
        Assert.StartsWith("Lass deine Figur", first.Text);
    }
}
