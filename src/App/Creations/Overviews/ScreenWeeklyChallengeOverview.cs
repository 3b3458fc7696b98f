using App.Creations.Scrolling;
using App.Creations.SocialContent;
using App.Creations.Tiles;
using App.Data.UserCreations;
using App.UI.Navigation;
using App.Utility;
using Engine;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;
using Foundation.Logging;

namespace App.Creations.Overviews;

/// <summary>This week's building challenge and the creations made for it: first the child's own, then those of others.</summary>
public sealed class ScreenWeeklyChallengeOverview : RemoteContentOverview
{
    private const int MaxContentCount = 20;

    private readonly IMoskLogger logger = new MoskLogger<ScreenWeeklyChallengeOverview>();
    private CreationRoom creations = null!;
    private MoskInspirationContentData? weeklyChallenge;

    [field: Designed] public Picture SpriteImage { get; set; } = null!;
    [field: Designed] public Label TitleText { get; set; } = null!;
    [field: Designed] public Label BodyText { get; set; } = null!;
    [field: Designed] public Button CloseButton { get; set; } = null!;
    [field: Designed] public Button SkipToContentButton { get; set; } = null!;
    [field: Designed] public Template LocalUserCreationButton { get; set; } = null!;
    [field: Designed] public OverviewAutoScroller AutoScroller { get; set; } = null!;
    [field: Designed] public AddNewCreationButton AddNewCreationButton { get; set; } = null!;

    public void InjectDependencies(CreationRoom creations) => this.creations = creations;

    public override void Return() => Return(TransitionConfigType.Default, TransitionConfigType.Default,
        new ScreenParameterContentOverview(refreshContent: false));

    public override void OnTransitionInStart()
    {
        SocialContentController?.RequestWeeklyChallenge();
        if (!ContentScroll.HasContent) SetPlaceholders(MaxContentCount, PlaceholderIconType.None);
        if (NavigationController.EnteredFromScreenType == UiScreenType.Community) ContentScroll.ResetPosition();
    }

    protected override void FetchContent() => SocialContentController?.RequestWeeklyChallengeUserPosts();

    /// <summary>Keeps what is shown until the answer comes, with the child's new photo in front.</summary>
    protected override void PrepareRefresh()
    {
        ContentScroll.ResetPosition();
        if (ContentScroll.HasContent)
            PlaceTiles([.. ContentScroll.Contents.Values.Select(static card => card.Get<RemoteUserCreationButton>()?.Post)
                .OfType<MoskInspirationContentData>()]);
    }

    protected override void Created()
    {
        base.Created();
        CloseButton.OnClick(Return);
        SkipToContentButton.OnClick(AutoScroller.Scroll).WithTimeLimit(AutoScroller.ScrollDuration);
        SpriteImage.Object.Active = false;
        SocialContentController?.OnWeeklyChallengeUpdated += PlaceWeeklyContent; // also while another screen covers this one
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        SocialContentController?.OnWeeklyChallengeUpdated -= PlaceWeeklyContent;
    }

    protected override void Enabled() => SocialContentController?.OnWeeklyChallengeUserPostsUpdated += PlaceContent;
    protected override void Disabled() => SocialContentController?.OnWeeklyChallengeUserPostsUpdated -= PlaceContent;

    private void PlaceWeeklyContent(MoskInspirationContentData? shown, bool isSuccessful)
    {
        if (shown is null) return; // without a network the last known challenge stays
        if (weeklyChallenge?.InspirationUrl != shown.InspirationUrl) SpriteImage.Object.Active = false;
        weeklyChallenge = AddNewCreationButton.WeeklyChallenge = shown;
        (TitleText.Text, BodyText.Text) = (shown.DisplayTitle ?? "", shown.DisplayBody?.TrimEnd() ?? "");
        NavigationAnalyticsEvent = "inspiration_challenge_" + shown.VessaroChallengeId;
        if (!SpriteImage.Object.Active) SetLocalImage(shown).Unawaited();
    }

    private async Task SetLocalImage(MoskInspirationContentData shown)
    {
        if (ImageService is null || await ImageService.FetchImage(shown.InspirationUrl, useAuthorization: true) is not { } sprite
            || !this.Exists() || weeklyChallenge != shown) return;
        (SpriteImage.Sprite, SpriteImage.Object.Active) = (sprite, true);
        SpriteImage.Get<KeepAspect>()!.Ratio = sprite.Size.X / sprite.Size.Y;
    }

    private void PlaceContent(IReadOnlyList<MoskInspirationContentData>? remoteUserCreations, bool isSuccessful)
    {
        if (!isSuccessful) HandleNoInternet();
        if (remoteUserCreations is null || !isSuccessful && ContentScroll.HasContent) return;
        var count = PlaceTiles(remoteUserCreations);
        if (isSuccessful) SetPlaceholders(count, PlaceholderIconType.None);
    }

    private int PlaceTiles(IReadOnlyList<MoskInspirationContentData> remoteUserCreations)
    {
        ClearContent(shouldResetPosition: false); // keeps the position, as the child may already have scrolled
        var own = GetWeeklyChallengeUserCreations(weeklyChallenge?.VessaroChallengeId);
        var others = remoteUserCreations.ExceptBy(own.Select(static creation => creation.VessaroPostId), static post => post.VessaroPostId)
            .Take(Math.Max(MaxContentCount - own.Count, 0)).ToArray();
        CreateLocalContent(own, LocalUserCreationButton);
        CreateRemoteContent(others);
        return own.Count + others.Length;
    }

    private List<MoskInspirationContentData> GetWeeklyChallengeUserCreations(string? challengeId)
    {
        if (MoskInspirationContentData.ChallengeInAnyLanguage(challengeId) is { Length: > 0 } wanted)
            return [.. creations.GetUserCreations().Values.Where(creation =>
                MoskInspirationContentData.ChallengeInAnyLanguage(creation.ChallengeId) == wanted
                && creations.UserCreationHasPhoto(creation.GetUID()))
                .Reverse().Select(static creation => new MoskInspirationContentData(creation))];
        logger.Warning("Cannot show correct local user creations for this Weekly Challenge. Challenge id is null or empty.");
        return [];
    }
}
