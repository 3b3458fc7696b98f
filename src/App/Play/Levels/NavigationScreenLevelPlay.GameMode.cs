using App.Play.GameModes;
using DeviceSdk.Figures;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;

namespace App.Play.Levels;

/// <summary>
/// The view of a game mode belongs to the figure that plays in the mode. It can join a level that its friend has begun, and go before the
/// friend has finished.
/// </summary>
public sealed partial class NavigationScreenLevelPlay
{
    private const double GameModeFadeSeconds = 0.4;

    private IGameModeController? activeGameModeController;
    private Tween? gameModeChange;

    /// <summary>Holds the view of a game mode, which replaces the figures.</summary>
    [field: Designed] public UiGroup GameModeContainer { get; set; } = null!;

    private void EndGameMode()
    {
        gameModeChange?.Complete();
        activeGameModeController?.Destroy();
        activeGameModeController = null;
    }

    private void SetupGameMode()
    {
        EndGameMode();
        ShowGameMode();
    }

    private void ShowGameMode()
    {
        activeGameModeController = gameModes.GetGameModeController(GameModeContainer.Object);
        HurryUpLevelPlayText.ShownPosition = activeGameModeController is null ? HurryUpAt : HurryUpInGameModeAt;
    }

    private void OnGameModeReported(string deviceId, int code) => FollowGameMode();

    private void OnGameModeEvent(string deviceId, FigureEgressEventWrapper happened)
    {
        var before = activeGameModeController;
        FollowGameMode();
        // A controller that has just been made has missed this event.
        if (activeGameModeController != before && activeGameModeController?.Player == deviceId)
            activeGameModeController.HandleCommand(happened);
    }

    private void FollowGameMode()
    {
        if (course is null || End is not null || HasNoPlayer || CountDownLevelPlay.Object.Active
            || activeGameModeController?.Player == gameModes.LevelPlayer) return;
        gameModeChange?.Complete();
        var left = activeGameModeController;
        ShowGameMode();
        if (left is null && activeGameModeController is not null) gameModeChange = Fade(0, 1);
        else if (activeGameModeController is not null) left!.Destroy(); // both figures are in game modes
        else if (left is not null)
        {
            SetupLevelPlayFigures(fadein: false);
            gameModeChange = Fade(1, 0).WhenCompleted(left.Destroy);
        }
    }

    /// <summary>Lets the game mode's view appear over the figures, or disappear.</summary>
    private Tween Fade(float from, float to)
    {
        Show(from);
        return Tween.To(() => GameModeContainer.Opacity, Show, to, GameModeFadeSeconds).On(this).WhenCompleted(() =>
        {
            SetupLevelPlayFigures(fadein: false);
            GameModeContainer.Opacity = 1;
        });

        void Show(float opacity)
        {
            GameModeContainer.Opacity = opacity;
            foreach (var circle in Circles) circle.FigureCircleCanvasGroup.Opacity = 1 - opacity;
        }
    }
}
