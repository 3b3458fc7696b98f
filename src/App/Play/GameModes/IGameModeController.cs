using DeviceSdk.Figures;

namespace App.Play.GameModes;

/// <summary>Updates a game mode's view from the figures' events during a level.</summary>
public interface IGameModeController
{
    void HandleCommand(FigureEgressEventWrapper happened);

    /// <summary>Also destroys the view; the controller must not be used afterwards.</summary>
    void Destroy();

    /// <summary>Called when the level is over; stops the view's animations.</summary>
    void Finish();
}
