using App;
using App.AccountService;
using App.Creations.Community;
using App.Creations.Own;
using App.Creations.Sharing;
using App.Creations.SocialContent;
using App.Data.UserCreations;
using App.Figures.Connecting;
using App.Toys;
using App.UI.Navigation;
using App.Utility;
using Engine.Controls;
using Engine.Input;
using Engine.Objects;
using Engine.Time;
using LocalServices.Hosting;
using ServiceSdk.Tests;

namespace Journeys.Walks.Family;

/// <summary>
/// What stays open while others sign in or out, or a link leads away: questions about somebody's things, and pages in the browser.
/// </summary>
internal sealed partial class FamilyWalk
{
    /// <summary>The buttons that lead from a page to its question.</summary>
    private static readonly IReadOnlyDictionary<string, string[]> ways = new Dictionary<string, string[]>
    {
        ["reset"] = ["/Reset"],
        ["remove"] = ["/Manage", "Set/Action"],
        ["discard"] = ["/Ellipsis", "EllipsisMenuItem"],
        ["share"] = [],
        ["restore"] = ["/Restore"],
    };

    /// <summary>The question that was asked last: what is to be done to what, and who was signed in.</summary>
    private (string Deed, string What, string Owner) asked = ("", "", "");

    /// <summary>The page that was opened last, which nobody may have answered yet.</summary>
    private Visitor? page;
    private int pages;

    /// <summary>The community's photo that was opened last.</summary>
    private string openPost = "";

    /// <summary>Whether a grown-up is there, who has opened the settings for grown-ups and not left them since.</summary>
    public bool HasGrownUp { get; private set; }

    /// <summary>Whether the browser was last opened to show an account, which can be deleted there.</summary>
    public bool IsAboutAccount { get; private set; }

    private static UserCreation? Creation(string title) => Kept.GetUserCreations().Values.FirstOrDefault(one => one.Title == title);

    private bool OpenSettings() =>
        HasGrownUp = GoHome() && Get<INavigationController>().RequestChangeScreen(UiScreenType.SettingsForGrownUps);

    /// <summary>Opens a question and leaves it open.</summary>
    private bool Ask(string deed, string what)
    {
        Wait(linkLeadsUntil - Clock.Now);
        if (!GoHome()) return false;
        var screens = Get<INavigationController>();
        switch (deed)
        {
            case "remove" when Kept.IsInDigitalCollection(what):
                screens.GoToTrainingPage(what, navigateToExerciseId: null);
                break;
            case "discard" when Creation(what) is { } creation:
                screens.RequestChangeScreen(UiScreenType.LocalUserCreationContent,
                    new ScreenParameterUserCreation { MoskInspirationContentData = new(creation) });
                break;
            case "share" when Account.Length > 0 && !Get<ISessionFacade>().HasPhotoSharingConsentBeenGiven():
                Get<ISharingUtility>().UpgradeAccount(UiScreenType.FieldUi, callback: null);
                break;
            case "reset":
            case "restore" when Connect():
                OpenSettings();
                break;
            default: return false;
        }
        if (!ways[deed].All(button => Until(() => TapLast(button), 20))
            || !Until(static () => Screen == UiScreenType.Popup && !Journey.IsChangingScreen, 10))
        {
            Truth.Find($"Cannot ask: {deed}", $"{what} on {Screen}");
            return false;
        }
        asked = (deed, what, Account);
        return true;
    }

    private bool TapLast(string name)
    {
        if (Pressable.All().FindLast(button => button.Name.Contains(name, StringComparison.Ordinal)) is not { } button) return false;
        Hand.Tap(button.Rect);
        Wait(1); // until what it opens stands still
        return true;
    }

    /// <summary>Answers the question. It was about whoever was signed in; if that has changed, it must be asked anew.</summary>
    private bool Answer(bool isYes)
    {
        Settle();
        if (isYes && (isTroubled || !Truth.IsSure)) return false; // nobody could say what has been done
        if (isYes) WaitForSync();
        var buttons = Pressable.All().FindAll(static button => button.Name.Contains("/Btn", StringComparison.Ordinal));
        if (Screen != UiScreenType.Popup || buttons.Count < 2) return false;
        var ((deed, what, owner), opened, isReset) = (asked, pages, false);
        var told = string.Join('\n', Scenes.FindAll<Label>().Select(static label => label.Text));
        using var reset = NavigationEventBus.OnResetProgress.Subscribe(() => isReset = true);
        Hand.Tap(buttons[isYes ? 0 : ^1].Rect);
        if (!isYes) return true;
        if (owner != Account && deed != "restore")
        {
            Wait(4);
            asked = (deed, what, Account);
            if (pages > opened) Truth.Find("A grown-up is asked for another child", owner);
            Truth.Compare();
            return true;
        }
        if (!Until(() => deed switch
            {
                "remove" => !Kept.IsInDigitalCollection(what),
                "discard" => Creation(what) is null || PassParentalGate() && false,
                "share" => pages > opened,
                "restore" => Screen == UiScreenType.DeviceFlashBegin,
                _ => isReset,
            }, 40)) Truth.Find($"Answered in vain: {deed}", $"{what} on {Screen}");
        if (isReset) Truth.Reset(told);
        if (deed == "remove") Truth.Removed(what);
        if (deed == "discard") Truth.Discarded(what);
        return true;
    }

