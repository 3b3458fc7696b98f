using App.Data.Serialization;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace App.Data.UserData;

/// <summary>
/// Keeps the progress of all accounts on this device apart. What a user earns, adds or removes while signed in belongs to that account and
/// waits here until it signs in again, even if it could not be sent. After a sign-out the progress stays on display, but only what is
/// earned from then on goes to the account that signs in next.
/// </summary>
public sealed class OwnerRoom : Room
{
    private readonly UserStateFile file;
    private readonly AccountRoom accounts;
    private readonly CoinRoom coins;
    private readonly LevelRoom levels;
    private readonly FavoriteRoom favorites;

    public OwnerRoom(UserStateFile file, AccountRoom accounts, CoinRoom coins, LevelRoom levels, FavoriteRoom favorites) : base(file)
    {
        this.file = file;
        this.accounts = accounts;
        this.coins = coins;
        this.levels = levels;
        this.favorites = favorites;
    }

    /// <summary>The account whose user is signed in; empty if there is none.</summary>
    public string SignedIn => Get<State>().SignedIn;

    /// <summary>The account whose progress is on display, also after its user has signed out; empty if there is none.</summary>
    public string Shown => Get<State>().Owner;

    /// <summary>All accounts that were signed in on this device and still exist.</summary>
    public IReadOnlyCollection<string> Known => accounts.Ledger.Accounts;

    /// <inheritdoc cref="AccountRoom.GetName"/>
    public string? GetName(string account) => accounts.GetName(account);
    public void SetName(string account, string name) => accounts.SetName(account, name);

    /// <summary>Shows the account's progress, and saves. Returns false if it is shown already.</summary>
    public bool SignIn(string account)
    {
        if (SignedIn == account && accounts.Ledger.AccountId == account) return false;
        ChangeOwner(store =>
        {
            SignOut(store);
            store.Get<State>().Show(account, store);
            CoinRoom.SignIn(account, store);
        });
        return true;
    }

    /// <summary>
    /// Returns one topic of the account's progress, also while another one's is on display. Before the accounts' progress was kept apart,
    /// all had what is on display.
    /// </summary>
    internal T Read<T>(string account) where T : class, IOwned =>
        Get<State>().Aside.TryGetValue(account, out var own) ? (T)State.Read(typeof(T), own) : Get<T>();

    /// <summary>Keeps the progress for the account that was signed in, and saves.</summary>
    public void SignOut()
    {
        if (SignedIn.Length == 0) return;
        ChangeOwner(SignOut);
    }

    /// <summary>Deletes the progress of an account that no longer exists, also from the display, and saves.</summary>
    public void Forget(string account) => ChangeOwner(store =>
    {
        if (store.Get<State>().SignedIn == account) SignOut(store); // the coins that it has not sent go with it
        store.Get<State>().Forget(account, store);
        AccountRoom.Forget(account, store);
    });

    /// <summary>
    /// Adds the coins that figures earned without the app to the total. Otherwise they would be added at the end of the next level, which
    /// may be another user's. Does not save.
    /// </summary>
    public void CountCoins()
    {
        if (levels.TakeEarnedAlone() is > 0 and var alone) coins.AddToTotalCoinCount(alone);
    }

    /// <summary>Makes one change of all that depends on the owner, saves, and tells everybody that other progress is on display.</summary>
    private void ChangeOwner(Action<UserStateStore> change)
    {
        var shown = favorites.GetFavorites();
        file.Change(change);
        Save();
        coins.TellChange();
        favorites.TellChanges(shown);
    }

    private static void SignOut(UserStateStore store)
    {
        if (store.Get<State>().SignedIn is not { Length: > 0 } account) return;
        store.Get<State>().SetAside(store);
        CoinRoom.SignOut(account, store);
    }

    private sealed class State : IKept
    {
        private static readonly JsonSerializer serializer = JsonSerializer.Create(PersistedFields.Settings);

        /// <summary>The account whose progress is shown; empty until a user has signed in.</summary>
        [JsonProperty("_progressOwner", Order = 32)] public string Owner = "";

        /// <summary>The progress of each account that is not signed in, in the format of this file.</summary>
        [JsonProperty("_progressOfAccounts", Order = 33)] public Dictionary<string, JObject> Aside = [];

        /// <summary>Empty when nobody is signed in.</summary>
        public string SignedIn => Aside.ContainsKey(Owner) ? "" : Owner;

        public bool ShouldSerializeOwner() => Owner.Length > 0;
        public bool ShouldSerializeAside() => Aside.Count > 0;

        public void SetAside(UserStateStore store)
        {
            var progress = new JObject();
            foreach (var part in store.Owned)
            {
                progress.Merge(JObject.FromObject(part, serializer));
                part.HasSignedOut();
            }
            Aside[Owner] = progress;
        }

        public void Show(string account, UserStateStore store)
        {
            var before = Aside.GetValueOrDefault(Owner);
            Aside.Remove(account, out var own);
            foreach (var shown in store.Owned.ToList())
            {
                var next = Read(shown.GetType(), own);
                next.Receive(shown, Read(shown.GetType(), before));
                store.Put(next);
            }
            Owner = account;
        }

        public void Forget(string account, UserStateStore store)
        {
            Aside.Remove(account);
            if (Owner != account) return;
            Owner = "";
            foreach (var shown in store.Owned.ToList()) store.Put(Read(shown.GetType(), null));
        }

        /// <summary>A reset only concerns the progress on display.</summary>
        public bool TakeOver(IKept before)
        {
            var old = (State)before;
            (Owner, Aside) = (old.SignedIn, old.Aside);
            return Aside.Count > 0;
        }

        public static IOwned Read(Type type, JObject? progress)
        {
            var part = (IOwned)Activator.CreateInstance(type, nonPublic: true)!;
            if (progress is not null) serializer.Populate(progress.CreateReader(), part);
            part.Mend();
            return part;
        }
    }
}
