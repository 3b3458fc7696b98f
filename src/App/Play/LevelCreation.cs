using App.Data.UserCreations;
using App.Toys.Levels;

namespace App.Play;

/// <summary>A level among the user's creations.</summary>
internal sealed class LevelCreation(CreationRoom creations, LevelPlayGameEventCollection level, PlayPortalType portal)
{
    public LevelPlayGameEventCollection Level => level;
    public int Uid { get; } = creations.SaveNewUserCreationCoinsOnly(level.TotalCoins);

    /// <summary>Saves what is known of the level by now.</summary>
    public void Save()
    {
        if (creations.GetUserCreation(Uid) is not { } creation) return;
        (creation.CoinCount, creation.LevelPlayTime) = (level.TotalCoins, level.LevelPlayTime);
        (creation.GameModeActiveHex, creation.PlayPortalType) = (level.GameModeActiveHex, portal);
        creation.SetEvents(level);
        creations.Save();
    }
}
