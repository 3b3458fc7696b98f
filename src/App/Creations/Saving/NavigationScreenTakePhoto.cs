using App.Audio;
using App.Data.UserCreations;
using App.Play;
using App.Play.Recap;
using App.UI.Buttons;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.Utility;
using Engine.Controls;
using Engine.Devices;
using Engine.Objects;
using Foundation.Logging;

namespace App.Creations.Saving;

/// <summary>Takes a photo of what a child has built.</summary>
public sealed class NavigationScreenTakePhoto : NavigationScreenCamera<ScreenParameterTakePhoto>
{
    private readonly IMoskLogger logger = new MoskLogger<NavigationScreenTakePhoto>();
    private CreationRoom creations = null!;
    private PlayLoopContext playLoopContext = new(UiScreenType.FieldUi);
    private UiScreenType returnScreen = UiScreenType.FieldUi;

    /// <summary>Whether the camera has delivered a picture; before that no photo can be taken.</summary>
    private bool hasSeen;

    /// <summary>Whether the photo is taken. The camera is only paused then.</summary>
    private bool hasCaught;

    [field: Designed] public Button CaptureButton { get; set; } = null!;

    private bool CreationExists => playLoopContext.CreationUid >= 0;

    public void InjectDependencies(CreationRoom creations) => this.creations = creations;

    public override void PrepareAudio()
    {
        if (playLoopContext.PostGameLoopTargetScreen is UiScreenType.Community or UiScreenType.LocalUserCreationOverview)
        {
            base.PrepareAudio();
            return;
        }
        FeedbackEventBus.AmbienceChangeToOff.Publish();
        FeedbackEventBus.MusicChangeToOff.Publish();
    }

    public override string GetNavigationAnalyticsEvent() =>
        playLoopContext.CreationType == CreationType.WeeklyChallenge ? "inspiration_creation_photo"
            : CreationExists ? "levelplay_creation_photo"
            : "creation_photo";

    public override void OnTransitionInEnd()
    {
        hasCaught = false;
        Look();
    }

    public override void Return()
    {
        if (CreationExists) GoToCreation();
        else NavigationController.RequestChangeScreen(returnScreen, TransitionConfigType.TakePhotoOut,
            returnScreen == UiScreenType.Community ? TransitionConfigType.None : TransitionConfigType.MyCreationsOverviewIn);
    }

    protected override void SetSpecificParameters(ScreenParameterTakePhoto? parameters)
    {
        if (parameters is not null) (playLoopContext, returnScreen) = (parameters.PlayLoopContext, parameters.ReturnScreen);
    }

    protected override void Created() => CaptureButton.Clicked += TakePhoto;

    protected override void EachFrame()
    {
        base.EachFrame();
        hasSeen |= CameraTexture is { HasNewPicture: true };
        if (!hasCaught) LookAgain();
    }

    protected override void Look()
    {
        hasSeen = false;
        base.Look();
        CaptureButton.Usable = !View.NoCamera.Active;
    }

    private void TakePhoto()
    {
        if (!hasSeen || !IsTransitionedIn || CameraTexture is not { IsPlaying: true } camera
            || !NavigationController.CanChangeScreen(UiScreenType.SaveCreation)) return;
        logger.Debug("Taking photo.");
        hasCaught = true;
        camera.Pause(); // shows the child the photo that was taken
        var (photo, thumbnail) = CreationPhoto.Make(camera.Pixels, camera.Width, camera.Height, camera.Rotation);
        logger.Verbose($"Took photo. Dimensions: {camera.Width}x{camera.Height}, is flipped: {camera.Rotation > 90}.");
        if (CreationExists) creations.UpdateUserCreationPhoto(playLoopContext.CreationUid, photo, thumbnail);
        else
        {
            var uid = creations.SaveNewUserCreationWithPhoto(photo, thumbnail);
            playLoopContext = playLoopContext with { CreationUid = uid, IsRace = false };
            creations.GetUserCreation(uid)!.ChallengeId = playLoopContext.ChallengeData?.Id;
        }
        // Saved at once: a photo without a stored creation would be lost if the program ended, and its challenge with it.
        creations.Save();
        GoToCreation();
    }

    private void GoToCreation()
    {
        if (!NavigationController.CanChangeScreen(UiScreenType.SaveCreation)) return;
        NavigationController.ActivateViewBehind(UiScreenType.SaveCreation, screenParameter: null);
        NavigationController.RequestChangeScreen(UiScreenType.SaveCreation, TransitionConfigType.TakePhotoOut, TransitionConfigType.None,
            new ScreenParameterSaveCreation { PlayLoopContext = playLoopContext, IsEditable = true });
    }
}

[Template("Screens/TakePhoto", Label = NavigationView.ScreenTemplateLabel)]
internal static class TakePhotoTemplate
{
    internal static NavigationScreenTakePhoto Make()
    {
        var root = ScreenBuilding.New("TakePhoto", "");
        root.Get<Shape>()!.Tint = ColorLibrary.Night;
        var view = Templates.Copy<CameraView>(root);
        if (!Device.IsTablet) // no title needs room above the picture
        {
            var (size, height) = (CameraViewTemplate.Size, Device.Points.Y - 2 * ScreenBuilding.Edge);
            view.Rect.Pin(new(0.5f), default, size * (height / size.Y));
        }
        var close = root.PutBackButton(LineIcon.Cross);
        close.Object.Name = "Close";
        var capture = root.PutMainRoundButton("Capture", CreationIcons.Camera);
        capture.Rect.Pin(new(1, 0.5f), new(-ScreenBuilding.Edge, 0), capture.Rect.ExtraSize);
        capture.Object.Get<ButtonAudio>()!.Type = ButtonAudio.AudioType.CameraButton;
        return root.Add<NavigationScreenTakePhoto>(screen =>
        {
            screen.ScreenType = UiScreenType.TakePhoto;
            (screen.ScreenDisplayLayer, screen.ScreenOverlayLayerPriority) = (UiScreenDisplayLayer.Overlay, 5);
            screen.NavigationBarType = [UiNavigationBarType.InvisiblePlayPortal];
            screen.DefaultTransitionInType = TransitionConfigType.TakePhotoIn;
            screen.DefaultTransitionOutType = TransitionConfigType.TakePhotoOut;
            (screen.View, screen.CaptureButton) = (view, capture);
            close.TemplateClick = screen.Return;
        });
    }
}

internal static class CreationIcons
{
    public const string
        Camera = "M9 16 H14 L18 10 H30 L34 16 H39 A4 4 0 0 1 43 20 V35 A4 4 0 0 1 39 39 H9 A4 4 0 0 1 5 35 V20 A4 4 0 0 1 9 16 Z "
            + "M31 27 A7 7 0 1 1 17 27 A7 7 0 1 1 31 27",
        Share = "M24 30 V7 M15 15 L24 6 L33 15 "
            + "M14 22 H11 A3 3 0 0 0 8 25 V39 A3 3 0 0 0 11 42 H37 A3 3 0 0 0 40 39 V25 A3 3 0 0 0 37 22 H34",
        Enlarge = "M29 8 H40 V19 M40 8 L28 20 M19 40 H8 V29 M8 40 L20 28",
        Pencil = "M9 39 L11 30 L32 9 A3.6 3.6 0 0 1 37 9 L39 11 A3.6 3.6 0 0 1 39 16 L18 37 Z M28 13 L35 20";
}
