using Engine.Injection;
using static App.Audio.FeedbackEventBus;
using static App.Audio.SoundKit;

namespace App.Audio;

/// <summary>Plays the sounds of buttons, popups, the recap, costumes, the hub bar and the intro.</summary>
public sealed class UIAudio(IAudioView audioView, UIAudio.Configs configs) : FeedbackSounds(audioView)
{
    public sealed class Configs
    {
        public AudioConfig ButtonClick { get; init; } = Effect();
        public AudioConfig PopupAppearing { get; init; } = Effect();
        public AudioConfig RecapCoinAppear { get; init; } = Effect();
        public AudioConfig RecapElementAppear { get; init; } = Steps();
        public AudioConfig RecapFlagAppear { get; init; } = Effect();
        public AudioConfig RecapPortalAppear { get; init; } = Effect();
        public AudioConfig EnterRecap { get; init; } = Effect();
        public AudioConfig RecapYellowPortalOut { get; init; } = Effect();
        public AudioConfig RecapYellowCardSlide { get; init; } = Effect();
        public AudioConfig RecapYellowEnterRecap { get; init; } = Effect();
        public AudioConfig ButtonViewScore { get; init; } = Effect();
        public AudioConfig ButtonStartPortal { get; init; } = Effect();
        public AudioConfig ButtonToggle { get; init; } = Effect();
        public AudioConfig ButtonNavigation { get; init; } = Effect();
        public AudioConfig ButtonTovan { get; init; } = Effect();
        public AudioConfig ButtonVessaro { get; init; } = Effect();
        public AudioConfig ButtonInputField { get; init; } = Effect();
        public AudioConfig ButtonConfirm { get; init; } = Effect();
        public AudioConfig ButtonDismiss { get; init; } = Effect();
        public AudioConfig ButtonZorv { get; init; } = Effect();
        public AudioConfig ButtonTovanConnect { get; init; } = Effect();
        public AudioConfig ButtonCamera { get; init; } = Effect();
        public AudioConfig ButtonStartApp { get; init; } = Effect();
        public AudioConfig ButtonStartGameModeVumble { get; init; } = Effect();
        public AudioConfig SceneChange { get; init; } = Effect();
        public AudioConfig CurtainsOpen { get; init; } = Effect();
        public AudioConfig CurtainsClose { get; init; } = Effect();
        public AudioConfig CostumeChangeOut { get; init; } = Effect();
        public AudioConfig CostumeChangeIn { get; init; } = Effect();
        public AudioConfig HubBarIn { get; init; } = Effect();
        public AudioConfig TrainingGateUnlocked { get; init; } = Effect();
        public AudioConfig LevelUp { get; init; } = Effect();
        public AudioConfig IntroPortalAppear { get; init; } = Effect();
        public AudioConfig CreationButtonsChangeSize { get; init; } = Effect();
    }

    public override void Initialize()
    {
        On(ButtonPressed, configs.ButtonClick);
        On(PopupAppearing, configs.PopupAppearing);
        On(EnterRecap, configs.EnterRecap);
        On(RecapCoinAppear, configs.RecapCoinAppear);
        On(RecapElementAppear, configs.RecapElementAppear);
        On(RecapFlagAppear, configs.RecapElementAppear.ResetSequence);
        On(RecapFlagAppear, configs.RecapFlagAppear);
        On(RecapPortalAppear, configs.RecapPortalAppear);
        On(EnterRecapYellow, configs.RecapYellowEnterRecap);
        On(RecapYellowPortalAppear, configs.RecapYellowPortalOut);
        On(RecapYellowCardSlide, configs.RecapYellowCardSlide);
        On(RecapResetElementAppearSequence, configs.RecapElementAppear.ResetSequence);
        On(BackButtonPressed, configs.ButtonClick);
        On(CameraButtonPressed, configs.ButtonCamera);
        On(TovanButtonPressed, configs.ButtonTovan);
        On(ViewScoreButtonPressed, configs.ButtonViewScore);
        On(StartPortalPressed, configs.ButtonStartPortal);
        On(TogglePressed, configs.ButtonToggle);
        On(NavigationButtonPressed, configs.ButtonNavigation);
        On(ConnectButtonPressed, configs.ButtonTovanConnect);
        On(VessaroButtonPressed, configs.ButtonVessaro);
        On(InputFieldPressed, configs.ButtonInputField);
        On(ConfirmButtonPressed, configs.ButtonConfirm);
        On(DismissButtonPressed, configs.ButtonDismiss);
        On(ZorvButtonPressed, configs.ButtonZorv);
        On(StartAppButtonPressed, configs.ButtonStartApp);
        On(StartGameModeVumbleButtonPressed, configs.ButtonStartGameModeVumble);
        On(OnCostumeChangeOut, configs.CostumeChangeOut);
        On(OnCostumeChangeIn, configs.CostumeChangeIn);
        On(HubBarIn, configs.HubBarIn);
        On(TrainingGateUnlocked, configs.TrainingGateUnlocked);
        On(BestRaceAppear, configs.LevelUp);
        On(IntroPortalAppear, configs.IntroPortalAppear);
        On(CreationButtonsChangeSize, configs.CreationButtonsChangeSize);
    }
}

internal sealed class UIAudioInstaller : Installer
{
    public override void InstallBindings()
    {
        Bind<UIAudio.Configs>().From(new UIAudio.Configs()); // reads files: bindings are made on a background thread
        Bind<UIAudio>();
        Bind<TweenAudioView>().AtOnce();
    }
}
