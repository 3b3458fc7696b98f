using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;

namespace Gallery.App;

/// <summary>An overlay screen that can only return to the previous screen.</summary>
internal sealed class SampleOverlay : NavigationScreenBase
{
    [Designed] private Button back = null!;

    public override void Return() => Return(TransitionConfigType.SlideOutToBottom, TransitionConfigType.None, null, false);

    internal static SampleOverlay Make(UiScreenType type, int priority, string backdrop, string picture, string term)
    {
        var root = ScreenBuilding.New($"{type}", backdrop);
        root.PutTitle(term);
        var card = root.PutPictureCard("Card", picture, 350 / 312f, AspectKind.Inside, term);
        card.Rect.Pin(new(0.5f), new(0, Device.IsTablet ? -30 : -24), Device.IsTablet ? new(560, 560) : new(320, 280));
        var button = root.PutRoundButton("Back", LineIcon.Back);
        button.Rect.Pin(new(0, 1), new(ScreenBuilding.Edge, -ScreenBuilding.Edge), new(Button.Height));
        return root.Add<SampleOverlay>(screen =>
        {
            screen.ScreenType = type;
            screen.ScreenDisplayLayer = UiScreenDisplayLayer.Overlay;
            screen.ScreenOverlayLayerPriority = priority;
            screen.back = button;
            screen.DefaultTransitionInType = TransitionConfigType.SlideInFromBottom;
        });
    }

    protected override void Created() => back.Clicked += Return;
}

[Template("Screens/SampleTraining", Label = NavigationView.ScreenTemplateLabel)]
internal static class SampleTraining
{
    internal static SampleOverlay Make() => SampleOverlay.Make(UiScreenType.TrainingGroup, 0, "hills", "pond-house", "MOSK_BI/POND_HOUSE");
}

[Template("Screens/SampleVideo", Label = NavigationView.ScreenTemplateLabel)]
internal static class SampleVideo
{
    internal static SampleOverlay Make() => SampleOverlay.Make(UiScreenType.VideoContent, 1, "", "snow-cabin-box", "MOSK_BI/SNOW_CABIN");
}
