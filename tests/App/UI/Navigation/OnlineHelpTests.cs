using System.Diagnostics.CodeAnalysis;
using App.AccountService;
using App.Configuration;
using App.Play.Recap;
using App.UI.Navigation;
using App.UI.Texts;
using App.Utility;
using App.Utility.Texts;
using Engine;
using Engine.Controls;
using Engine.Input;
using Engine.Layout;
using Engine.Machine;
using Engine.Time;
using Newtonsoft.Json.Linq;

namespace App.Tests.UI.Navigation;

public sealed class OnlineHelpTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly World world = new();
    private readonly NavigationModel model = new();
    private readonly OnlineHelpUtility help;

    public OnlineHelpTests()
    {
        LocalizationManagerFacade.Use(new(["en_GB"]));
        help = new(world, world, model, world);
    }

    public void Dispose() => run.Dispose();

    [Theory]
    [InlineData(HelpUrlIdentifier.faq_link, true, true, "https://help.example/faq_link?ui_locales=en-GB")]
    [InlineData(HelpUrlIdentifier.faq_link, false, true, null)]
    [InlineData(HelpUrlIdentifier.faq_link, true, false, null)]
    [InlineData(HelpUrlIdentifier.photos_link, true, false, "https://help.example/photos_link?ui_locales=en-GB")] // asks itself
    [InlineData(HelpUrlIdentifier.photos_link, false, true, null)]
    public void A_page_opens_only_with_a_connection_and_for_a_grown_up(
        HelpUrlIdentifier page, bool isConnected, bool isParent, string? opened)
    {
        (world.IsConnected, world.IsParent) = (isConnected, isParent);
        help.OpenUrlWithParentalGate(page);
        HandClock.Advance(0.1);
        Assert.Equal(opened, Host.Browsed?.ToString());
        Assert.Equal(isConnected && page != HelpUrlIdentifier.photos_link ? 2 : 1, world.Asked);
    }

    /// <summary>A level begins by itself, for example, and its figure does not wait for a sum.</summary>
    [Fact]
    public void Nobody_is_asked_for_a_grown_up_on_another_page()
    {
        Go(UiScreenType.PeltoAndSettings);
        world.Meanwhile = () => Go(UiScreenType.LevelPlayScreen);
        help.OpenUrlWithParentalGate(HelpUrlIdentifier.faq_link);
        HandClock.Advance(0.1);
        Assert.Equal((1, null), (world.Asked, Host.Browsed));

        void Go(UiScreenType page) => model.AddScreenHistory(page, TransitionConfigType.None, TransitionConfigType.None, null);
    }

    [Fact]
    public void Repeated_taps_open_one_parental_gate_and_an_unknown_page_opens_none()
    {
        var limiter = new ButtonClickRateLimiter(null, 3);
        for (var i = 0; i < 5; i++) help.OpenUrlWithParentalGate(HelpUrlIdentifier.faq_link, limiter);
        Assert.Equal(2, world.Asked);
        help.OpenUrlWithParentalGate(HelpUrlIdentifier.icp_link);
        Assert.Equal(3, world.Asked);
    }

    [Theory]
    [InlineData(AppStoreType.NoStore, "https://terms.example/", "https://terms.example/")]
    [InlineData(AppStoreType.Huawei, "https://terms.example/", null)]
    [InlineData(AppStoreType.NoStore, "file:///etc/passwd", null)]
    public void Links_in_texts_open_web_pages_where_the_store_allows_it(AppStoreType store, string address, string? opened)
    {
        var label = Canvas.New("canvas").Object.Put<Label>("text", label =>
        {
            label.Markup = $"<link={address}>terms</link>";
            label.Wraps = false;
        });
        label.Rect.Pin(new(0.5f), default, new(200, 40));
        var links = label.Object.Add<ClickableLinks>(links => links.UseParentalGate = false);
        links.InjectDependencies(help, new() { AppStoreType = store });
        Hand.Tap(label.Rect, across: 0.1f);
        Assert.Equal(opened, Host.Browsed?.ToString());
    }

    [Fact]
    public void A_store_that_fails_is_only_logged()
    {
        using var log = new HeardLog();
        new GooglePlayReviewPromptRequester(new Store(() => throw new IOException("closed"))).RequestReviewPrompt().Unawaited();
        new GooglePlayReviewPromptRequester(new Store(() => ReviewErrorCode.InternalError)).RequestReviewPrompt().Unawaited();
        Assert.Equal(2, log.Texts.Count);
        Assert.Contains("failed with exception: System.IO.IOException: closed", log.Texts[0]);
        Assert.EndsWith("Request flow operation for review on google play failed with error: InternalError", log.Texts[1]);
    }

    private sealed class Store(Func<ReviewErrorCode> request) : IReviewManager
    {
        public Task<ReviewErrorCode> RequestReviewFlow() => Task.FromResult(request());
        public Task<ReviewErrorCode> LaunchReviewFlow() => throw new InvalidOperationException("It was not ready.");
    }

    private sealed class World : IConnectionTestUtility, IParentalGateUtility, IConfigurationManagerFacade
    {
        public bool IsConnected = true, IsParent = true;
        public int Asked;
        public Action? Meanwhile;

        public Task<bool> CheckConnectionWithNotification() => Answer(IsConnected);
        public Task<bool> CheckIfParent() => Answer(IsParent);
        public Task<bool> CheckConnection() => throw new InvalidOperationException("The user would not be told.");
        public void CancelConnectionCheck() { }
        public bool IsMobileConnection() => false;
        public bool GetCustomApplicationValue(string urlIdentifier, [NotNullWhen(true)] out JToken? url) =>
            (url = urlIdentifier is "faq_link" or "photos_link" ? (JToken)$"help.example/{urlIdentifier}" : null) is not null;
        public bool GetApplicationEndpoint(string urlIdentifier, [NotNullWhen(true)] out JToken? url) => (url = null) is not null;

        private Task<bool> Answer(bool answer)
        {
            Asked++;
            Meanwhile?.Invoke();
            return Task.FromResult(answer);
        }
    }
}
