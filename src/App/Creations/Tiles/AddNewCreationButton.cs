using App.AccountService;
using App.Creations.Overviews;
using App.Creations.Saving;
using App.Creations.SocialContent;
using App.Play;
using App.UI.Buttons;
using App.UI.Navigation;
using App.UI.Texts;
using App.Utility;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;
using Foundation.Logging;

namespace App.Creations.Tiles;

/// <summary>The tile with the camera, which starts a new creation.</summary>
public sealed class AddNewCreationButton : Component
{
    private readonly IMoskLogger logger = new MoskLogger<AddNewCreationButton>();
    private IPermissionsBridgeFacade? permissions;
    private IDialogViewBridgeFacade? dialogs;
    private INavigationController navigationController = null!;

    /// <summary>What the photos taken here are for, as the tile's screen shows it.</summary>
    internal MoskInspirationContentData? WeeklyChallenge { get; set; }

    /// <summary>The screen that contains the tile.</summary>
    [field: Designed] public UiScreenType ReturnScreen { get; set; }
    [field: Designed] public Button Button { get; set; } = null!;

    public void InjectDependencies(IPermissionsBridgeFacade? permissions, IDialogViewBridgeFacade? dialogs,
        INavigationController navigationController)
    {
        this.permissions = permissions;
        this.dialogs = dialogs;
        this.navigationController = navigationController;
    }

    protected override void Created() => Button.OnClick(OnTakePhotoButton);

    private void OnTakePhotoButton()
    {
        var challenge = WeeklyChallenge; // the week may end before the answer
        if (permissions is null) OpenCameraScreen(challenge);
        else permissions.CheckCameraPermissions(() => OpenCameraScreen(challenge), () => dialogs?.ShowCameraPermissionFailDialog());
    }

    private void OpenCameraScreen(MoskInspirationContentData? weeklyChallenge)
    {
        var context = new PlayLoopContext(ReturnScreen, BackParams: new ScreenParameterContentOverview(refreshContent: true));
        var transitionOut = TransitionConfigType.Default;
        switch (ReturnScreen)
        {
            case UiScreenType.LocalUserCreationOverview:
                context = context with { RecapOrigin = RecapOrigin.EditableCreation };
                transitionOut = TransitionConfigType.MyCreationsOverviewOut;
                break;
            case UiScreenType.WeeklyChallenge when weeklyChallenge is null:
                logger.Error("Cannot open Camera to participate in Weekly Challenge. Weekly Challenge is null.");
                NavigationEventBus.OnAnswerMissing.Publish();
                return;
            case UiScreenType.WeeklyChallenge:
                transitionOut = TransitionConfigType.CommunityWeeklyContentOut;
                context = context with
                {
                    CreationType = CreationType.WeeklyChallenge,
                    ChallengeData = new(weeklyChallenge.VessaroChallengeId ?? "", weeklyChallenge.DisplayTitle ?? ""),
                };
                break;
        }
        navigationController.RequestChangeScreen(UiScreenType.TakePhoto, transitionOut, TransitionConfigType.TakePhotoIn,
            new ScreenParameterTakePhoto { PlayLoopContext = context, ReturnScreen = ReturnScreen });
    }

    internal static AddNewCreationButton Put(SceneObject parent, UiScreenType returnScreen, string term)
    {
        var made = new SceneObject("AddNewCreation", parent);
        var face = made.Put<Shape>("Face", shape => shape.Corners = Device.IsTablet ? 20 : 12);
        face.Rect.Fill();
        var content = new SceneObject("Content", face.Object);
        content.Rect.Fill();
        content.Add<Column>(column => (column.Align, column.Spacing) = (Align.Middle, Device.IsTablet ? 24 : 8));
        content.Put<LineIcon>("Icon", icon => (icon.Path, icon.Size, icon.Width) = (CreationIcons.Camera, Device.IsTablet ? 72 : 40, 3.2f));
        var text = content.PutText("Text", term, Device.IsTablet ? 28 : 16, 700);
        text.Wraps = false;
        text.Stand = TextStand.Capitals;
        text.SmallestSize = 12;
        text.Align = TextAlign.Centre;
        var button = face.Object.Add<Button>(one => (one.Face, one.Content, one.Look) = (face, content, ButtonLook.Main));
        face.Object.Add<ButtonAudio>();
        return made.Add<AddNewCreationButton>(tile => (tile.Button, tile.ReturnScreen) = (button, returnScreen));
    }
}
