using App.Data;
using App.UI.Buttons;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.Texts;
using App.Utility;
using App.Utility.Texts;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Machine;
using Engine.Objects;
using Engine.Pictures;
using Foundation.Logging;

namespace App.Start;

/// <summary>
/// Where the law requires it, the user must accept the privacy notice before anything else, or close the app. The text is in that country's
/// language.
/// </summary>
public sealed class NavigationScreenAppStartPolicy : NavigationScreenBase
{
    private const string PolicyLocale = "zh_hans_cn";

    private readonly IMoskLogger logger = new MoskLogger<NavigationScreenAppStartPolicy>();
    private UserOnboardingManager userOnboardingManager = null!;

    [field: Designed] public Label Title { get; set; } = null!;
    [field: Designed] public Button AcceptButton { get; set; } = null!;
    [field: Designed] public Button RejectButton { get; set; } = null!;
    [field: Designed] public PolicyDetailElement PolicyDetailElement { get; set; } = null!;

    public override bool CanBeInterrupted => false;

    public void InjectDependencies(UserOnboardingManager userOnboardingManager) => this.userOnboardingManager = userOnboardingManager;

    protected override void Created()
    {
        AcceptButton.Clicked += AcceptPolicy;
        RejectButton.Clicked += RejectPolicy;
    }

    /// <summary>Few users ever see this text, so it is not laid out while the program loads.</summary>
    public override void OnInitialTransitionInStart()
    {
        var terms = LocalizationManagerFacade.GetLocaleTerms(PolicyLocale);
        Title.Text = terms.GetValueOrDefault("MOSK_UI/China Privacy Header", "");
        AcceptButton.Label().Text = terms.GetValueOrDefault("MOSK_UI/China Privacy Agree", "✓");
        RejectButton.Label().Text = terms.GetValueOrDefault("MOSK_UI/China Privacy Not Now", "✗");
        PolicyDetailElement.SetContent("MOSK_UI/China Privacy Text", PolicyLocale);
    }

    private void AcceptPolicy()
    {
        if (!NavigationController.RequestChangeScreen(UiScreenType.Intro, TransitionConfigType.None, TransitionConfigType.IntroIn)) return;
        logger.Info("Privacy policy accepted");
        userOnboardingManager.UpdatePrivacyPolicyAccepted(true);
    }

    private void RejectPolicy()
    {
        logger.Info("Privacy policy rejected. Closing app");
        Host.Quit();
    }
}

[Template("Screens/AppStartPolicy", Label = NavigationView.ScreenTemplateLabel)]
internal static class AppStartPolicyTemplate
{
    internal static NavigationScreenAppStartPolicy Make()
    {
        var root = ScreenBuilding.New("AppStartPolicy", "");
        var meadow = root.Put<Picture>("Meadow", picture =>
        {
            picture.Sprite = Packaged.Load<Sprite>("pictures/meadow");
            picture.CatchesTouches = false;
        });
        meadow.Object.Add<KeepAspect>(keep => (keep.Kind, keep.Ratio) = (AspectKind.Around, 1.6f));
        root.Put<Shape>("Scrim", shape => (shape.Tint, shape.CatchesTouches) = (ColorLibrary.Scrim, false)).Rect.Fill();

        var (width, above, edge, inset, button) = Device.IsTablet ? (800, 152, 48, 32, 56) : (640, 48, 16, 16, 48);
        var figure = root.Put<Picture>("Pelto", picture =>
        {
            picture.Sprite = Packaged.Load<Sprite>("figures/pelto");
            picture.CatchesTouches = false;
        });
        figure.Rect.Pin(new(0.5f, 1), new(0, Device.IsTablet ? -12 : 4), new(Device.IsTablet ? 158 : 64));
        var card = root.Put<Shape>("Card", shape => (shape.Corners, shape.Shadow) = (32, 8)).Object;
        (card.Rect.AnchorLow, card.Rect.AnchorHigh) = (new(0.5f, 0), new(0.5f, 1));
        (card.Rect.OffsetLow, card.Rect.OffsetHigh) = (new(-width / 2, edge), new(width / 2, -above));
        if (Device.IsTablet) figure.Object.ChildIndex = int.MaxValue; // in front of the card on tablets, behind it on phones

        var titleHeight = Device.IsTablet ? 124 : 56;
        var title = card.PutLabel("Title", "", Device.IsTablet ? 32 : 20, 700);
        (title.Align, title.Wraps, title.Stand) = (TextAlign.Centre, false, TextStand.Capitals);
        title.Rect.Fill(inset, 0, inset, 0);
        title.Rect.AnchorLow = new(0, 1);
        title.Rect.OffsetLow = new(inset, -titleHeight);
        title.Rect.OffsetHigh = new(-inset, Device.IsTablet ? -36 : 0);

        var page = card.Put<Shape>("Page", shape => (shape.Corners, shape.Tint) = (20, ColorLibrary.AlmostWhite));
        page.Rect.Fill(inset, 2 * inset - 8 + button, inset, titleHeight);
        var view = page.Object.PutScrollView("Text");
        view.Rect.Fill(inset - 8, 12, inset - 8, 12);
        var policy = PolicyDetailElement.Put(view, Device.IsTablet ? 20 : 15, ColorLibrary.AlmostWhite);

        var reject = PutButton("Reject", ButtonLook.Second, 0);
        var accept = PutButton("Accept", ButtonLook.Main, 0.5f);
        return root.Add<NavigationScreenAppStartPolicy>(screen =>
        {
            (screen.ScreenType, screen.NavigationAnalyticsEvent) = (UiScreenType.AppStartPolicy, "app_start_policy");
            screen.Title = title;
            screen.AcceptButton = accept;
            screen.RejectButton = reject;
            screen.PolicyDetailElement = policy;
        });

        Button PutButton(string name, ButtonLook look, float from)
        {
            var low = Button.Lip + (Device.IsTablet ? 20 : 10);
            var made = card.PutButton(name, " ", look);
            made.Object.Add<ButtonAudio>();
            (made.Rect.AnchorLow, made.Rect.AnchorHigh) = (new(from, 0), new(from + 0.5f, 0));
            (made.Rect.OffsetLow, made.Rect.OffsetHigh) = (new(from == 0 ? inset : 8, low), new(from == 0 ? -8 : -inset, low + button));
            return made;
        }
    }
}
