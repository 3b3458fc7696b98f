using DeviceSdk.Figures;

namespace App.Play.GameModes;

/// <summary>Updates a game mode's view during a level from the events of the figure that plays in the mode.</summary>
public interface IGameModeController
{
    /// <summary>The figure's id.</summary>
    string Player { get; }

    void HandleCommand(FigureEgressEventWrapper happened);

    /// <summary>Also destroys the view; the controller must not be used afterwards.</summary>
    void Destroy();

    /// <summary>Called when the level is over; stops the view's animations.</summary>
    void Finish();
}
