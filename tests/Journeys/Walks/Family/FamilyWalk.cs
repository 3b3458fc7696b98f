using System.Globalization;
using App;
using App.AccountService;
using App.Creations.Sharing;
using App.Creations.SocialContent;
using App.Data;
using App.Data.UserCreations;
using App.Field.Catalogue;
using App.Field.Training;
using App.Instructions;
using App.Play;
using App.UI.Navigation;
using App.Utility;
using App.Videos;
using Engine.Controls;
using Engine.Devices;
using Engine.Input;
using Engine.Objects;
using Engine.Time;
using LocalServices.Community;
using LocalServices.Hosting;
using LocalServices.Identity;
using ProductGlue;
using ProductGlue.Progress;
using SkiaSharp;

namespace Journeys.Walks.Family;

/// <summary>
/// Two children who share two devices, with accounts and without; one device runs at a time. What takes long and is tested elsewhere, such
/// as playing a level, is done by its result. From the first trouble with the network until "calm" nobody knows what has arrived.
/// </summary>
internal sealed partial class FamilyWalk : Walk
{
    public const string FirstDevice = "1", SecondDevice = "2";

    /// <summary>Stands for somebody who deletes the account on its page.</summary>
    private const string Deleter = "(deleter)";

    /// <summary>In seconds.</summary>
    private const double SlowAnswer = 8, LinkLeadsWithin = 2;

    public static readonly IReadOnlyDictionary<string, string> Paths = new Dictionary<string, string>
    {
        ["81201"] = "Pond House", ["81301"] = "Hill Mill",
    };

    /// <summary>The exercises that are done when a set is built.</summary>
    public static readonly IReadOnlyDictionary<string, int> Exercises = new Dictionary<string, int> { ["81201"] = 102, ["81301"] = 302 };

    /// <summary>Where an answer may be slow or lost.</summary>
    public static readonly string[] Places = ["states", "identity/token", "identity/userinfo", "community/api", "configuration"];

    private static readonly UserGeneratedPhoto photo = MakePhoto();

    private readonly Dictionary<string, string> devices = [];

    /// <summary>Who answers the next page in the browser; empty if nobody does.</summary>
    private string visitor = "";
    private bool isTroubled, isWeak;
    private TimeSpan behind;

    /// <summary>The sign-in or sign-out that may be under way.</summary>
    private Task signing = Task.CompletedTask;

    /// <summary>Until then the last link may still lead away from any page.</summary>
    private double linkLeadsUntil;

    public FamilyWalk(IReadOnlyList<string> setting) : base(setting)
    {
        Truth = new(this);
        Child = new(this);
        foreach (var account in Accounts.All) Accounts.Save(account with { MaySharePhotos = true });
    }

    public override FamilyTruth Truth { get; }
    public override FamilyChild Child { get; }

    public string DeviceInUse { get; private set; } = FirstDevice;
    public AccountStore Accounts => BackEnd.Find<IdentityService>().Accounts;

    public IReadOnlyList<Post> Posts => Community["Posts"]?.ToObject<Post[]>() ?? [];

    /// <summary>By post: the accounts that have reported it.</summary>
    public IReadOnlyDictionary<string, string[]> Reports => Community["Reports"]?.ToObject<Dictionary<string, string[]>>() ?? [];

    public bool HasState(string account) => File.Exists(Path.Combine(ServiceFolder, "states", account + ".json"));

    /// <summary>The signed-in child's account; empty if there is none.</summary>
    public static string Account =>
        Get<ILoginUtility>().IsAuthenticated && Get<IProfileServiceFacade>() is { HasUserProfile: true } profile ? profile.UserID : "";

    private static IDataManager Kept => Get<IDataManager>();

    /// <summary>The step at which the set's instructions open; −1 if they were never opened.</summary>
    public static int PlaceIn(string set) => PlaceIn(set, BuildingProgress.UserId);

    private static int PlaceIn(string set, string user) => ProgressOf(set, user) is { started: true } path ? path.savedStepIndex : -1;

