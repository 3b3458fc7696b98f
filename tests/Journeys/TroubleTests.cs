using App.AccountService;
using App.Data;
using Engine.Injection;
using Engine.Pictures;
using Engine.Time;

namespace Journeys;

/// <summary>Siblings share an evening, and something is wrong with the files of the program while it runs.</summary>
public sealed class TroubleTests : IDisposable
{
    private static readonly string[] kept =
        ["preferences.json", "credentials", "credentials.key", "data/userstate", "data/usercreationdata", "data/SettingsStorage.json"];

    private readonly string home = Directory.CreateTempSubdirectory("companion-trouble-").FullName;

    public void Dispose() => Directory.Delete(home, recursive: true);

    private static T Get<T>() where T : class => Services.Current!.Get<T>();

    /// <summary>What cannot be read at the start is told there; afterwards memory counts, and is written as soon as that works.</summary>
    [Theory]
    [InlineData("held")]
    [InlineData("full")]
    [InlineData("full", "preferences.json")]
    [InlineData("full", "data/userstate")]
    [InlineData("full", "data/usercreationdata")]
    public void Nothing_of_anybodys_is_lost(string trouble, string? file = null)
    {
        using (var journey = Start())
        {
            AccountTests.SignInHere(journey, "Noor");
            Play(journey, coins: 3, "bridge");
            SignOut(journey);
            AccountTests.SignInHere(journey, "Mika");
            Play(journey, coins: 10, "castle");
        }
        using (var journey = Start())
        {
            var end = Begin(trouble, file is null ? kept : [file]);
            Play(journey, coins: 20, "tower");
            SignOut(journey);
            AccountTests.SignInHere(journey, "Noor");
            Play(journey, coins: 5, "boat");
            end();
            HandClock.Advance(12);
        }
        using (var journey = Start())
        {
            Assert.Equal("Noor: 8 coins, step 2, boat bridge", Describe());
            SignOut(journey);
            AccountTests.SignInHere(journey, "Mika");
            Assert.Equal("Mika: 30 coins, step 2, castle tower", Describe());
        }
    }

    private Journey Start()
    {
        var journey = new Journey(data: Path.Combine(home, "user"), services: Path.Combine(home, "services"));
        journey.Tap("Intro/Start");
        BuildTests.WaitForField(journey);
        return journey;
    }

    /// <summary>Returns what ends the trouble.</summary>
    private Action Begin(string trouble, string[] files)
    {
        var places = files.Select(file => Path.Combine(home, "user", file)).ToArray();
        if (trouble == "held")
        {
            var held = places.Select(static place => new FileStream(place, FileMode.Open, FileAccess.Read, FileShare.None)).ToArray();
            return () => { foreach (var one in held) one.Dispose(); };
        }
        var blocked = places.Select(static place => Directory.CreateDirectory(place + ".new")).ToArray(); // nothing new can be written
        return () => { foreach (var one in blocked) one.Delete(); };
    }

    private static void Play(Journey journey, int coins, string title)
    {
        var data = Get<IDataManager>();
        data.AddToTotalCoinCount(coins);
        data.SaveUserState();
        var photo = new Texture(2, 2).ToPng();
        data.SetUserCreationTitle(data.SaveNewUserCreationWithPhoto(new(photo), new(photo)), title);
        data.SaveUserCreationDataStore();
        BuildTests.Begin(journey);
        BuildTests.Next(journey);
        journey.Tap("TimelineView_CloseButtonId");
        BuildTests.WaitForField(journey);
    }

    private static string Describe()
    {
        var (data, account) = (Get<IDataManager>(), Get<IProfileServiceFacade>());
        var photos = data.GetUserCreations().Values.Where(one => one.Owner == account.UserID
            && data.LoadUserCreationPhoto($"{one.GetUID()}", out _)).Select(static one => one.Title).Order();
        return $"{account.DisplayName}: {data.GetTotalCoinCount()} coins, step {BuildTests.Progress.savedStepIndex}, {string.Join(' ', photos)}";
    }

    private static void SignOut(Journey journey)
    {
        var logout = Get<ILoginUtility>().AttemptLogout();
        journey.WaitFor("the child is logged out", () => logout.IsCompleted);
        HandClock.Advance(1);
    }
}
