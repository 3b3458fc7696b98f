using App.Audio;
using App.Creations.Overviews;
using App.Creations.Scrolling;
using App.Creations.SocialContent;
using App.Creations.Tiles;
using App.Utility;
using App.Utility.Texts;
using Engine.Controls;
using Engine.Objects;
using ServiceSdk.Localization;

namespace App.Creations.Community;

/// <summary>The community: what others have built, and the child's own creations.</summary>
public sealed class NavigationScreenCommunity : RemoteContentOverview
{
    private const int UserPostCount = 6;

    private IDisposable[] subscriptions = [];
    private bool hasLanguageChanged, hasBlockedUsersChanged;

    [field: Designed] public Button ShowMoreButton { get; set; } = null!;
    [field: Designed] public Button ShowFavorites { get; set; } = null!;
    [field: Designed] public Button ShowLocalUserContent { get; set; } = null!;
    [field: Designed] public LocalUserCreationsButtonView LocalCreationsView { get; set; } = null!;

    public override async Task PrepareScreenAsync()
    {
        if (!SceneUtility.IsSceneLoaded(MoskScene.COMMUNITY))
        {
            await SceneUtility.LoadSceneAsyncAdditive(MoskScene.COMMUNITY);
            FeedbackEventBus.EndSceneChange.Publish();
        }
        SceneUtility.SetActiveScene(MoskScene.COMMUNITY);
    }

    public override Task CleanUpScreenAsync() => SceneUtility.UnloadSceneAsync(MoskScene.COMMUNITY);

    public override void PrepareAudio()
    {
        FeedbackEventBus.EnterCommunity.Publish();
        FeedbackEventBus.AmbienceChangeToDefault.Publish();
        FeedbackEventBus.MusicChangeToDefault.Publish();
    }

    public override void OnInitialTransitionInStart()
    {
        ShowMoreButton.Usable = false;
        SetPlaceholders(UserPostCount, PlaceholderIconType.None);
    }

    public override void OnTransitionInStart()
    {
        if (NavigationController.EnteredFromScreenType == UiScreenType.FieldUi) ContentScroll.ResetPosition();
        LocalCreationsView.UpdateImages();
    }

    protected override bool ShouldFetchContent() => base.ShouldFetchContent() || hasLanguageChanged || hasBlockedUsersChanged;

    protected override void FetchContent()
    {
        hasLanguageChanged = hasBlockedUsersChanged = false;
        SocialContentController?.RequestUserPosts();
        SocialContentController?.RequestWeeklyChallenge();
    }

    /// <summary>Keeps the earlier posts until new ones arrive: without a network there are no others.</summary>
    protected override void PrepareRefresh() { }

    /// <summary>Other posts take the places of the removed ones at the next arrival.</summary>
    protected override void RemoveBlocked()
    {
        base.RemoveBlocked();
        hasBlockedUsersChanged = true;
    }

    protected override void Created()
    {
        base.Created();
        ShowMoreButton.OnClick(() => OpenContentOverviewPageAndRefresh(UiScreenType.RemoteUserCreationOverview));
        ShowFavorites.OnClick(() => OpenContentOverviewPageAndRefresh(UiScreenType.FavoritedUserCreationContent));
        ShowLocalUserContent.OnClick(() => OpenContentOverviewPageAndRefresh(UiScreenType.LocalUserCreationOverview));
    }

    protected override void Enabled()
    {
        SocialContentController?.OnUserPostsUpdated += PlaceContent;
        LocalizationManagerFacade.OnLanguageChangedEvent += OnLanguageChanged;
        subscriptions =
        [
            NavigationEventBus.OnCreationCreated.Subscribe(UpdateLocalCreationsStack),
            NavigationEventBus.OnCreationDeleted.Subscribe(UpdateLocalCreationsStack),
            NavigationEventBus.OnUserBlocked.Subscribe(OnUserChanged), NavigationEventBus.OnUserUnblocked.Subscribe(OnUserChanged),
        ];
    }

    protected override void Disabled()
    {
        SocialContentController?.OnUserPostsUpdated -= PlaceContent;
        LocalizationManagerFacade.OnLanguageChangedEvent -= OnLanguageChanged;
        foreach (var subscription in subscriptions) subscription.Dispose();
    }

    private void UpdateLocalCreationsStack(string id) => LocalCreationsView.UpdateImages();
    private void OnLanguageChanged(Locale locale) => hasLanguageChanged = true;
    private void OnUserChanged(string userId) => hasBlockedUsersChanged = true;

    private void OpenContentOverviewPageAndRefresh(UiScreenType uiScreenType) =>
        NavigationController.RequestChangeScreen(uiScreenType, new ScreenParameterContentOverview(refreshContent: true));

    private void PlaceContent(IReadOnlyList<MoskInspirationContentData>? content, bool isSuccessful)
    {
        // that screen has made the request, and handles the answer
        if (NavigationController.CurrentScreenType == UiScreenType.RemoteUserCreationOverview) return;
        if (isSuccessful) SetPlaceholders(PlaceholderIconType.None);
        else HandleNoInternet();
        if (content is null || !isSuccessful && ContentScroll.HasContent) return;
        ClearContent(shouldResetPosition: false);
        CreateRemoteContent(content.Take(UserPostCount));
        ShowMoreButton.Usable = true;
    }
}