    private static PathProgressSettings? ProgressOf(string set, string user) =>
        QelZorvManager.GetSkuProgress(set, user)?.GetSubModel("model")?.GetPath(Paths[set]);

    public bool SignIn(string child)
    {
        SignOut();
        if (!BeginSignIn(child)) return false;
        Settle();
        if (Accounts.Find(Account)?.Nickname != child && !(isTroubled && Account.Length == 0))
            Truth.Find("Another than the child is signed in", $"{Accounts.Find(Account)?.Nickname}, not {child}");
        WaitForSync();
        Truth.Compare();
        return true;
    }

    public static bool HasVideo(string set)
    {
        var videos = Get<IDownloadManagementSystem>();
        return videos.GetVideoContentData(set).VideoCollection.All(videos.IsDownloaded);
    }

    public bool TakeDevice(string device)
    {
        if (device == DeviceInUse) return false;
        Settle();
        WaitForSync();
        Truth.Left();
        isTroubled = isWeak = false;
        devices[DeviceInUse] = Data;
        (DeviceInUse, Data) = (device, devices.GetValueOrDefault(device) ?? DeviceNamed("other-device"));
        StartAgain(isKilled: false);
        return true;
    }

    protected override void Starting() => linkLeadsUntil = 0;

    protected override void Started()
    {
        AccountTests.InBrowser(Visit);
        if (isWeak) Weaken();
    }

    protected override void StartAgain(bool isKilled)
    {
        var wasSettled = signing.IsCompleted; // else it may end in this moment
        Wait(0.5); // what has just been done is written by then
        base.StartAgain(isKilled);
        signing = Task.CompletedTask;
        if (!isTroubled) Device.HasNetwork = true;
        if (wasSettled) Truth.CheckOwner();
        WaitForSync();
        Truth.Compare();
    }

    protected override bool Do(string verb, string rest)
    {
        var isPossible = true;
        Follow();
        if (!signing.IsCompleted) Truth.Doubt();
        switch (verb)
        {
            case "in": return SignIn(rest);
            case "out": return SignOut();
            case "begin-in" or "begin-out":
                PutClockRight();
                return verb == "begin-in" ? BeginSignIn(rest) : BeginSignOut();
            case "slow" or "lose" or "network" or "weak":
                PutClockRight();
                isTroubled = true;
                Truth.Doubt();
                if (verb == "network") return base.Do(verb, rest);
                if (verb == "weak") Weaken();
                else Trouble(rest, verb == "slow" ? new Fault.Slow(SlowAnswer) : new Fault.Lost(), times: 2);
                break;
            case "calm": return Calm();
            case "clock": return TurnClock(TimeSpan.FromMinutes(Number(rest)));
            case "refuse": return Refuse(rest);
            case "allow" or "forbid":
                var child = Accounts.All.Single(account => account.Nickname == rest);
                Accounts.Save(child with { MaySharePhotos = verb == "allow" });
                Truth.Permissions.Add(child.Id);
                break;
            case "device": return TakeDevice(rest);
            case "earn":
                Get<IGameModel>().AddToTotalCoinCount((int)Number(rest));
                Truth.Earned((int)Number(rest));
                break;
            case "learn":
                Get<IGameModel>().SetExerciseCompleted((int)Number(rest));
                Truth.Learnt(rest);
                break;
            case "add": Add(rest); break;
            case "remove":
                isPossible = Truth.IsSure && Kept.IsInDigitalCollection(rest);
                if (!isPossible) break;
                Get<SetRemoval>().Remove(Kept.GetMoskContentDataByContentIdentifier(rest)!);
                Truth.Removed(rest);
                break;
            case "video": return LoadVideo(rest);
            case "late": return rest.Split(' ') is [var begun, var guest] && BuildLate(begun, guest);
            case "post": return OpenPost((int)Number(rest));
            case "heart": return TapHeart();
            case "like" or "block": return Account.Length > 0 && OpenPost((int)Number(rest)) && Tell(verb);
            case "unblock": return OpenSettings() && Until(() => Tap("/BlockedAccounts"), 10) && Tell(verb);
            case "report":
                isPossible = openPost.Length > 0;
                if (!isPossible) break;
                Truth.Reported(openPost);
                Get<PostReports>().Report(openPost);
                break;
            case "build" or "finish" when !signing.IsCompleted:
                Settle(); // a visit of the instructions keeps its child
                return Do(verb, rest);
            case "build": return rest.Split(' ') is [var set, var steps] && Build(set, (int)Number(steps));
            case "finish": return rest.Split(' ') is [var built, ..] && Finish(built, andQuits: rest != built);
            case "photo":
                Kept.GetUserCreation(Kept.SaveNewUserCreationWithPhoto(photo, photo))!.Title = rest;
                Kept.SaveUserCreationDataStore();
                Truth.Made(rest);
                break;
            case "share": return Share(rest);
            case "ask": return rest.Split(' ') is [var deed, .. var what] && Ask(deed, string.Concat(what));
            case "yes" or "no": return Answer(isYes: verb == "yes");
            case "reset": return Ask(verb, "") && Answer(isYes: true);
            case "leave-reset": return LeaveReset();
            case "delete": return DeleteAccount();
            case "connect": return Connect();
            case "account": return OpenAccountPage();
            case "forget-in": return ForgetSignIn();
            case "find-page": return FindPage(rest);
            case "link":
                (HasGrownUp, linkLeadsUntil) = (false, Clock.Now + LinkLeadsWithin);
                return base.Do(verb, rest);
            case "kill" or "quit" or "weeks":
                Truth.Left();
                return base.Do(verb, rest);
            default: return base.Do(verb, rest);
        }
        return isPossible;
    }

