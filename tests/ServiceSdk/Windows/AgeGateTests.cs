using Engine.Controls;
using Engine.Input;
using Engine.Objects;
using Engine.Time;
using ServiceSdk.Configuration;
using ServiceSdk.Localization;
using ServiceSdk.Sessions;
using ServiceSdk.Settings;
using ServiceSdk.Windows;

namespace ServiceSdk.Tests.Windows;

public sealed class AgeGateTests : WindowTestBase
{
    private readonly List<AgeGateResponseModel> answers = [];

    [Theory]
    [InlineData(2008, null, AgeGateStatus.Adult)]
    [InlineData(2009, null, AgeGateStatus.Child)]
    [InlineData(2010, "16", AgeGateStatus.Adult)]
    [InlineData(2011, "16", AgeGateStatus.Child)]
    public void The_year_of_birth_decides(int year, string? adultAge, AgeGateStatus status)
    {
        var configuration = new ConfigurationManager(null!, new SetupData(), static () => default)
        {
            ApplicationConfiguration = ApplicationConfiguration.Parse($$"""
                {"configuration": {"@name": "a", "@version": "1", "@contentlanguage": "en", "experience": "a", "minimumversion": "",
                 "customvalues": { {{(adultAge is null ? "" : $"\"agegateoverride\": \"{adultAge}\"")}} } } }
                """),
        };
        Windows.Initialize(new LocalizationManager(["en_GB"]), new SettingsStorage(), configuration: configuration);
        Open();
        Choose(year);
        Press("Confirm");
        if (status == AgeGateStatus.Adult)
        {
            Assert.Empty(answers);
            Press("AcceptAll");
            HandClock.Advance(0.4);
        }
        var answer = Assert.Single(answers);
        Assert.Equal((year, 2026 - year, status, status == AgeGateStatus.Adult),
            (answer.BirthYear, answer.Age, answer.AgeStatus, answer.AcceptedAnonymousAnalytics));
        Assert.False(IsOpen(nameof(AgeGate)));
    }

    [Fact]
    public void A_year_has_to_be_chosen_and_nobody_is_older_than_a_hundred()
    {
        Open();
        Assert.False(Button("Confirm").IsUsable);
        Assert.False(Button("Later").IsUsable);
        Press("Earlier");
        Assert.True(Button("Confirm").IsUsable);
        Press("Later");
        Assert.False(Button("Confirm").IsUsable);
        Choose(1800);
        Assert.False(Button("Earlier").IsUsable);
        Press("Confirm");
        Press("AcceptNecessary");
        HandClock.Advance(0.4);
        Assert.Equal((1926, false), (answers[0].BirthYear, answers[0].AcceptedAnonymousAnalytics));
    }

    [Fact]
    public void A_tap_on_a_year_chooses_it()
    {
        Open();
        Choose(2000);
        HandClock.Advance(1);
        foreach (var year in (int[])[1998, 1999, 2000])
        {
            var label = Scenes.FindObject("Carousel")!.AllBelow<Label>().Find(label => label.Text == $"{year}")!;
            Hand.Tap(label.Rect);
            HandClock.Advance(1);
            Assert.Equal(year, Scenes.FindObject("Slider")!.Get<Slider>()!.Value);
        }
    }

    [Fact]
    public void Only_where_the_question_is_offered_it_can_be_left_and_the_answer_stays()
    {
        Open();
        Assert.DoesNotContain(Scenes.FindObject(nameof(AgeGate))!.AllBelow<Button>(), static button => button.Name == "Back");
        Choose(2016);
        Press("Confirm");
        Windows.OfferAgeGateWindow(answers.Add, closeCurrent: false, useParentalGate: false);
        Choose(1990);
        Press("Back");
        Assert.False(IsOpen(nameof(AgeGate)));
        Assert.Equal([AgeGateStatus.Child, AgeGateStatus.Undecided], answers.Select(static answer => answer.AgeStatus));
        Assert.Equal(AgeGateStatus.Child, Windows.GetAgeGateStatus());
    }

    [Fact]
    public void The_last_of_several_choices_counts_and_closes_once()
    {
        Open();
        Choose(1990);
        Press("Confirm");
        Press("Edit");
        Choose(1985);
        Press("Confirm");
        Press("Accept");
        Press("AcceptSelected");
        HandClock.Advance(0.2);
        Assert.Empty(answers);
        Press("AcceptNecessary");
        HandClock.Advance(0.2);
        Assert.Empty(answers);
        HandClock.Advance(0.2);
        Assert.Equal((1985, false), (answers.Single().BirthYear, answers[0].AcceptedAnonymousAnalytics));
        HandClock.Advance(1);
        Assert.Single(answers);
    }

