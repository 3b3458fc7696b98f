using App;
using App.Creations.Community;
using App.Creations.Overviews;
using App.Creations.Tiles;
using App.Data;
using App.Toys.Levels;
using Engine.Injection;
using Engine.Objects;

namespace Gallery.App;

public sealed class CommunityPage : AppPage
{
    public override string Title => "What others have built and what the child has, and the pages behind it";

    public override double BestAfter => 5;

    private protected override IEnumerable<Installer> Installers => [new SampleCommunity.Bindings()];

    protected override IEnumerable<PageState> OwnStates =>
    [
        new("Weekly challenge", () => Open(UiScreenType.WeeklyChallenge)),
        new("Skip", () => Scenes.FindAny<ScreenWeeklyChallengeOverview>()?.SkipToContentButton.Click()),
        new("All posts", () => Open(UiScreenType.RemoteUserCreationOverview)),
        new("Favourites", () => Open(UiScreenType.FavoritedUserCreationContent)),
        new("My creations", () => Open(UiScreenType.LocalUserCreationOverview)),
        new("Post", () => Scenes.FindAny<RemoteUserCreationButton>()?.Button.Click()),
        new("Keep", () => Scenes.FindAny<NavigationScreenRemoteUserCreation>()?.FavoriteButton.Click()),
        new("Menu", () => Scenes.FindAny<NavigationScreenRemoteUserCreation>()?.EllipsisMenu.Open(instant: false)),
        new("Back", () => Scenes.FindAny<NavigationScreenRemoteUserCreation>()?.Return()),
        new("No network", () => Restart(isOffline: true)), new("Network", () => Restart(isOffline: false)),
    ];

    protected override void Begin()
    {
        SampleCommunity.IsOffline = false;
        var data = Get<IDataManager>();
        foreach (var name in SampleCommunity.Names.Where(static (_, i) => i % 2 == 0)) data.AddFavoriteContent(name, "12/20/2026 10:00:00");
        for (var i = data.GetUserCreationCount(); i < 7; i++)
        {
            var creation = data.GetUserCreation(data.SaveNewUserCreationCoinsOnly(86))!;
            creation.Title = "Lighthouse";
            creation.GameEventList = [Met(GameEvent.PlatformCloudSpinner, 40), Met(GameEvent.EnemyCrab, 26),
                Met(GameEvent.HiddenGemPurple, 20 + i)];
        }
        Controller.RequestChangeScreen(UiScreenType.Community);

        static LevelPlayGameEvent Met(GameEvent kind, int coins) => new(kind, coins, 0, CustomBlockSetting.NotSet);
    }

    private void Open(UiScreenType screen) =>
        Controller.RequestChangeScreen(screen, new ScreenParameterContentOverview(refreshContent: true));

    private void Restart(bool isOffline)
    {
        SampleCommunity.IsOffline = isOffline;
        Controller.RequestChangeScreen(Controller.CurrentScreenType == UiScreenType.Community
            ? UiScreenType.FieldUi
            : UiScreenType.Community);
    }
}