    private void Trouble(string place, Fault fault, int times)
    {
        var (service, path) = place.Split('/') is [var one, var below] ? (one, "/" + below) : (place, "");
        BackEnd.Faults.On(service, path, fault, times);
    }

    /// <summary>The network is slow and loses one answer in five, until "calm".</summary>
    private void Weaken()
    {
        isWeak = true;
        foreach (var place in Places) Trouble(place, new Fault.Weak(2, LosesEach: 5), int.MaxValue);
    }

    private void Add(string set)
    {
        Kept.AddToDigitalCollection(set);
        Truth.Added(set);
    }

    private bool LoadVideo(string set)
    {
        if (isTroubled) return false;
        Get<IDownloadManagementSystem>().DownloadVideoCollection(set, callback: null).Unawaited();
        if (Until(() => HasVideo(set), 30)) Truth.HasVideo(set);
        return true;
    }

    private bool SignOut()
    {
        Settle();
        if (!BeginSignOut()) return false;
        Settle();
        return true;
    }

    private bool BeginSignIn(string child)
    {
        if (Account.Length > 0 || !signing.IsCompleted) return false;
        (visitor, IsAboutAccount) = (child, false);
        signing = Get<ILoginUtility>().AttemptLogin();
        return true;
    }

    private bool BeginSignOut()
    {
        if (Account.Length == 0 || !signing.IsCompleted) return false;
        signing = Get<ILoginUtility>().AttemptLogout();
        return true;
    }

    /// <summary>
    /// The clock goes back only if all have heard of everything: else it would depend on what has arrived whether something was done after
    /// it had been undone.
    /// </summary>
    private bool TurnClock(TimeSpan by)
    {
        if (by < TimeSpan.Zero && (isTroubled || !signing.IsCompleted || Truth.HasDoubts)) return false;
        WaitForSync();
        HandClock.Turn(by);
        behind = behind > by ? behind - by : TimeSpan.Zero;
        return true;
    }

    private void PutClockRight()
    {
        HandClock.Turn(behind);
        behind = TimeSpan.Zero;
    }

