using App.Audio;
using App.SocialContent;
using App.UI.Navigation.Screens.Community;
using Engine;
using Engine.Controls;
using Engine.Objects;
using Engine.Pictures;

namespace App.UI.Navigation.Screens.MyCreations;

/// <summary>One creation, large, whoever made it. What comes late for an earlier one is dropped.</summary>
public abstract class NavigationScreenUserCreation : NavigationScreenGeneric<ScreenParameterUserCreation>
{
    private ScreenParameterUserCreation? screenParameters;

    [field: Designed] public Picture ContentImage { get; set; } = null!;
    [field: Designed] public SceneObject Loader { get; set; } = null!;
    [field: Designed] public Label TitleLabel { get; set; } = null!;
    [field: Designed] public Button CloseButton { get; set; } = null!;

    /// <summary>The photo, which a tap shows alone.</summary>
    [field: Designed] public Button PhotoButton { get; set; } = null!;

    /// <summary>None while the page is closed.</summary>
    protected MoskInspirationContentData? Shown => screenParameters?.MoskInspirationContentData;
    protected UiScreenType ReturnScreen => screenParameters?.ReturnScreenType ?? UiScreenType.Community;

    /// <summary>Names what the page was opened with, for <see cref="IsStill"/>.</summary>
    protected int Opening { get; private set; }

    public override void Return() => Leave(refreshContent: false);

    public override string GetNavigationAnalyticsEvent() => Shown switch
    {
        { } own when own.GetUID() >= 0 => "inspiration_creation_view",
        { } post => (ReturnScreen == UiScreenType.WeeklyChallenge ? "inspiration_challenge_vessaro_" : "inspiration_vessaro_") + post.AnalyticsEvent,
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
        NavigationController.RequestChangeScreen(UiScreenType.MyCreationPhotoFullScreen, TransitionConfigType.None, TransitionConfigType.FullScreenPhotoIn,
            new ScreenParameterCreationPhotoFullscreen { Texture = texture, IsFromRemoteContent = true, ReturnScreenType = ScreenType, ScreenParameterUserCreation = screenParameters },
            usePreviousParameters: true, deactivateOriginScreen: false, notificationToShowOnOpen: null);
    }

    protected sealed override void SetSpecificParameters(ScreenParameterUserCreation? parameters)
    {
        // From a popup or the large photo the page comes back as it was.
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

    /// <summary>A picture that has not come changes nothing.</summary>
    protected void ShowImage(Sprite? sprite)
    {
        if (sprite is not null) (ContentImage.Sprite, ContentImage.Object.Active) = (sprite, true);
    }

    protected bool IsStill(int opening) => this.Exists() && opening == Opening;

    protected bool Leave(bool refreshContent, NotificationIdentifier? notification = null) => NavigationController.RequestChangeScreen(ReturnScreen, TransitionConfigType.SlideOutToBottom,
        TransitionConfigType.Appear, IsOverview(ReturnScreen) ? new ScreenParameterContentOverview(refreshContent) : (ScreenParameter?)null,
        usePreviousParameters: true, deactivateOriginScreen: false, notification);

    /// <summary>Others, to which a banner may have come, get what they had.</summary>
    private static bool IsOverview(UiScreenType screen) => screen is UiScreenType.Community or UiScreenType.RemoteUserCreationOverview or UiScreenType.LocalUserCreationOverview
        or UiScreenType.FavoritedUserCreationContent or UiScreenType.WeeklyChallenge;
}
