using System.Globalization;
using App.Atlases;
using App.Audio;
using App.Data;
using App.Data.UserData;
using App.Play.GameModes;
using App.Sets;
using App.Toys.Levels;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.Utility;
using Engine.Controls;
using Engine.Devices;
using Engine.Objects;

namespace App.Play.Centre;

/// <summary>The game modes, the coins earned in them, and the tutorials.</summary>
public sealed class NavigationScreenPlayCenter : NavigationScreenBase
{
    private CoinRoom coins = null!;
    private GameModeEventDataCollection gameModes = null!;
    private IGameModeProvider gameModeProvider = null!;
    private AtlasManagementSystem atlas = null!;

    [field: Designed] public Label CoinScore { get; set; } = null!;
    [field: Designed] public Button MultiplayerButton { get; set; } = null!;
    [field: Designed] public Button GiftingButton { get; set; } = null!;
    [field: Designed] public Button RacingButton { get; set; } = null!;
    [field: Designed] public SceneObject GameModeContainer { get; set; } = null!;

    public void InjectDependencies(CoinRoom coins, GameModeEventDataCollection gameModes, IGameModeProvider gameModeProvider,
        AtlasManagementSystem atlas) =>
        (this.coins, this.gameModes, this.gameModeProvider, this.atlas) = (coins, gameModes, gameModeProvider, atlas);

    public override async Task PrepareScreenAsync()
    {
        if (!SceneUtility.IsSceneLoaded(MoskScene.PLAYCENTER))
        {
            await SceneUtility.LoadSceneAsyncAdditive(MoskScene.PLAYCENTER);
            FeedbackEventBus.EndSceneChange.Publish();
        }
        SceneUtility.SetActiveScene(MoskScene.PLAYCENTER);
    }

    public override void PrepareAudio()
    {
        FeedbackEventBus.EnterPlayCenter.Publish();
        FeedbackEventBus.AmbienceChangeToDefault.Publish();
        FeedbackEventBus.MusicChangeToDefault.Publish();
    }

    public override void OnTransitionInStart()
    {
        ShowCoins();
        coins.OnCoinCountChanged += OnCoinCountChanged;
    }

    public override void OnTransitionOutStart() => FeedbackEventBus.ExitPlayCenter.Publish();
    public override void OnTransitionOutEnd() => coins.OnCoinCountChanged -= OnCoinCountChanged;
    public override Task CleanUpScreenAsync() => SceneUtility.UnloadSceneAsync(MoskScene.PLAYCENTER);

    protected override void Created()
    {
        // Nothing is placed under a cutout at the screen's left edge.
        GameModeContainer.Parent!.Rect.AnchorLow = new(Device.SafeArea.Low.X / Device.Pixels.X, 0);
        MultiplayerButton.Clicked += () => OpenTutorial(SpecialSku.MultiplayerSkuId);
        GiftingButton.Clicked += () => OpenTutorial(SpecialSku.GiftingTutorialSkuId);
        RacingButton.Clicked += () => OpenTutorial(SpecialSku.RacingTutorialSkuId);

        foreach (var child in GameModeContainer.Children.ToArray()) child.Destroy();
        foreach (var gameMode in gameModes.AllGameModes.Reverse())
            if (gameMode is { GameModeActiveHex: not GameModeConstants.NoGameMode, GameModeViewData.IsHidden: false })
                Templates.Copy<PlayCenterGameModeButton>(GameModeContainer).Configure(gameMode, atlas, OpenGameMode, gameModeProvider);
        Templates.Find(PlayCenterTemplate.MoreToCome)!.Copy(GameModeContainer);
    }

    private void OnCoinCountChanged(int added) => ShowCoins();
    private void ShowCoins() => CoinScore.Text = coins.GetTotalCoinCount().ToString(CultureInfo.InvariantCulture);

    private void OpenGameMode(GameModeEventData gameMode) =>
        Open(UiScreenType.GameModeDetails, TransitionConfigType.GameModeDetailsIn, new ScreenParameterGameModeDetails(gameMode));

    private void OpenTutorial(int uid) => Open(UiScreenType.TrainingGroup, TransitionConfigType.TrainingGroupIn,
        new ScreenParameterTrainingGroup { ContentId = new ContentIdMosk(uid), ReturnScreenType = UiScreenType.PlayCenter });

    private void Open(UiScreenType screen, TransitionConfigType transitionIn, ScreenParameter parameters) =>
        NavigationController.RequestChangeScreen(screen, TransitionConfigType.None, transitionIn, parameters);
}