    [Fact]
    public void An_answer_survives_the_program_for_two_weeks()
    {
        Assert.Equal(AgeGateStatus.Undecided, Windows.GetAgeGateStatus());
        Windows.OnAgeGateClosedEvent(new() { AgeStatus = AgeGateStatus.Child, ResponseTimestamp = Clock.UtcNow.AddDays(-13.9) });
        Restart();
        Assert.Equal(AgeGateStatus.Child, Windows.GetAgeGateStatus());
        Windows.GrantAgeGateTrackingConsent();
        Restart();
        Assert.True(Windows.HasAgeGateTrackingConsent());
        Windows.RevokeAgeGateTrackingConsent();
        Restart();
        Assert.False(Windows.HasAgeGateTrackingConsent());

        Windows.OnAgeGateClosedEvent(new()
        {
            AgeStatus = AgeGateStatus.Adult,
            AcceptedAnonymousAnalytics = true,
            ResponseTimestamp = Clock.UtcNow.AddDays(-14.1),
        });
        Assert.Equal((AgeGateStatus.Undecided, false), (Windows.GetAgeGateStatus(), Windows.HasAgeGateTrackingConsent()));
        Windows.Initialize(new LocalizationManager(["en_GB"]), Stored(), new SignedIn());
        Assert.Equal((AgeGateStatus.Adult, true), (Windows.GetAgeGateStatus(), Windows.HasAgeGateTrackingConsent()));
    }

    [Fact]
    public void The_policy_is_for_grown_ups_and_leads_back()
    {
        Windows.OpenAgeGateWindow(answers.Add, closeCurrent: false, useParentalGate: true);
        Choose(1990);
        Press("PrivacyPolicy");
        Assert.False(IsOpen(nameof(AgeGate)));
        Press("Back");
        Assert.True(IsOpen(nameof(AgeGate)));
        Assert.Equal(1990, Scenes.FindObject("Slider")!.Get<Slider>()!.Value);

        Press("PrivacyPolicy");
        foreach (var digit in $"{Scenes.FindAny<ParentalGate>()!.Problem.Answer}") Press($"Key{digit}");
        HandClock.Advance(1.5);
        Assert.True(IsOpen(nameof(PrivacyPolicyWindow)));
        Press("Back");
        Assert.True(IsOpen(nameof(AgeGate)));
    }

    [Fact]
    public void The_language_changes_at_once()
    {
        var texts = new LocalizationManager(["en_GB", "de_DE"]);
        Windows.Initialize(texts, new SettingsStorage());
        Open();
        Assert.Equal("When were you born?", Scenes.FindObject("Title")!.Get<Label>()!.Text);
        texts.ChangeLanguage(new("de", "DE"));
        Assert.Equal("Wann bist du geboren?", Scenes.FindObject("Title")!.Get<Label>()!.Text);
    }

    [Fact]
    public void A_window_closed_by_others_still_answers_and_an_alert_stays_in_front()
    {
        Open();
        Windows.ShowAlert(ApplicationConfigurationGuard.State.ShowKillSwitch, "Closed", "For good");
        Windows.CloseCurrentWindow();
        Assert.Equal(AgeGateStatus.Undecided, answers.Single().AgeStatus);
        Assert.False(IsOpen(nameof(AgeGate)));
        Open();
        Windows.CloseCurrentWindow();
        Windows.CloseCurrentWindow();
        Assert.Equal(Windows.Object.ChildCount - 1, Scenes.FindObject(nameof(Alert))!.ChildIndex);
        Assert.True(IsOpen(nameof(Alert)));
    }

    private void Open() => Windows.OpenAgeGateWindow(answers.Add, closeCurrent: false, useParentalGate: false);

    private static void Choose(int year) => Find<Slider>("Slider").Value = year;

    private static SettingsStorage Stored()
    {
        var storage = new SettingsStorage();
        storage.Initialize();
        return storage;
    }

    private sealed class SignedIn : ISession
    {
        public string AccessToken => "token";
        public IReadOnlyList<string>? Consents => null;
        public IReadOnlyList<string>? Refusals => null;
        public bool HasActiveSession() => true;
        public Task<Http.HttpResponse> Refresh() => throw new NotSupportedException();
    }
}
