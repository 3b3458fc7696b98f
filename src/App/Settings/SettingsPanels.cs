using App.AccountService;
using App.UI.Navigation;
using App.Utility;
using App.Utility.Texts;
using Engine.Controls;
using Engine.Objects;
using Engine.Time;
using ServiceSdk.Localization;

namespace App.Settings;

/// <summary>Opens the list of languages.</summary>
public sealed class LanguagePanel : Component
{
    private INavigationController navigationController = null!;

    [Designed] public Label _languageLabel = null!;

    public void InjectDependencies(INavigationController navigationController) => this.navigationController = navigationController;

    public void RequestScreenChange() => navigationController.RequestChangeScreen(
        UiScreenType.SettingsLanguageSelection, TransitionConfigType.None, TransitionConfigType.SlideInFromBottom);

    public void OnLanguageChanged(Locale locale) => _languageLabel.Text = locale.Region;

    protected override void Created()
    {
        Get<Button>()!.Clicked += RequestScreenChange;
        LocalizationManagerFacade.OnLanguageChangedEvent += OnLanguageChanged;
        OnLanguageChanged(LocalizationManagerFacade.CurrentLocale);
    }

    protected override void Destroyed() => LocalizationManagerFacade.OnLanguageChangedEvent -= OnLanguageChanged;
}

/// <summary>Opens help on the web, behind the parental gate.</summary>
public sealed class HelpPanel : Component
{
    private const float ClickLimit = 3;

    private OnlineHelpUtility onlineHelp = null!;
    private ButtonClickRateLimiter helpButtonClickLimiter = null!;

    [Designed] public Button _helpButton = null!;
    [Designed] public HelpUrlIdentifier linkIdentifier = HelpUrlIdentifier.faq_link;

    public void InjectDependencies(OnlineHelpUtility onlineHelp) => this.onlineHelp = onlineHelp;

    public void RequestHelp() => onlineHelp.OpenUrlWithParentalGate(linkIdentifier, helpButtonClickLimiter);

    protected override void Created() => helpButtonClickLimiter = new(_helpButton, ClickLimit);
    protected override void Enabled() => _helpButton.Clicked += RequestHelp;
    protected override void Disabled() => _helpButton.Clicked -= RequestHelp;
}

/// <summary>Opens the settings for grown-ups, behind the parental gate: all progress can be deleted there.</summary>
public sealed class ForGrownUpsPanel : Component
{
    private const float ClickLimit = 3;

    private INavigationController navigationController = null!;
    private IParentalGateUtility parentalGateUtility = null!;
    private ButtonClickRateLimiter buttonClickRateLimiter = null!;

    [Designed] public Button button = null!;

    public void InjectDependencies(INavigationController navigationController, IParentalGateUtility parentalGateUtility) =>
        (this.navigationController, this.parentalGateUtility) = (navigationController, parentalGateUtility);

    public void OnButtonClick()
    {
        if (buttonClickRateLimiter.RegisterClick()) OpenPolicyPanel().Unawaited();
    }

    private async Task OpenPolicyPanel()
    {
        // A level of a connected figure may have closed both the gate and the menu.
        if (await parentalGateUtility.CheckIfParent() && navigationController.CurrentScreenType == UiScreenType.PeltoAndSettings)
            navigationController.RequestChangeScreen(
                UiScreenType.SettingsForGrownUps, TransitionConfigType.None, TransitionConfigType.Default);
    }

    protected override void Created() => buttonClickRateLimiter = new(button, ClickLimit);
    protected override void Enabled() => button.Clicked += OnButtonClick;
    protected override void Disabled() => button.Clicked -= OnButtonClick;
}
