/*
 * Shows the meadow with its figures and one start button, and leads to the field when the button
 * is pressed. The template builds the page and hands the button to the screen, which hooks the
 * press in Created. The navigation calls the two transition methods, and they only publish
 * feedback events.
 */
using App.Audio;
using App.UI.Buttons;
using Engine.Controls;
using Engine.Objects;

namespace App.UI.Navigation.Screens.FirstTimeFlow;

/// <summary>The figures wait on their meadow until somebody wants to play.</summary>
public sealed class NavigationScreenIntro : NavigationScreenBase
{
    [field: Designed] public Button StartButton { get; set; } = null!;

    public override void OnTransitionInStart()
    {
        FeedbackEventBus.IntroPortalAppear.Publish();
        FeedbackEventBus.IntroScreenOpen.Publish();
    }

    public override void OnTransitionOutStart() => FeedbackEventBus.IntroScreenClose.Publish();

    protected override void Created() => StartButton.Clicked += ButtonPressedStart;

    private void ButtonPressedStart() =>
        NavigationController.RequestChangeScreen(UiScreenType.FieldUi, TransitionConfigType.FadeToBlack, TransitionConfigType.FadeFromBlack, false);
}

[Template("Screens/Intro", Label = NavigationView.ScreenTemplateLabel)]
internal static class IntroTemplate
{
    internal static NavigationScreenIntro Make()
    {
        var root = ScreenBuilding.New("Intro", "");
        // The meadow goes in before the button, so the button lies on top of it.
        FriendsOnMeadow.Put(root);
        var start = root.PutMainRoundButton("Start", LineIcon.Play);
        // Relies on PutMainRoundButton having added a ButtonAudio; without one this would throw.
        start.Get<ButtonAudio>()!.Type = ButtonAudio.AudioType.StartAppButton;
        return root.Add<NavigationScreenIntro>(screen =>
        {
            (screen.ScreenType, screen.NavigationAnalyticsEvent, screen.StartButton) = (UiScreenType.Intro, "intro", start);
            screen.DefaultTransitionInType = TransitionConfigType.IntroIn;
        });
    }
}