    /// <summary>Signs out during a reset. As nobody knows how far it has come, the child comes back and resets everything again.</summary>
    private bool LeaveReset()
    {
        Settle();
        if (isTroubled || !Truth.IsSure || Accounts.Find(Account)?.Nickname is not { } child || !Ask("reset", "")) return false;
        using (BackEnd.Faults.On("states", "", new Fault.Slow(SlowAnswer)))
        {
            TapLast("/BtnMOSK_SETTINGS");
            BeginSignOut();
            Wait(2 * SlowAnswer);
        }
        BeginSignIn(child);
        return Ask("reset", "") && Answer(isYes: true);
    }

    /// <summary>Opens one of the community's photos, and leaves it open.</summary>
    private bool OpenPost(int number)
    {
        if (!GoHome()) return false;
        var posts = Get<ISocialContentService>().GetPosts();
        if (!Until(() => posts.IsCompleted, 20) || posts is not { IsCompletedSuccessfully: true, Result: { } found }) return false;
        var post = found.OrderBy(static one => one.Id, StringComparer.Ordinal).ElementAt(number);
        openPost = post.Id!;
        return Get<INavigationController>().RequestChangeScreen(UiScreenType.RemoteUserCreationContent,
            new ScreenParameterUserCreation { MoskInspirationContentData = new(post), ReturnScreenType = UiScreenType.FieldUi })
            && Until(static () => Screen == UiScreenType.RemoteUserCreationContent && !Journey.IsChangingScreen, 5);
    }

    /// <summary>Changes the bookmark of the photo that is open.</summary>
    private bool TapHeart()
    {
        if (Screen != UiScreenType.RemoteUserCreationContent) return false;
        var page = Scenes.FindAny<NavigationScreenRemoteUserCreation>()!;
        var wasKept = page.FavoriteBookmark.Active;
        if (!Tap("/Keep")) return false;
        if (page.FavoriteBookmark.Active == wasKept) return false; // a second tap
        Truth.Marked(openPost, isKept: !wasKept);
        return true;
    }

    /// <summary>Tells the community whom or what the child likes, or not, and leaves the page before the answer.</summary>
    private bool Tell(string deed)
    {
        if (deed == "like") Truth.Community.TapThumb();
        var hasTapped = deed switch
        {
            "like" => Until(static () => Pressable.Find("/Like") is not null, 2) && Tap("/Like"),
            "unblock" => Until(() => Tap("/Unblock"), 10),
            _ => TapLast("/Ellipsis") && Tap("EllipsisMenuItem(Clone)"),
        };
        if (!hasTapped) return false;
        Wait(HandClock.FrameTime);
        if (!GoHome()) return false;
        Wait(CommunityWishes.LongestAnswer + 1);
        return true;
    }

    private bool Connect()
    {
        Toys.Pelto.SwitchOn();
        Get<IConnectionStateManager>().ConnectToNearestDevice(this);
        return Until(static () => Get<IFigureModelManager>().IsFigureConnected
            || Get<IConnectionStateManager>().CurrentState == State.CheckingVersions, 60);
    }

    private bool OpenAccountPage()
    {
        if (Account.Length == 0 || !signing.IsCompleted || !OpenSettings()) return false;
        return IsAboutAccount = Until(() => Tap("AccountCard/Account"), 20);
    }

    /// <summary>Somebody leaves the page for signing in open in the browser.</summary>
    private bool ForgetSignIn()
    {
        var before = pages;
        if (!BeginSignIn("")) return false;
        Until(() => pages > before && Tap("Browser/Cancel".Localize()), 20);
        Settle();
        return true;
    }

    /// <summary>Somebody finds the page for signing in that was left open in the browser.</summary>
    private bool FindPage(string child)
    {
        if (page is not { } found || !signing.IsCompleted) return false;
        signing = Answer();
        return true;

        async Task Answer()
        {
            var (work, end) = (RealWork.Begin(), Clock.Now + 20);
            var tap = Task.Run(async () =>
            {
                using (work) await found.Tap(child);
            });
            await Frames.Until(() => tap.IsCompleted);
            // The app may not wait for it any more.
            if (tap.IsCompletedSuccessfully) await Frames.Until(() => Account.Length > 0 || Clock.Now > end);
        }
    }

    private async Task Visit(Visitor browser)
    {
        (page, pages) = (browser, pages + 1);
        string[] taps = visitor == Deleter ? ["Delete this account", "Delete for good"]
            : visitor.Length > 0 && browser.Page.Contains("Who is playing?", StringComparison.Ordinal) ? [visitor]
            : []; // a grown-up may answer later
        foreach (var tap in taps) await browser.Tap(tap);
    }
}
