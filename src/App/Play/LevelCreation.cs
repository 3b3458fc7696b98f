using App.Data;
using App.Toys.Levels;

namespace App.Play;

/// <summary>A level among the user's creations.</summary>
internal sealed class LevelCreation(IDataManager data, LevelPlayGameEventCollection level, PlayPortalType portal)
{
    public LevelPlayGameEventCollection Level => level;
    public int Uid { get; } = data.SaveNewUserCreationCoinsOnly(level.TotalCoins);

    /// <summary>Saves what is known of the level by now.</summary>
    public void Save()
    {
        if (data.GetUserCreation(Uid) is not { } creation) return;
        (creation.CoinCount, creation.LevelPlayTime) = (level.TotalCoins, level.LevelPlayTime);
        (creation.GameModeActiveHex, creation.PlayPortalType) = (level.GameModeActiveHex, portal);
        data.SetUserCreationGameEventCollection(Uid, level);
        data.SaveUserCreationDataStore();
    }
}
