using System.Numerics;
using App.Utility;
using Foundation.Events;

namespace App.Audio;

/// <summary>
/// Events that are accompanied by sounds. Publishers do not depend on the sounds. A position is the centre of the pressed
/// element in world coordinates.
/// </summary>
public static class FeedbackEventBus
{
    public static readonly Event ButtonPressed = new();
    public static readonly Event BackButtonPressed = new();
    public static readonly Event PopupAppearing = new();
    public static readonly Event<Vector3> TovanButtonPressed = new();
    public static readonly Event<Vector3> ViewScoreButtonPressed = new();
    public static readonly Event<Vector3> StartPortalPressed = new();
    public static readonly Event<Vector3> TogglePressed = new();
    public static readonly Event<Vector3> NavigationButtonPressed = new();
    public static readonly Event<Vector3> ConnectButtonPressed = new();
    public static readonly Event<Vector3> VessaroButtonPressed = new();
    public static readonly Event<Vector3> InputFieldPressed = new();
    public static readonly Event<Vector3> ConfirmButtonPressed = new();
    public static readonly Event<Vector3> DismissButtonPressed = new();
    public static readonly Event<Vector3> ZorvButtonPressed = new();
    public static readonly Event CameraButtonPressed = new();
    public static readonly Event<Vector3> StartAppButtonPressed = new();
    public static readonly Event<Vector3> StartGameModeVumbleButtonPressed = new();
    public static readonly Event OnBeginLevelPlay = new();
    public static readonly Event EnterRecap = new();
    public static readonly Event RecapCoinAppear = new();
    public static readonly Event RecapElementAppear = new();
    public static readonly Event RecapFlagAppear = new();
    public static readonly Event RecapPortalAppear = new();
    public static readonly Event EnterRecapYellow = new();
    public static readonly Event RecapYellowPortalAppear = new();
    public static readonly Event RecapYellowCardSlide = new();
    public static readonly Event RecapResetElementAppearSequence = new();
    public static readonly Event EnterMySets = new();
    public static readonly Event ExitMySets = new();
    public static readonly Event<Vector3> HubButtonPressed = new();
    public static readonly Event OnTapIncentiviser = new();
    public static readonly Event OnRevealAnimation = new();
    public static readonly Event OnStarterSetRevealAnimation = new();
    public static readonly Event EnterCommunity = new();
    public static readonly Event EnterPlayCenter = new();
    public static readonly Event ExitPlayCenter = new();
    public static readonly Event<MoskScene> BeginSceneChange = new();
    public static readonly Event EndSceneChange = new();
    public static readonly Event AmbienceChangeToDefault = new();
    public static readonly Event AmbienceChangeToLow = new();
    public static readonly Event AmbienceChangeToOff = new();
    public static readonly Event MusicChangeToDefault = new();
    public static readonly Event MusicChangeToLow = new();
    public static readonly Event MusicChangeToOff = new();
    public static readonly Event OnCostumeChangeOut = new();
    public static readonly Event OnCostumeChangeIn = new();
    public static readonly Event HubBarIn = new();
    public static readonly Event TrainingGateUnlocked = new();
    public static readonly Event BestRaceAppear = new();
    public static readonly Event IntroPortalAppear = new();
    public static readonly Event IntroScreenOpen = new();
    public static readonly Event IntroScreenClose = new();
    public static readonly Event CreationButtonsChangeSize = new();
}
