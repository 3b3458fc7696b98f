using System.Diagnostics.CodeAnalysis;
using App.Data.CloudStates;
using App.Utility;
using Engine.Time;
using Newtonsoft.Json;

namespace App.Data.UserData;

/// <summary>The user's favourite posts. Callers save their changes.</summary>
public sealed class FavoriteRoom(UserStateFile file, AccountRoom accounts, OnboardingRoom onboarding)
    : SyncedRoom<MoskSyncFavoriteState>(file, new("Favorite", "moskfavoritestate", "Syncing state. State: Favorite."))
{
    private bool isMergeDue;

    /// <summary>Returns a copy of the list.</summary>
    public List<FavoriteState> GetFavorites() => [.. Get<State>().Favorites];

    /// <summary>
    /// Returns the removed favourites that the next merge must not restore. They are only recorded once the user has signed
    /// in.
    /// </summary>
    public List<string> GetRemovedFavorites() => [.. Get<State>().RemovedSinceLastSync];

    public bool IsContentFavorite([NotNullWhen(true)] string? identifier) => Contains(Get<State>(), identifier);

    /// <summary>Returns whether the post was not a favourite before.</summary>
    public bool AddFavoriteContent(string identifier, string creationTime)
    {
        if (IsContentFavorite(identifier)) return false;
        Change<State>(kept =>
        {
            if (!Contains(kept, identifier)) kept.Favorites.Add(new(identifier, creationTime));
            if (onboarding.UserOnboardingProgressData.HasUserBeenLoggedIn) kept.RemovedSinceLastSync.Remove(identifier);
        });
        FavoriteManager.OnFavoriteAdded.Publish(identifier);
        return true;
    }

    public bool RemoveFavoriteContent(string identifier)
    {
        if (!IsContentFavorite(identifier)) return false;
        Change<State>(kept =>
        {
            kept.Favorites.RemoveAll(favorite => favorite.GetIdentifier() == identifier);
            if (onboarding.UserOnboardingProgressData.HasUserBeenLoggedIn) kept.RemovedSinceLastSync.Add(identifier);
        });
        FavoriteManager.OnFavoriteRemoved.Publish(identifier);
        return true;
    }

    public void ClearRemovedFavorites() => Change<State>(static kept => kept.RemovedSinceLastSync.Clear());

    /// <summary>Notifies the lists of posts when another user's favourites are shown.</summary>
    internal void TellChanges(List<FavoriteState> before)
    {
        var (old, now) = (Identifiers(before), Identifiers(Get<State>().Favorites));
        foreach (var post in old.Except(now)) FavoriteManager.OnFavoriteRemoved.Publish(post);
        foreach (var post in now.Except(old)) FavoriteManager.OnFavoriteAdded.Publish(post);
    }

    public override void HasSignedIn() => isMergeDue = true;

    /// <summary>
    /// Also merges if the merge after the last sign-in has failed; otherwise the upload would overwrite the cloud's
    /// favourites.
    /// </summary>
    public override bool MustMerge(string account) => isMergeDue || !accounts.Ledger.HasFavoritesOf(account);

    /// <summary>This device is outdated if the cloud has a favourite that is neither known nor was just removed here.</summary>
    protected override Merged Merge(MoskSyncFavoriteState? remote, string account)
    {
        isMergeDue = false;
        if (remote is null) Logger.Verbose("Favorite state does not exist online for current user.");
        var removed = GetRemovedFavorites();
        var isLocalOutdated = false;
        foreach (var favorite in remote?.Favorites ?? [])
            if (!removed.Contains(favorite.Identifier)) isLocalOutdated |= AddFavoriteContent(favorite.Identifier, favorite.CreationTime);
        ClearRemovedFavorites();
        accounts.Ledger.MarkFavoritesOf(account);
        return new(isLocalOutdated);
    }

    protected override MoskSyncFavoriteState ForCloud() => new()
    {
        Favorites = [.. Get<State>().Favorites.Select(favorite => new MoskSyncFavoriteContentState
        {
            Identifier = favorite.GetIdentifier(),
            CreationTime = favorite.GetCreationTime() is { Length: > 0 } time ? time : DateTimeUtility.ToGeneralText(Clock.UtcNow),
        })],
    };

    private static List<string> Identifiers(List<FavoriteState> favorites) =>
        [.. favorites.Select(static favorite => favorite.GetIdentifier())];

    private static bool Contains(State kept, string? identifier) =>
        kept.Favorites.Exists(favorite => favorite.GetIdentifier() == identifier);

    private sealed class State : IOwned
    {
        [JsonProperty("_serializedFavoriteStates", Order = 18)] public List<FavoriteState> Favorites = [];
        [JsonProperty("_removedFavoritesSinceLastSync", Order = 19)] public List<string> RemovedSinceLastSync = [];

        public void Receive(IOwned shown, IOwned before)
        {
            foreach (var favorite in ((State)shown).Favorites.Where(favorite => !Contains((State)before, favorite.GetIdentifier())))
            {
                if (!Contains(this, favorite.GetIdentifier())) Favorites.Add(favorite);
                RemovedSinceLastSync.RemoveAll(post => post == favorite.GetIdentifier());
            }
        }

        /// <summary>Keeps only the first of several favourites with the same identifier.</summary>
        public void Mend() => Favorites = [.. Favorites.DistinctBy(static favorite => favorite.GetIdentifier())];
    }
}

public sealed class MoskSyncFavoriteState : SynchronizedUserState
{
    [JsonProperty("favorites")] public List<MoskSyncFavoriteContentState> Favorites { get; set; } = [];
}

public sealed class MoskSyncFavoriteContentState
{
    [JsonProperty("identifier")] public string Identifier { get; set; } = "";
    [JsonProperty("creationtime")] public string CreationTime { get; set; } = "";
}
