using System.Numerics;
using App.Creations.Scrolling;
using App.Creations.SocialContent;
using App.Creations.Tiles;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.Utility;
using Engine.Controls;
using Engine.Maths;
using Engine.Objects;
using Foundation.Logging;

namespace App.Creations.Overviews;

/// <summary>The posts that others have shared in the last days, in a new random order each time.</summary>
public sealed class NavigationScreenRemoteUserCreationOverview : RemoteContentOverview
{
    private const int MaxContentCount = 20;
    private const float SecondsBetweenRefreshes = 3;

    private readonly IMoskLogger logger = new MoskLogger<NavigationScreenRemoteUserCreationOverview>();

    [field: Designed] public Button CloseButton { get; set; } = null!;
    [field: Designed] public Button RefreshButton { get; set; } = null!;

    public override void Return() => Return(TransitionConfigType.Default, TransitionConfigType.Default,
        new ScreenParameterContentOverview(refreshContent: false));

    public override void OnTransitionInStart() => SetPlaceholders(MaxContentCount, PlaceholderIconType.None);

    protected override void FetchContent()
    {
        ClearContent(shouldResetPosition: true);
        SocialContentController?.RequestUserPosts();
    }

    protected override void Created()
    {
        base.Created();
        CloseButton.OnClick(Return);
        RefreshButton.OnClick(Refresh).WithTimeLimit(SecondsBetweenRefreshes);
    }

    protected override void Enabled() => SocialContentController?.OnUserPostsUpdated += PlaceContent;
    protected override void Disabled() => SocialContentController?.OnUserPostsUpdated -= PlaceContent;

    private void PlaceContent(IReadOnlyList<MoskInspirationContentData>? content, bool isSuccessful)
    {
        if (isSuccessful) SetPlaceholders(PlaceholderIconType.None);
        else HandleNoInternet();
        RefreshButton.Limit();
        if (content is null) return;
        logger.Verbose($"content.Count: {content.Count}, isSuccessful: {isSuccessful}.");
        ClearContent(shouldResetPosition: true);
        CreateRemoteContent(Chance.Shuffle(content));
    }
}

[Template("Screens/RemoteUserCreationOverview", Label = NavigationView.ScreenTemplateLabel)]
internal static class RemoteUserCreationOverviewTemplate
{
    internal static NavigationScreenRemoteUserCreationOverview Make()
    {
        var (root, view, close) = OverviewBuilding.New(UiScreenType.RemoteUserCreationOverview, "MOSK_UI/New Posts");
        var refresh = root.PutBackButton("M40 12 V22 H30 M39 21 A16 16 0 1 0 40 28");
        refresh.Object.Name = "Refresh";
        refresh.Rect.Pin(Vector2.One, new(-ScreenBuilding.Edge), refresh.Rect.ExtraSize);
        return root.Add<NavigationScreenRemoteUserCreationOverview>(screen =>
        {
            screen.SetPlace(UiScreenType.RemoteUserCreationOverview, "inspiration_posts");
            screen.ContentScroll = OverviewBuilding.PutTiles<ContentScroll>(view);
            screen.RemoteUserCreationButton = Templates.Find(nameof(PostTemplate))!;
            screen.CloseButton = close;
            screen.RefreshButton = refresh;
        });
    }
}
