using System.Globalization;
using App;
using App.AccountService;
using App.Creations.Sharing;
using App.Data;
using App.Field.Training;
using Desktop.Bench;
using Engine.Devices;
using Engine.Input;
using Engine.Objects;
using Engine.Time;
using LocalServices.Community;
using LocalServices.Hosting;
using LocalServices.Identity;
using ServiceSdk.Tests;

namespace Journeys.Walks.Field;

/// <summary>
/// A child away from its figures, with accounts, grown-ups and the network around it. "own 81201" and "built 81201" give a set,
/// "allow Mika" the right to share photos, "signed-in Mika" an account.
/// </summary>
internal sealed class FieldWalk : Walk
{
    private IDisposable? outage;

    /// <summary>"on", "off", or "mute": then photos arrive in the community, but its answers get lost.</summary>
    private string services = "on";

    /// <summary>Who or what is chosen on the pages that the program opens in the browser.</summary>
    private string browser = "Mika";

    public FieldWalk(IReadOnlyList<string> setting) : base(setting)
    {
        Truth = new(this);
        Child = new(this);
        foreach (var line in setting) Prepare(line.Split(' '));
    }

    public override FieldTruth Truth { get; }
    public override FieldChild Child { get; }

    /// <summary>Since when the network has been well without a break; infinite while it is not.</summary>
    public double WellSince { get; private set; }

    /// <summary>Whether answers may have been lost.</summary>
    public bool HadTrouble { get; private set; }

    /// <summary>When a button of a question or a link was last used, which may add or remove sets.</summary>
    public double LastDeed { get; private set; }

    /// <summary>How often the child wished to share a photo.</summary>
    public int Wishes { get; private set; }

    public AccountStore Accounts => BackEnd.Find<IdentityService>().Accounts;

    /// <summary>The signed-in child's account; empty if nobody is signed in, null in between.</summary>
    public static string? Account => (Get<ILoginUtility>().IsAuthenticated, Get<IProfileServiceFacade>()) switch
    {
        (true, { HasUserProfile: true } profile) => profile.UserID,
        (false, { HasUserProfile: false }) => "",
        _ => null,
    };

    public IEnumerable<Post> Posts => Community["Posts"]?.ToObject<Post[]>() ?? [];

    public override bool Tap(string name, bool twice = false)
    {
        var button = Pressable.Find(name)?.Name;
        var isWish = button switch
        {
            "SaveCreation/Save" => Scenes.FindAny<SaveCreationSharingView>() is { IsSharingWished: true },
            { } found => Screen == UiScreenType.LocalUserCreationContent && found.EndsWith("Share", StringComparison.Ordinal),
            null => false,
        };
        if (isWish) Wishes++;
        if (button?.EndsWith("/Like", StringComparison.Ordinal) == true) Truth.Community.TapThumb();
        return base.Tap(name, twice);
    }

    protected override void Started() => AccountTests.InBrowser(Visit);

    protected override bool Do(string verb, string rest)
    {
        if (verb is "link" or "open" || rest.Contains("Btn", StringComparison.Ordinal) || Screen == UiScreenType.Popup)
            LastDeed = Clock.Now;
        var isPossible = true;
        switch (verb)
        {
            case "open": Open(rest); break;
            case "services":
                outage?.Dispose();
                services = rest;
                outage = BeginOutage();
                break;
            case "camera":
                if (rest == "toys") CameraScene.Clear();
                else if (rest == "other") CameraScene.HoldAnotherCode();
                else CameraScene.Hold(rest);
                break;
            case "browser": browser = rest; break;
            case "allow" or "forbid":
                if (Accounts.All.FirstOrDefault(account => account.Nickname == rest) is { } account)
                    Accounts.Save(account with { MaySharePhotos = verb == "allow" });
                break;
            case "earn":
                isPossible = Account is not null;
                if (isPossible) Truth.Earn(int.Parse(rest, CultureInfo.InvariantCulture));
                break;
            case "gear": isPossible = TapGear(); break;
            case "in": return SignIn(rest);
            default: isPossible = base.Do(verb, rest); break;
        }
        if (!Device.HasNetwork || outage is not null) (WellSince, HadTrouble) = (double.PositiveInfinity, true);
        else if (double.IsInfinity(WellSince)) WellSince = Clock.Now;
        return isPossible;
    }

