using System.Diagnostics.CodeAnalysis;
using App.Data.CloudStates;
using App.Utility;
using Engine.Time;
using Newtonsoft.Json;

namespace App.Data.UserData;

/// <summary>
/// The user's favourite posts. Of each post, the latest change counts: when it became a favourite, or was removed. A removal in the same
/// second is the later one, as favourites only know their second. Callers save their changes.
/// </summary>
public sealed class FavoriteRoom(UserStateFile file, OnboardingRoom onboarding)
    : SyncedRoom<MoskSyncFavoriteState>(file, new("Favorite", "moskfavoritestate", "Syncing state. State: Favorite."))
{
    private Dictionary<string, string> afterReset = [];

    /// <summary>Returns a copy of the list.</summary>
    public List<FavoriteState> GetFavorites() => [.. Get<State>().Favorites];

    /// <summary>
    /// Returns the removed favourites, which no other device may bring back. They are only recorded once the user has signed in.
    /// </summary>
    public List<string> GetRemovedFavorites() => [.. Get<State>().Removed.Keys];

    public bool IsContentFavorite([NotNullWhen(true)] string? identifier) => Get<State>().Find(identifier) is not null;

    /// <summary>Returns whether the post was not a favourite before.</summary>
    public bool AddFavoriteContent(string identifier, string creationTime)
    {
        if (IsContentFavorite(identifier)) return false;
        Change<State>(kept => kept.Add(identifier, creationTime));
        FavoriteManager.OnFavoriteAdded.Publish(identifier);
        return true;
    }

    public bool RemoveFavoriteContent(string identifier)
    {
        if (Get<State>().Find(identifier) is not { } favorite) return false;
        Change<State>(kept =>
        {
            kept.Favorites.Remove(favorite);
            if (onboarding.UserOnboardingProgressData.HasUserBeenLoggedIn) kept.Removed[identifier] = TimeOfRemoval(favorite);
        });
        FavoriteManager.OnFavoriteRemoved.Publish(identifier);
        return true;
    }

    /// <summary>Notifies the lists of posts when another user's favourites are shown.</summary>
    internal void TellChanges(List<FavoriteState> before)
    {
        var (old, now) = (Identifiers(before), Identifiers(Get<State>().Favorites));
        foreach (var post in old.Except(now)) FavoriteManager.OnFavoriteRemoved.Publish(post);
        foreach (var post in now.Except(old)) FavoriteManager.OnFavoriteAdded.Publish(post);
    }

    protected override Merged Merge(MoskSyncFavoriteState? remote)
    {
        if (remote is null)
        {
            Logger.Verbose("Favorite state does not exist online for current user.");
            return new(IsLocalOutdated: false);
        }
        var before = GetFavorites();
        Change<State>(kept => kept.Merge(remote));
        TellChanges(before);
        return new(!Identifiers(before).ToHashSet().SetEquals(Identifiers(Get<State>().Favorites)));
    }

    protected override MoskSyncFavoriteState ForCloud() => new()
    {
        Favorites = [.. Get<State>().Favorites.Select(favorite => new MoskSyncFavoriteContentState
        {
            Identifier = favorite.GetIdentifier(),
            CreationTime = favorite.GetCreationTime() is { Length: > 0 } time ? time : DateTimeUtility.ToGeneralText(Clock.UtcNow),
        })],
        Removed = Get<State>().Removed,
    };

    /// <summary>All favourites are removed: an empty list would let other devices add theirs again.</summary>
    protected override MoskSyncFavoriteState ForReset()
    {
        afterReset = new(Get<State>().Removed);
        foreach (var favorite in GetFavorites()) afterReset[favorite.GetIdentifier()] = TimeOfRemoval(favorite);
        return new() { Removed = afterReset };
    }

    public override void HasBeenReset()
    {
        var before = GetFavorites();
        Change<State>(kept => (kept.Favorites, kept.Removed) = ([], afterReset));
        TellChanges(before);
    }

    private static List<string> Identifiers(List<FavoriteState> favorites) =>
        [.. favorites.Select(static favorite => favorite.GetIdentifier())];

    private static string TimeOfRemoval(FavoriteState favorite) =>
        DateTimeUtility.DateToString(DateTimeUtility.After(Clock.UtcNow, DateTimeUtility.FromGeneralText(favorite.GetCreationTime())));

    private sealed class State : IOwned
    {
        [JsonProperty("_serializedFavoriteStates", Order = 18)] public List<FavoriteState> Favorites = [];

        /// <summary>Removed posts in files from before their times were kept.</summary>
        [JsonProperty("_removedFavoritesSinceLastSync", Order = 19)] public List<string> RemovedSinceLastSync = [];

        /// <summary>A reset in files from before the times of removals were kept, and the favourites that were deleted then.</summary>
        [JsonProperty("_favoritesReset", Order = 38)] public string ResetTime = "";
        [JsonProperty("_erasedFavorites", Order = 39)] public List<string> Erased = [];

        /// <summary>When each post was removed that is no favourite any more.</summary>
        [JsonProperty("_removedFavorites", Order = 45)] public Dictionary<string, string> Removed = [];

        public bool ShouldSerializeResetTime() => false;
        public bool ShouldSerializeErased() => false;
        public bool ShouldSerializeRemoved() => Removed.Count > 0;

        public FavoriteState? Find(string? identifier) => Favorites.Find(favorite => favorite.GetIdentifier() == identifier);

        /// <summary>
        /// Adds the post unless it is there. It counts as later than its removal, even if that comes from a device whose clock is ahead.
        /// </summary>
        public void Add(string identifier, string creationTime)
        {
            if (Find(identifier) is not null) return;
            if (Removed.Remove(identifier, out var removal) && DateTimeUtility.StringToNullableDate(removal) is { } removed
                && DateTimeUtility.FromGeneralText(creationTime) <= removed)
                creationTime = DateTimeUtility.ToGeneralText(removed.AddSeconds(1));
            Favorites.Add(new(identifier, creationTime));
        }

        public void Merge(MoskSyncFavoriteState other)
        {
            foreach (var (post, time) in other.Removed) Remove(post, time);
            foreach (var post in other.Erased) Remove(post, other.ResetTime);
            foreach (var favorite in other.Favorites) Take(new(favorite.Identifier, favorite.CreationTime));
        }

        /// <summary>After a reset other devices may still have the favourites.</summary>
        public bool TakeOver(IKept before)
        {
            Removed = ((State)before).Removed;
            return false;
        }

        public void Receive(IOwned shown, IOwned before)
        {
            foreach (var favorite in ((State)shown).Favorites)
                if (((State)before).Find(favorite.GetIdentifier())?.GetCreationTime() != favorite.GetCreationTime()) Take(favorite);
        }

        /// <summary>Keeps only the first of several favourites with the same identifier.</summary>
        public void Mend()
        {
            Favorites = [.. Favorites.DistinctBy(static favorite => favorite.GetIdentifier())];
            foreach (var post in Erased) Remove(post, ResetTime);
            foreach (var post in RemovedSinceLastSync) Remove(post, DateTimeUtility.DateToString(Clock.UtcNow));
            (RemovedSinceLastSync, Erased) = ([], []);
        }

        /// <summary>Adds the post unless it was removed after that.</summary>
        private void Take(FavoriteState favorite)
        {
            var (post, time) = (favorite.GetIdentifier(), favorite.GetCreationTime());
            if (IsRemoved(post, time)) return;
            Removed.Remove(post);
            var place = Favorites.FindIndex(own => own.GetIdentifier() == post);
            if (place < 0) Favorites.Add(favorite);
            else if (DateTimeUtility.FromGeneralText(Favorites[place].GetCreationTime()) < DateTimeUtility.FromGeneralText(time))
                Favorites[place] = favorite;
        }

        /// <summary>Removes the post unless it became a favourite after that.</summary>
        private void Remove(string post, string time)
        {
            var removal = DateTimeUtility.StringToNullableDate(time);
            if (new LaterTime(Removed.GetValueOrDefault(post, ""), removal).IsSecond) Removed[post] = time;
            if (Find(post) is not { } favorite) return;
            if (IsRemoved(post, favorite.GetCreationTime())) Favorites.Remove(favorite);
            else Removed.Remove(post);
        }

        private bool IsRemoved(string post, string creationTime) =>
            DateTimeUtility.FromGeneralText(creationTime) <= DateTimeUtility.StringToNullableDate(Removed.GetValueOrDefault(post));
    }
}

public sealed class MoskSyncFavoriteState : SynchronizedUserState
{
    [JsonProperty("favorites")] public List<MoskSyncFavoriteContentState> Favorites { get; set; } = [];

    /// <summary>When each post was removed that is no favourite any more.</summary>
    [JsonProperty("removed")] public Dictionary<string, string> Removed { get; set; } = [];

    /// <summary>A reset in states from before the times of removals were kept, and the favourites that were deleted then.</summary>
    [JsonProperty("resettime")] public string ResetTime { get; set; } = "";
    [JsonProperty("erased")] public List<string> Erased { get; set; } = [];

    public bool ShouldSerializeRemoved() => Removed.Count > 0;
    public bool ShouldSerializeResetTime() => false;
    public bool ShouldSerializeErased() => false;
}

public sealed class MoskSyncFavoriteContentState
{
    [JsonProperty("identifier")] public string Identifier { get; set; } = "";
    [JsonProperty("creationtime")] public string CreationTime { get; set; } = "";
}
