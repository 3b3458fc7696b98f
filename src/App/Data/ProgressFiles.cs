using App.Data.UserCreations;
using App.Data.UserData;
using Engine.Storage;

namespace App.Data;

/// <summary>The files with all that is remembered of the user, for what concerns them together.</summary>
public sealed class ProgressFiles(UserStateFile state, CreationRoom creations, OnboardingRoom onboarding, CoinRoom coins, RaceRoom races)
{
    /// <summary>Reads them. Changes that have never been saved are lost.</summary>
    public void Load()
    {
        state.Load();
        creations.Load();
    }

    /// <summary>Returns false if one of them could not be written.</summary>
    public bool Save() => state.Save() & creations.Save() & SavedValues.Save();

    /// <summary>Deletes the user's progress and creations on this device, and tells whoever shows them.</summary>
    /// <param name="among">The creations from which to choose, as in <see cref="CreationRoom.DeleteOwn"/>.</param>
    public void Reset(IReadOnlySet<int>? among = null)
    {
        ResetState();
        creations.DeleteOwn(among);
        coins.ResetTotalCoinCount();
        races.ResetRacingStats();
    }

    /// <summary>Deletes the data of all rooms, except what is known from a connected figure.</summary>
    internal void ResetState()
    {
        state.Delete();
        onboarding.HasBeenReset();
    }
}
