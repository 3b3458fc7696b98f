using App;
using App.Start;
using App.Videos;
using Engine.Content;
using Engine.Objects;
using Engine.Pictures;

namespace Gallery.App;

public sealed class IntroPage : AppPage
{
    public override string Title => "The start, with and without an account, and the first video";

    protected override IEnumerable<PageState> OwnStates =>
    [
        new("Mika is signed in", () =>
        {
            var (panel, intro) = (Scenes.FindAny<IntroAccountPanel>()!, Scenes.FindAny<NavigationScreenIntro>()!);
            (panel.LoggedInView.Active, panel.LoggedOutView.Active, panel.AccountName.Text) = (true, false, "Mika");
            panel.AccountImage.Sprite = Packaged.Load<Sprite>("figures/lirra");
            (intro.ButtonLabel.Active, intro.ButtonLoader.Active) = (false, true);
        }),
        new("First video", () => Scenes.FindAny<NavigationScreenIntro>()!.StartButton.Click()),
        new("A training video",
            () => Controller.RequestChangeScreen(UiScreenType.VideoContent,
                new ScreenParameterVideoPlayer(true, "trainingvideos/81201_pond", UiScreenType.FieldUi))),
    ];

    protected override void Begin() => Controller.RequestChangeScreen(UiScreenType.Intro);
}
