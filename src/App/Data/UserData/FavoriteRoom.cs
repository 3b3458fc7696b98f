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
    private string reset = "";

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
        var isLocalOutdated = remote is not null && HearOfReset(remote);
        // After a reset of which the other device did not know, only its new favourites count.
        var removed = remote?.ResetTime == Get<State>().ResetTime
            ? GetRemovedFavorites()
            : [.. GetRemovedFavorites(), .. Get<State>().Erased];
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
        ResetTime = Get<State>().ResetTime,
        Erased = Get<State>().Erased,
    };

    protected override MoskSyncFavoriteState ForReset()
    {
        reset = DateTimeUtility.DateToString(
            DateTimeUtility.After(Clock.UtcNow, DateTimeUtility.StringToNullableDate(Get<State>().ResetTime)));
        return new() { ResetTime = reset, Erased = Identifiers(Get<State>().Favorites) };
    }

    public override void HasBeenReset()
    {
        var before = GetFavorites();
        Change<State>(kept =>
            (kept.Favorites, kept.RemovedSinceLastSync, kept.ResetTime, kept.Erased) = ([], [], reset, Identifiers(kept.Favorites)));
        TellChanges(before);
    }

    /// <summary>Deletes what another device has reset since the last merge. Returns whether there was anything.</summary>
    private bool HearOfReset(MoskSyncFavoriteState remote)
    {
        if (!new LaterTime(DateTimeUtility.StringToNullableDate(Get<State>().ResetTime), remote.ResetTime).IsSecond) return false;
        var before = GetFavorites();
        Change<State>(kept =>
        {
            kept.Favorites.RemoveAll(favorite => remote.Erased.Contains(favorite.GetIdentifier()));
            (kept.ResetTime, kept.Erased) = (remote.ResetTime, remote.Erased);
        });
        TellChanges(before);
        return before.Count > Get<State>().Favorites.Count;
    }

    private static List<string> Identifiers(List<FavoriteState> favorites) =>
        [.. favorites.Select(static favorite => favorite.GetIdentifier())];

    private static bool Contains(State kept, string? identifier) =>
        kept.Favorites.Exists(favorite => favorite.GetIdentifier() == identifier);

    private sealed class State : IOwned
    {
        [JsonProperty("_serializedFavoriteStates", Order = 18)] public List<FavoriteState> Favorites = [];
        [JsonProperty("_removedFavoritesSinceLastSync", Order = 19)] public List<string> RemovedSinceLastSync = [];

        /// <summary>When the favourites were last reset, on any device.</summary>
        [JsonProperty("_favoritesReset", Order = 38)] public string ResetTime = "";

        /// <summary>The favourites that were deleted then.</summary>
        [JsonProperty("_erasedFavorites", Order = 39)] public List<string> Erased = [];

        public bool ShouldSerializeResetTime() => ResetTime.Length > 0;
        public bool ShouldSerializeErased() => Erased.Count > 0;

        public bool TakeOver(IKept before)
        {
            (ResetTime, Erased) = (((State)before).ResetTime, ((State)before).Erased);
            return false;
        }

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

    /// <summary>When the favourites were last reset. Devices that did not know of it then delete the erased ones.</summary>
    [JsonProperty("resettime")] public string ResetTime { get; set; } = "";
    [JsonProperty("erased")] public List<string> Erased { get; set; } = [];

    public bool ShouldSerializeResetTime() => ResetTime.Length > 0;
    public bool ShouldSerializeErased() => Erased.Count > 0;
}

public sealed class MoskSyncFavoriteContentState
{
    [JsonProperty("identifier")] public string Identifier { get; set; } = "";
    [JsonProperty("creationtime")] public string CreationTime { get; set; } = "";
}
