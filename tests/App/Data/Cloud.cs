using App.AccountService;
using App.Data;
using App.Data.Serialization;
using App.Data.UserCreations;
using App.Data.UserData;
using App.Toys;
using Engine.Pictures;
using Engine.Time;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using ServiceSdk.AppState;
using ServiceSdk.Profile;

namespace App.Tests.Data;

/// <summary>Holds the states of all accounts. The test decides when each request arrives and when it is answered.</summary>
internal sealed class Cloud
{
    public Dictionary<(string Account, string Name), string> States { get; } = [];
    public List<Request> Requests { get; } = [];

    public JObject Read(string account, string name) => JObject.Parse(States[(account, name)]);

    /// <summary>Delivers and answers all requests until none is left.</summary>
    public void Serve()
    {
        do
        {
            foreach (var request in Requests.ToList()) request.Serve();
            HandClock.Advance(HandClock.FrameTime);
        }
        while (Requests.Count > 0);
    }

    /// <summary>Delivers, answers, fails or drops one request at random.</summary>
    public void Disturb(Random chance)
    {
        if (Requests.Count > 0)
        {
            var request = Requests[chance.Next(Requests.Count)];
            switch (chance.Next(8))
            {
                case 0: request.Drop(); break;
                case 1 when !request.HasEnded: request.Fail(); break;
                case 2 when !request.HasArrived: request.Arrive(); break;
                case 3 when !request.HasEnded && chance.Next(2) == 0: request.Pretend(); break;
                default: request.Serve(); break;
            }
        }
        HandClock.Advance(HandClock.FrameTime);
    }

    internal sealed class Request(Cloud cloud, Tablet tablet, Action arrive, Action answer, Action fail)
    {
        public bool HasArrived { get; private set; }
        public bool HasEnded { get; private set; }
        public Tablet Tablet => tablet;

        public void Arrive()
        {
            arrive();
            HasArrived = true;
            if (HasEnded) cloud.Requests.Remove(this);
        }

        public void Serve()
        {
            if (!HasArrived) Arrive();
            if (!HasEnded) End(answer);
        }

        /// <summary>Fails on the tablet, although the request may still arrive in the cloud.</summary>
        public void Fail() => End(fail);

        /// <summary>Answers in the cloud's place, as a proxy on the way might, and drops the request.</summary>
        public void Pretend()
        {
            End(answer);
            cloud.Requests.Remove(this);
        }

        /// <summary>Fails on the tablet and never arrives in the cloud.</summary>
        public void Drop()
        {
            if (!HasEnded) End(fail);
            cloud.Requests.Remove(this);
        }

        /// <summary>Discards the answer, because its program was killed; the request may still arrive in the cloud.</summary>
        public void Leave() => End(static () => { });

        private void End(Action how)
        {
            HasEnded = true;
            how();
            if (HasArrived) cloud.Requests.Remove(this);
        }
    }
}

/// <summary>A device with a data folder of its own.</summary>
internal sealed class Tablet : ILoginUtility, IProfileServiceFacade
{
    private readonly Cloud cloud;
    private readonly string folder;
    private Run run = null!;
    private UserStateFile file = null!;

    public Tablet(Cloud cloud, string folder, string account = "mika")
    {
        (this.cloud, this.folder, Account) = (cloud, folder, account);
        Start();
    }

    public event Action<bool>? OnAuthenticationChanged;
    public event Func<Task>? SigningOut;
    public event Action<IUserProfile?>? OnProfileUpdated { add { } remove { } }

    /// <summary>Called before a user signs in, or out with null.</summary>
    public Action<string?> OnAccountChanging { get; set; } = static _ => { };

    /// <summary>Called after each save.</summary>
    public Action OnSaved { get; set; } = static () => { };
    public bool IsDiskFull { get; set; }

    /// <summary>The number of saves until the program is killed, during the last of them; 0 for never.</summary>
    public int SavesLeft { get; set; }
    public bool IsLastSaveWritten { get; set; }
    public bool IsKilled => run.HasEnded;

    public string? Account { get; private set; }
    public bool HasUserProfile => IsAuthenticated;
    public string UserID => Account ?? throw new InvalidOperationException("Nobody is signed in.");
    public string DisplayName => UserID;
    public Sprite? AvatarSprite => null;
    public bool IsAuthenticated => Account is not null;
    public DataManager Data { get; private set; } = null!;
    public SyncController Sync { get; private set; } = null!;

    /// <summary>Kills the program and starts it again; answers to its old requests are discarded.</summary>
    public void Restart()
    {
        run.HasEnded = true;
        Sync.Dispose(); // or what it has begun would still act on this tablet
        foreach (var request in cloud.Requests.Where(request => request.Tablet == this && !request.HasEnded).ToList()) request.Leave();
        Start();
    }

    /// <summary>
    /// Closes the app within the program, as for a figure's update. <see cref="Open"/> opens it again; old requests are still answered.
    /// </summary>
    public void Close()
    {
        Sync.Dispose();
        file.Dispose();
    }

