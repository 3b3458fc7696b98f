using System.Globalization;
using App.Creations.Scrolling;
using App.Creations.SocialContent;
using App.Creations.Tiles;
using App.Data.UserCreations;
using App.UI.Navigation;
using App.Utility;
using Engine.Controls;
using Engine.Objects;
using Engine.Time;

namespace App.Creations.Overviews;

/// <summary>All creations of the child, the newest first. There may be hundreds, so a tile is made when it comes into sight.</summary>
public sealed class NavigationScreenLocalUserCreationsOverview : ContentOverview
{
    private const MoskScene TargetScene = MoskScene.COMMUNITY;

    private CreationRoom creations = null!;
    private IDisposable[] subscriptions = [];
    private List<MoskInspirationContentData> userCreations = [];

    /// <summary>The creations behind the last tile.</summary>
    private List<MoskInspirationContentData> withoutTile = [];

    [field: Designed] public Button CloseButton { get; set; } = null!;
    [field: Designed] public Template LocalUserCreationButton { get; set; } = null!;

    /// <summary>The page of a set opens this one too, and gets the child back.</summary>
    private bool IsOfSet => NavigationController.PreviousScreenType == UiScreenType.TrainingGroup;

    public void InjectDependencies(CreationRoom creations) => this.creations = creations;

    public override void Return()
    {
        if (IsOfSet)
        {
            Return(TransitionConfigType.SlideOutToBottom, TransitionConfigType.None);
            return;
        }
        NavigationController.RequestChangeScreen(UiScreenType.Community, TransitionConfigType.SlideOutToBottom, TransitionConfigType.None,
            new ScreenParameterContentOverview(refreshContent: false));
    }

    public override void OnTransitionInStart()
    {
        userCreations = GetUserCreations();
        ContentScroll.HandlePlaceholders(GetPlaceholderCountToFillTheScreen(userCreations.Count), PlaceholderIconType.None);
    }

    public override void OnTransitionInEnd()
    {
        base.OnTransitionInEnd();
        CheckScene().Unawaited();
    }

    protected override void FetchContent() => PlaceContent(userCreations);

    /// <summary>All creations are stored on the device. Clearing the list would only make the unchanged tiles flicker.</summary>
    protected override void PrepareRefresh() => ContentScroll.ResetPosition();

    protected override void Created()
    {
        base.Created();
        CloseButton.OnClick(Return);
        ContentScroll.SightChanged += () => MakeTiles(ContentScroll.EmptyInSight);
        subscriptions = [NavigationEventBus.OnCreationDeleted.Subscribe(OnCreationDeleted),
            NavigationEventBus.OnCreationCreated.Subscribe(OnCreationCreated),
            NavigationEventBus.OnResetProgress.Subscribe(() => PlaceContent(GetUserCreations()))];
    }

    protected override void Destroyed()
    {
        foreach (var subscription in subscriptions) subscription.Dispose();
    }

    private void OnCreationDeleted(string creationId)
    {
        withoutTile.RemoveAll(creation => creation.GetUID().ToString(CultureInfo.InvariantCulture) == creationId);
        ContentScroll.RemoveContent(creationId);
    }

    /// <summary>Adds a new creation at once, so that it is visible while the page on which it was made slides away.</summary>
    private void OnCreationCreated(string creationId)
    {
        if (ContentScroll.HasContent) PlaceContent(GetUserCreations());
    }

    private List<MoskInspirationContentData> GetUserCreations() =>
        [.. creations.GetUserCreations().Values.OrderByDescending(static creation => creation.Timestamp)
            .Select(static creation => new MoskInspirationContentData(creation))];

    private void PlaceContent(List<MoskInspirationContentData> content)
    {
        var shown = ContentScroll.ContentCount; // these tiles must not disappear until the next look at what is in sight
        ClearContent(shouldResetPosition: true);
        withoutTile = content;
        MakeTiles(Math.Max(shown, ContentScroll.EmptyInSight));
    }

    private void MakeTiles(int count)
    {
        if (count == 0 || withoutTile.Count == 0) return;
        CreateLocalContent(withoutTile.Take(count), LocalUserCreationButton);
        withoutTile = [.. withoutTile.Skip(count)];
    }

    /// <summary>After a level that was started on another tab, the community's scene is not loaded yet.</summary>
    private async Task CheckScene()
    {
        if (IsOfSet || SceneUtility.IsSceneLoaded(TargetScene)) return;
        await SceneUtility.LoadSceneAsyncAdditive(TargetScene);
        SceneUtility.SetActiveScene(TargetScene);
        NavigationController.ActivateViewBehind(UiScreenType.Community, screenParameter: null);
        NavigationController.IsFieldActive = false;
        await SceneUtility.UnloadSceneAsync(MoskScene.PLAYCENTER);
    }
}

[Template("Screens/LocalUserCreationOverview", Label = NavigationView.ScreenTemplateLabel)]
internal static class LocalUserCreationsOverviewTemplate
{
    internal static NavigationScreenLocalUserCreationsOverview Make()
    {
        var (root, view, close) = OverviewBuilding.New(UiScreenType.LocalUserCreationOverview, "MOSK_UI/My Creations");
        return root.Add<NavigationScreenLocalUserCreationsOverview>(screen =>
        {
            screen.SetPlace(UiScreenType.LocalUserCreationOverview, "inspiration_creations");
            screen.ContentScroll = OverviewBuilding.PutTiles<ContentScroll>(view);
            AddNewCreationButton.Put(view.Content!.Child("Grid")!, UiScreenType.LocalUserCreationOverview, "MOSK_UI/Add Creation");
            screen.ContentScroll.PlacesBefore = 1;
            (screen.LocalUserCreationButton, screen.CloseButton) = (Templates.Find(nameof(OwnCreationTemplate))!, close);
        });
    }
}
