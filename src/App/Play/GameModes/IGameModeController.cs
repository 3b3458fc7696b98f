using DeviceSdk.Figures;

namespace App.Play.GameModes;

/// <summary>Keeps a game mode's view in step with the figures, as long as a level lasts.</summary>
public interface IGameModeController
{
    void HandleCommand(FigureEgressEventWrapper happened);

    /// <summary>Takes the view along; nothing may be asked of it afterwards.</summary>
    void Destroy();

    /// <summary>The level is over: the view comes to rest.</summary>
    void Finish();
}