    protected override void StartAgain(bool isKilled)
    {
        Wait(0.5); // what has just been done is written by then
        var before = FieldTruth.Kept();
        base.StartAgain(isKilled);
        outage = BeginOutage();
        (HadTrouble, LastDeed, WellSince) = (true, 0, double.IsFinite(WellSince) ? 0 : WellSince);
        Truth.CompareWith(before);
    }

    /// <summary>Another child takes the device.</summary>
    private bool SignIn(string name)
    {
        var login = Get<ILoginUtility>();
        if (!double.IsFinite(WellSince) || Account is not { } account || Accounts.Find(account)?.Nickname == name) return false;
        var leaving = account.Length > 0 ? login.AttemptLogout() : Task.CompletedTask;
        Until(() => leaving.IsCompleted, 60);
        browser = name;
        var coming = login.AttemptLogin();
        return Until(() => coming.IsCompleted, 60) && Until(static () => Account is { Length: > 0 }, 20);
    }

    private IDisposable? BeginOutage() => services switch
    {
        "on" => null,
        "mute" => BackEnd.Faults.On("community", "/api/v1/posts", new Fault.Cut(AfterBytes: 1)),
        _ => BackEnd.Faults.Offline(),
    };

    /// <summary>Opens a set by its link, which must work wherever the child is.</summary>
    private void Open(string set)
    {
        Get<App.UI.Navigation.IDeepLinkingManager>().ActivateDebugDeepLink($"{LinkStart}1/{set}/build");
        if (!Until(() => Screen == UiScreenType.TrainingGroup && !Journey.IsChangingScreen
            && Scenes.FindAny<TrainingHeader>()?.SetHeadline.Text == set, 20))
            Truth.Find($"A link does not open its set, but {Screen}", $"{set}, {Scenes.FindAny<TrainingHeader>()?.SetHeadline.Text}");
        foreach (var question in (string[])["AgeGate", "ParentalGate"])
            if (Scenes.FindObject(question) is { ActiveInScene: true }) Truth.Find($"A link leaves a question behind: {question}", set);
    }

    private void Prepare(string[] words)
    {
        var data = Get<IDataManager>();
        switch (words)
        {
            case ["allow", _]: Take(string.Join(' ', words)); break;
            case ["own", var set]: data.AddToDigitalCollection(set); break;
            case ["built", var set]:
                data.AddToDigitalCollection(set);
                data.UnboxSet(set);
                break;
            case ["signed-in", var name]:
                browser = name;
                var login = Get<ILoginUtility>().AttemptLogin();
                HandClock.AdvanceUntil(() => login.IsCompleted);
                break;
        }
    }

    private async Task Visit(Visitor visitor)
    {
        string[] taps = browser switch
        {
            "away" => [],
            "stop" => ["Stop sharing photos", "Stop sharing photos"],
            "delete" => ["Delete this account", "Delete for good"],
            _ when visitor.Page.Contains("Who is playing?", StringComparison.Ordinal) => [browser],
            _ => ["Continue", "Ask", "Back"],
        };
        try
        {
            foreach (var tap in taps) await visitor.Tap(tap);
        }
        catch (Exception error) when (error is InvalidOperationException or HttpRequestException) { } // another page, or none
    }

    /// <summary>On phones the middle of that card belongs to the figures.</summary>
    private static bool TapGear()
    {
        if (Pressable.Find("TovanBar/ConnectionPrompt") is null) return false;
        Hand.Tap(Scenes.FindObject("TovanBar")!.Child("Card")!.Rect, across: 0.87f);
        return true;
    }
}
