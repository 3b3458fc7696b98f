using App.AccountService;
using App.Creations.Overviews;
using App.Creations.SocialContent;
using App.Data.UserData;
using App.UI.Navigation;
using App.UI.Texts;
using App.Utility.Texts;
using App.Videos;
using Engine;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;
using Foundation.Logging;
using ServiceSdk.Localization;

namespace App.Creations.Tiles;

/// <summary>Content made by the publisher of the app: the intro video and this week's challenge.</summary>
public sealed class ZekoCuratedContentController : Component
{
    private const string IntroVideoAddress = "videos/intro";

    private ISocialContentController? socialContentController;
    private INavigationController navigationController = null!;

    [field: Designed] public Button IntroVideoButton { get; set; } = null!;
    [field: Designed] public CommunityWeeklyChallengeButton WeeklyChallengeButton { get; set; } = null!;

    public void InjectDependencies(ISocialContentController? socialContentController, INavigationController navigationController) =>
        (this.socialContentController, this.navigationController) = (socialContentController, navigationController);

    protected override void Created() =>
        IntroVideoButton.Clicked += () => navigationController.RequestChangeScreen(UiScreenType.VideoContent,
            TransitionConfigType.FadeToBlack, TransitionConfigType.FadeFromBlack,
            new ScreenParameterVideoPlayer(isLocalVideo: true, IntroVideoAddress, UiScreenType.Community));

    protected override void Enabled()
    {
        LocalizationManagerFacade.OnLanguageChangedEvent += OnLanguageChanged;
        if (socialContentController is null) return;
        socialContentController.OnWeeklyChallengeUpdated += UpdateWeeklyChallengeButton;
        socialContentController.RequestWeeklyChallenge();
    }

    protected override void Disabled()
    {
        LocalizationManagerFacade.OnLanguageChangedEvent -= OnLanguageChanged;
        socialContentController?.OnWeeklyChallengeUpdated -= UpdateWeeklyChallengeButton;
    }

    /// <summary>Requests the challenge again, as it is written in the user's language.</summary>
    private void OnLanguageChanged(Locale locale) => socialContentController?.RequestWeeklyChallenge();

    private void UpdateWeeklyChallengeButton(MoskInspirationContentData? content, bool isSuccessful)
    {
        WeeklyChallengeButton.SetContent(content);
    }
}

/// <summary>This week's challenge, with a mark until the child has seen it.</summary>
public sealed class CommunityWeeklyChallengeButton : Component
{
    private readonly IMoskLogger logger = new MoskLogger<CommunityWeeklyChallengeButton>();
    private CommunityRoom community = null!;
    private IImageService? imageService;
    private INavigationController navigationController = null!;
    private MoskInspirationContentData? content;

    [field: Designed] public Button Button { get; set; } = null!;
    [field: Designed] public Label TitleText { get; set; } = null!;
    [field: Designed] public SceneObject NewContentIndicator { get; set; } = null!;
    [field: Designed] public Picture ContentImage { get; set; } = null!;

    /// <summary>Whether its picture is loaded.</summary>
    public bool IsLoaded => ContentImage.Object.Active;

    public void InjectDependencies(CommunityRoom community, IImageService? imageService, INavigationController navigationController) =>
        (this.community, this.imageService, this.navigationController) = (community, imageService, navigationController);

    public void SetContent(MoskInspirationContentData? shown)
    {
        if (shown is null)
        {
            logger.Error("Weekly Challenge button content is null!");
            return;
        }
        var isSame = content?.VessaroChallengeId == shown.VessaroChallengeId;
        content = shown;
        if (!string.IsNullOrEmpty(shown.DisplayHeader))
        {
            TitleText.Get<Localize>()?.Destroy(); // it would overwrite the title
            TitleText.Text = shown.DisplayHeader;
        }
        NewContentIndicator.Active = ChallengeId != community.GetLastWeeklyChallengeViewed();
        Button.On = true;
        if (!isSame || !IsLoaded) LoadPreview(shown).Unawaited();
    }

    protected override void Created()
    {
        Button.Clicked += Open;
        Button.On = NewContentIndicator.Active = ContentImage.Object.Active = false;
    }

    private string ChallengeId => MoskInspirationContentData.ChallengeInAnyLanguage(content?.VessaroChallengeId);

    private async Task LoadPreview(MoskInspirationContentData shown)
    {
        if (imageService is null || await imageService.FetchImage(shown.ThumbnailUrl, useAuthorization: false) is not { } sprite
            || !this.Exists() || content != shown) return;
        (ContentImage.Sprite, ContentImage.Object.Active) = (sprite, true);
        ContentImage.Get<KeepAspect>()!.Ratio = sprite.Size.X / sprite.Size.Y;
    }

    private void Open()
    {
        if (IsLoaded)
        {
            NewContentIndicator.Active = false;
            community.SetLastWeeklyChallengeViewed(ChallengeId);
            if (!community.Save()) logger.Warning("The challenge will count as new again.");
        }
        navigationController.RequestChangeScreen(UiScreenType.WeeklyChallenge, new ScreenParameterContentOverview(refreshContent: true));
    }
}
