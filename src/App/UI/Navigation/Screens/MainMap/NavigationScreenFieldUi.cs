using System.Numerics;
using App.Audio;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;

namespace App.UI.Navigation.Screens.MainMap;

/// <summary>The home field, where the child's sets stand.</summary>
public sealed class NavigationScreenFieldUi : NavigationScreenBase
{
    private bool isLoadingSceneInTransition;

    public override Task PrepareScreenAsync()
    {
        if (NavigationController.IsFieldActive) return Task.CompletedTask;
        isLoadingSceneInTransition = true;
        NavigationController.IsFieldActive = true;
        FeedbackEventBus.EndSceneChange.Publish();
        return Task.CompletedTask;
    }

    public override void PrepareAudio()
    {
        if (isLoadingSceneInTransition) FeedbackEventBus.EnterMySets.Publish();
        else
        {
            FeedbackEventBus.AmbienceChangeToDefault.Publish();
            FeedbackEventBus.MusicChangeToDefault.Publish();
        }
        isLoadingSceneInTransition = false;
    }

    public override void OnTransitionOutStart() => FeedbackEventBus.ExitMySets.Publish();

    public override Task CleanUpScreenAsync()
    {
        NavigationController.IsFieldActive = false;
        return Task.CompletedTask;
    }
}

[Template("Screens/FieldUi", Label = NavigationView.ScreenTemplateLabel)]
internal static class FieldUiTemplate
{
    internal static NavigationScreenFieldUi Make()
    {
        var root = ScreenBuilding.New("FieldUi", "meadow-and-snow");
        Put(root, "sun", new(64, 40, 144, 144), new(24, 4, 80, 80));
        Put(root, "cloud", new(533, 60, 137, 69), new(540, 14, 96, 48));
        PutSet(root, "pond-house", "MOSK_BI/POND_HOUSE", new(32, 250, 350, 312), new(37, 33, 195, 174));
        PutSet(root, "hill-mill-box", "MOSK_BI/HILL_MILL", new(404, 240, 428, 318), new(284, 15, 244, 181));
        PutSet(root, "snow-cabin-box", "MOSK_BI/SNOW_CABIN", new(916, 296, 352, 262), new(633, 45, 204, 152));
        return root.Add<NavigationScreenFieldUi>(screen =>
        {
            (screen.ScreenType, screen.NavigationAnalyticsEvent) = (UiScreenType.FieldUi, "field");
            screen.NavigationBarType = [UiNavigationBarType.MainNavigationBar, UiNavigationBarType.TovanBar];
            screen.DefaultTransitionInType = TransitionConfigType.SceneFadeIn;
        });
    }

    private static void PutSet(SceneObject field, string picture, string term, Vector4 onTablet, Vector4 onPhone)
    {
        var set = Put(field, picture, onTablet, onPhone);
        var pill = set.Object.Put<Shape>("Name", shape => (shape.Corners, shape.Shadow) = (Corners.Pill, 4)).Object;
        pill.Add<Row>(row => (row.Padding, row.Align) = (Padding.Sides(20), Align.Middle));
        pill.Add<SizeHints>(hints => hints.Height = Device.IsTablet ? 48 : 36);
        pill.Add<FitContent>(fit => (fit.Width, fit.Height) = (Fit.Preferred, Fit.Preferred));
        pill.PutHeading("Text", term).Size = Device.IsTablet ? 20 : 16;
        (pill.Rect.AnchorLow, pill.Rect.AnchorHigh, pill.Rect.Pivot) = (new(0.5f, 1), new(0.5f, 1), new(0.5f, 1));
        // All names stand in one line, however tall their sets are.
        pill.Rect.Position2 = new(0, Device.IsTablet ? onTablet.Y - 568 : onPhone.Y - 204);
    }

    /// <summary>Places are left, top, width and height on a tablet and on a phone.</summary>
    private static Picture Put(SceneObject field, string picture, Vector4 onTablet, Vector4 onPhone)
    {
        var place = Device.IsTablet ? onTablet : onPhone;
        var shown = field.PutPicture(picture, picture);
        // From the middle, so that everything stays together whatever the width.
        shown.Rect.Pin(new(0.5f, 1), new(place.X + (place.Z - Device.Points.X) / 2, -place.Y), new(place.Z, place.W));
        return shown;
    }
}