    public void Open()
    {
        OnAuthenticationChanged = null;
        SigningOut = null;
        var rooms = new UserRooms(new InFolder<UserStateStore>(run), new InFolder<UserCreationDataStore>(run),
            new FigureModelManager(new([])));
        file = rooms.File;
        Data = rooms.Data;
        Sync = new(rooms.File, rooms.Owners, rooms.Synced, this, run, this);
        // The program does the same when it starts, but also begins a sync.
        if (IsAuthenticated) rooms.Owners.SignIn(UserID);
        else rooms.Owners.SignOut();
    }

    public void Earn(int coins)
    {
        Data.AddToTotalCoinCount(coins);
        Data.SaveUserState();
    }

    public void SignOut()
    {
        EndSession();
        Data.ResetTotalCoinCount();
        Data.SaveUserState();
    }

    /// <summary>Ends the session without a sign-out: the account service has revoked it, or another user signs in.</summary>
    public void EndSession()
    {
        OnAccountChanging(null);
        Account = null;
        OnAuthenticationChanged?.Invoke(false);
        // What was asked for this user may still arrive, but nobody else gets the answer.
        foreach (var request in cloud.Requests.ToList())
            if (request.Tablet == this && !request.HasEnded) request.Fail();
    }

    public void SignIn(string account)
    {
        OnAccountChanging(account);
        Account = account;
        OnAuthenticationChanged?.Invoke(true);
    }

    public Task RefreshLoginSession() => Task.CompletedTask;
    public bool HasRequestedConsentRecently() => true;
    public Consent PhotoConsent => Consent.Unasked;
    public bool MayOfferConsent => false;
    public void NoteConsentOffer()
    {
    }

    public Task AttemptLogin() => Task.CompletedTask;

    public async Task AttemptLogout()
    {
        var signedIn = (run, Account);
        if (SigningOut is { } send) await send();
        if (signedIn == (run, Account)) SignOut();
    }

    public Task InitiateVpcFlowAsync(Action? vpcFlowSuccessAction) => Task.CompletedTask;
    public void AttemptEditProfile(CancellationToken isOver)
    {
    }

    private void Start()
    {
        run = new(this);
        SavesLeft = 0;
        Open();
    }

    /// <summary>One run of the program. After a kill its saves and requests have no effect.</summary>
    private sealed class Run(Tablet tablet) : IAppStateServiceFacade
    {
        public Tablet Tablet => tablet;
        public bool HasEnded { get; set; }

        public Task<bool> UpdateState(string stateName, JObject json, float timeoutInSeconds)
        {
            var (state, text, done) = ((tablet.UserID, stateName), json.ToString(), new TaskCompletionSource<bool>());
            Ask(() => tablet.cloud.States[state] = text, () => done.SetResult(true), () => done.SetResult(false));
            return done.Task;
        }

        public Task<AppStateModel> DownloadState(string stateName, float timeoutInSeconds)
        {
            var (state, model, done) = ((tablet.UserID, stateName), new AppStateModel(), new TaskCompletionSource<AppStateModel>());
            Ask(Arrive, () => done.SetResult(model), () => done.SetException(new IOException("No answer.")));
            return done.Task;

            void Arrive()
            {
                if (!tablet.cloud.States.TryGetValue(state, out var text)) return;
                model = JsonConvert.DeserializeObject<AppStateModel>(new JObject { ["content"] = text }.ToString())!;
            }
        }

        public void Save(Action write)
        {
            if (HasEnded) throw new OperationCanceledException("Killed.");
            var isLast = tablet.SavesLeft-- == 1;
            if (isLast && !tablet.IsLastSaveWritten) Kill();
            if (tablet.IsDiskFull) throw new IOException("The disk is full.");
            write();
            tablet.OnSaved();
            if (isLast) Kill();
        }

        private void Kill()
        {
            HasEnded = true;
            throw new OperationCanceledException("Killed.");
        }

        private void Ask(Action arrive, Action answer, Action fail)
        {
            if (!HasEnded) tablet.cloud.Requests.Add(new(tablet.cloud, tablet, arrive, answer, fail));
        }
    }

    private sealed class InFolder<T>(Run run) : ISerializer<T> where T : class
    {
        private readonly JSONSerializer<T> files = new();

        public T? Load(string filename, string path) => files.Load(filename, run.Tablet.folder);
        public TRecord? LoadOverwrite<TRecord>(string filename, string path, TRecord? objectToOverwrite) where TRecord : class =>
            files.LoadOverwrite(filename, run.Tablet.folder, objectToOverwrite);
        public void Save(T model, string filename, string path) => run.Save(() => files.Save(model, filename, run.Tablet.folder));
        public void Delete(string filename, string path) => files.Delete(filename, run.Tablet.folder);
        public T Deserialize(string rawJson) => files.Deserialize(rawJson);
        public bool HasSave(string filename, string path) => files.HasSave(filename, run.Tablet.folder);
    }
}
