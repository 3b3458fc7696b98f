using App.Audio;
using App.Creations.Overviews;
using App.Creations.SocialContent;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using Engine;
using Engine.Controls;
using Engine.Objects;
using Engine.Pictures;

namespace App.Creations.Own;

/// <summary>One creation, large: the child's own or another user's. Late results for a creation shown earlier are dropped.</summary>
public abstract class NavigationScreenUserCreation : NavigationScreenGeneric<ScreenParameterUserCreation>
{
    private ScreenParameterUserCreation? screenParameters;

    [field: Designed] public Picture ContentImage { get; set; } = null!;
    [field: Designed] public SceneObject Loader { get; set; } = null!;
    [field: Designed] public Label TitleLabel { get; set; } = null!;
    [field: Designed] public Button CloseButton { get; set; } = null!;

    /// <summary>A tap on the photo opens it in full screen.</summary>
    [field: Designed] public Button PhotoButton { get; set; } = null!;

    /// <summary>Null while the page is closed.</summary>
    protected MoskInspirationContentData? Shown => screenParameters?.MoskInspirationContentData;
    protected UiScreenType ReturnScreen => screenParameters?.ReturnScreenType ?? UiScreenType.Community;

    /// <summary>Number of the current opening of the page, for <see cref="IsStill"/>.</summary>
    protected int Opening { get; private set; }

    public override void Return() => Leave(refreshContent: false);

    public override string GetNavigationAnalyticsEvent() => Shown switch
    {
        { } own when own.GetUID() >= 0 => "inspiration_creation_view",
        { } post => (ReturnScreen == UiScreenType.WeeklyChallenge ? "inspiration_challenge_vessaro_" : "inspiration_vessaro_")
            + post.AnalyticsEvent,
        null => "",
    };

    public override void OnCleanUp()
    {
        Opening++;
        screenParameters = null;
        ContentImage.Sprite = null;
    }

    public void OpenFullscreenPressed()
    {
        if (ContentImage is not { Object.Active: true, Sprite.Texture: { } texture }) return;
        FeedbackEventBus.ButtonPressed.Publish();
        NavigationController.RequestChangeScreen(UiScreenType.MyCreationPhotoFullScreen, TransitionConfigType.None,
            TransitionConfigType.FullScreenPhotoIn,
            new ScreenParameterCreationPhotoFullscreen
            {
                Texture = texture,
                IsFromRemoteContent = true,
                ReturnScreenType = ScreenType,
                ScreenParameterUserCreation = screenParameters,
            });
    }

    protected sealed override void SetSpecificParameters(ScreenParameterUserCreation? parameters)
    {
        // When the page returns from a popup or from the full-screen photo, it stays unchanged.
        if (parameters?.MoskInspirationContentData is not { } shown || shown == Shown) return;
        screenParameters = parameters;
        Opening++;
        TitleLabel.Text = shown.DisplayTitle ?? "";
        (ContentImage.Sprite, ContentImage.Object.Active, Loader.Active) = (null, false, true);
        Open(shown);
    }

    protected abstract void Open(MoskInspirationContentData shown);

    protected override void Created()
    {
        CloseButton.Clicked += Return;
        PhotoButton.Clicked += OpenFullscreenPressed;
    }

    /// <summary>Keeps the current picture if <paramref name="sprite"/> is null.</summary>
    protected void ShowImage(Sprite? sprite)
    {
        if (sprite is not null) (ContentImage.Sprite, ContentImage.Object.Active) = (sprite, true);
    }

    protected bool IsStill(int opening) => this.Exists() && opening == Opening;

    protected bool Leave(bool refreshContent, NotificationIdentifier? notification = null) =>
        NavigationController.RequestChangeScreen(ReturnScreen, TransitionConfigType.SlideOutToBottom, TransitionConfigType.Appear,
            IsOverview(ReturnScreen) ? new ScreenParameterContentOverview(refreshContent) : (ScreenParameter?)null,
            notificationToShowOnOpen: notification);

    /// <summary>Only these screens get new parameters. Other screens, which may have opened the page from a banner, keep theirs.</summary>
    private static bool IsOverview(UiScreenType screen) =>
        screen is UiScreenType.Community or UiScreenType.RemoteUserCreationOverview or UiScreenType.LocalUserCreationOverview
            or UiScreenType.FavoritedUserCreationContent or UiScreenType.WeeklyChallenge;
}