    private void Follow()
    {
        Truth.Follow();
        if (isTroubled) Truth.Doubt(); // also of a child who signs out again at once
    }

    private void Settle()
    {
        if (!Until(() => signing.IsCompleted, 130)) Truth.Find("A sign-in or sign-out does not end", visitor);
        Follow();
    }

    private bool Calm()
    {
        if (!isTroubled) return false;
        BackEnd.Faults.Clear();
        Device.HasNetwork = true;
        Wait(SlowAnswer); // what is still on its way can end what begins now
        isTroubled = isWeak = false;
        Settle();
        WaitForSync();
        Truth.Compare();
        return true;
    }

    private void WaitForSync()
    {
        Follow();
        if (Account.Length == 0) return;
        var (sync, patience) = (Get<ISyncController>(), isTroubled ? 4 : 60);
        Until(() => sync.SyncState.State != SyncResult.InProgress, patience);
        sync.SyncAll(isLoginSync: false, onChange: null);
        Until(() => Account.Length == 0
            || sync.SyncState.State == SyncResult.Success && Kept.GetTotalCoinCountSinceLastSync() == 0, patience);
        if (!isTroubled && Truth.IsOwnerDeleted) Until(static () => Account.Length == 0, 30);
        if (!isTroubled && signing.IsCompleted) Truth.CheckOwner();
        Follow();
        if (!isTroubled) Truth.HasSynced();
    }

    private bool GoHome()
    {
        HasGrownUp = false;
        return Until(() =>
        {
            if (Journey.IsChangingScreen) return false;
            if (Dialog.IsOpen) Tap("Browser/Cancel".Localize()); // the note about the browser
            else if (Screen == UiScreenType.Intro) Tap("Intro/Start");
            else if (Screen != UiScreenType.FieldUi) Get<INavigationController>().RequestChangeScreen(UiScreenType.FieldUi);
            return Screen == UiScreenType.FieldUi && !Journey.IsChangingScreen;
        }, 20);
    }

    private bool Build(string set, int steps)
    {
        if (!BeginToBuild(set)) return false;
        BuildOn(steps, () => PlaceIn(set));
        LeaveInstructions();
        Truth.Built(set, PlaceIn(set));
        return GoHome();
    }

    /// <summary>Begins to build while nobody is signed in. The child signs in during the visit, and builds on.</summary>
    private bool BuildLate(string set, string child)
    {
        Settle();
        if (isTroubled || Account.Length > 0 || !BeginToBuild(set)) return false;
        BuildOn(1, () => PlaceIn(set));
        Truth.Built(set, PlaceIn(set));
        BeginSignIn(child);
        Settle();
        // The visit keeps its user.
        int PlaceInVisit() => PlaceIn(set, SkuProgressUsers.Nobody);
        BuildOn(2, PlaceInVisit);
        Truth.BuiltOn(set, PlaceInVisit());
        LeaveInstructions();
        return GoHome();
    }

    private bool BeginToBuild(string set)
    {
        Add(set);
        return GoHome() && Get<INavigationController>().RequestChangeScreen(UiScreenType.Zorv, UiScreenType.FieldUi,
            TransitionConfigType.FadeToZORV, TransitionConfigType.Default, new ZORVParameters(int.Parse(set, CultureInfo.InvariantCulture),
                "model", Paths[set], false, UiScreenType.FieldUi, UiScreenType.FieldUi, null))
            && Until(static () => BuildTests.IsBuilding, 30);
    }

    private void BuildOn(int steps, Func<int> place)
    {
        for (var presses = 0; steps > 0 && presses < 40; presses++)
        {
            var before = place();
            Hand.Strike((int)Key.Right);
            if (Until(() => place() != before, 3)) steps--;
            if (!BuildTests.IsBuilding) break; // the model is finished
        }
    }

    /// <summary>Builds the whole set from its page, and looks at the end of it, or ends the program at once.</summary>
    private bool Finish(string set, bool andQuits)
    {
        Add(set);
        if (!GoHome()) return false;
        Get<INavigationController>().GoToTrainingPage(set, navigateToExerciseId: null);
        if (!Until(() => BuildTests.IsBuilding || !OpenInstructions(set), 40)) return false;
        var isNearEnd = false; // a bag that is still closed hides the slider
        if (!Until(() =>
        {
            if (ProgressOf(set, BuildingProgress.UserId)?.IsLastStepReached() == true) return true;
            if (isNearEnd || !(isNearEnd = Slide(0.95))) Hand.Strike((int)Key.Right);
            return false;
        }, 60)) Truth.Find("A set cannot be finished", set);
        Truth.Finished(set, PlaceIn(set));
        if (andQuits) return Do("quit", "");
        LeaveInstructions();
        return GoHome();
    }

    /// <summary>Taps the set's instructions on its page. Always true, so that it can be repeated until they are open.</summary>
    private bool OpenInstructions(string set)
    {
        if (Scenes.FindAny<NavigationScreenTrainingGroup>()?.Exercises
            .FirstOrDefault(one => one.Visit.ExerciseData.exerciseUid == Exercises[set]) is { } exercise) Tap("/" + exercise.Object.Name);
        return true;
    }

    private void LeaveInstructions()
    {
        for (var tries = 0; tries < 10 && Screen == UiScreenType.Zorv; tries++)
        {
            Hand.Strike((int)Key.Escape);
            Until(static () => Screen != UiScreenType.Zorv, 3);
        }
    }

    /// <summary>Shares what the button offers, and tries it without the button, too.</summary>
    private bool Share(string title)
    {
        if (Creation(title) is not { } creation) return false;
        if (!signing.IsCompleted && Account.Length == 0) return false; // whose photo it becomes is decided in the next moments
        if (!Truth.MayTry(title)) return false;
        var sharing = Get<ISharingUtility>();
        var state = sharing.GetSharingState(creation);
        var attempt = sharing.TryShare(creation, photo);
        Until(() => attempt.IsCompleted && sharing.GetSharingState(creation) != SharingState.Uploading, 60);
        Truth.Shared(title, state, mayShare: Accounts.Find(Account)?.MaySharePhotos == true, isCertain: !isTroubled);
        return true;
    }

    /// <summary>A grown-up refuses the photo, and its child is told so.</summary>
    private bool Refuse(string title)
    {
        if (Posts.FirstOrDefault(post => post.Title == title) is not { } post) return false;
        if (Accounts.Find(post.Owner)?.MaySharePhotos != true) return false; // nobody sees it, grown-ups neither
        Task.Run(async () =>
        {
            using var client = new HttpClient();
            await PhotosPage.Judge(BackEnd, client, post.Id, "ReasonPerson");
        }).Wait();
        if (isTroubled || Account != post.Owner || Creation(title) is not { } creation) return true;
        var news = Get<ISharingUtility>().GetModerationStatus(creation);
        if (!Until(() => news.IsCompletedSuccessfully && news.Result.State == SharingState.ShareRejected, 20))
            Truth.Find("The child does not hear that its photo was refused", title);
        return true;
    }

    /// <summary>Deletes the signed-in child's account. The child then gets a new one.</summary>
    private bool DeleteAccount()
    {
        Settle();
        Calm();
        if (Accounts.Find(Account) is not { } account) return false;
        visitor = Deleter;
        if (!OpenAccountPage() || !Until(static () => Account.Length == 0, 60))
        {
            Truth.Find("The account is still there", account.Nickname);
            return false;
        }
        Truth.HasDeleted(account.Id);
        Wait(2);
        Follow();
        Accounts.Save(account with { Id = $"{Guid.NewGuid()}" });
        return true;
    }

    private static UserGeneratedPhoto MakePhoto()
    {
        using var picture = new SKBitmap(64, 36);
        using var bytes = picture.Encode(SKEncodedImageFormat.Png, 100);
        return new(bytes.ToArray());
    }
}
