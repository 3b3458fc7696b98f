using App.AccountService;
using App.Data;
using Engine.Injection;

namespace Journeys;

/// <summary>
/// A family starts this version on the folder of one that kept neither the steps nor the creations of its children apart. Mika had built
/// Hill Mill first, and Noor went on with it.
/// </summary>
public sealed class OlderFolderTests : IDisposable
{
    private readonly string home = Directory.CreateTempSubdirectory("companion-older-").FullName;

    public void Dispose() => Directory.Delete(home, recursive: true);

    [Theory]
    [InlineData("Mika", "Noor")]
    [InlineData("Noor", "Mika")]
    public void Both_children_find_their_coins_sets_steps_and_creations(string first, string second)
    {
        var older = Path.Combine(AppContext.BaseDirectory, "OlderFolder");
        foreach (var file in Directory.GetFiles(older, "*", SearchOption.AllDirectories))
        {
            var copy = Path.Combine(home, Path.GetRelativePath(older, file));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            File.Copy(file, copy);
        }
        using var journey = new Journey(data: Path.Combine(home, "user"), services: Path.Combine(home, "services"));
        foreach (var child in (string[])[first, second])
        {
            AccountTests.SignIn(journey, child);
            Assert.Equal(child == "Mika" ? (12, "81301") : (5, "81201, 81301"), (Data.GetTotalCoinCount(),
                string.Join(", ", Data.GetContentDataInDigitalCollection().Select(static set => set.ContentIdentifier).Order())));
            Assert.Equal(7, BuildTests.Progress.savedStepIndex);
            Data.DeleteUserCreationDataStore();
            BuildingProgress.ResetAll();
            Assert.Equal(["Mika's castle", "Noor's bridge"], Data.GetUserCreations().Values.Select(static creation => creation.Title));
            var logout = Services.Current!.Get<ILoginUtility>().AttemptLogout();
            journey.WaitFor($"{child} is logged out", () => logout.IsCompleted);
        }
    }

    private static IDataManager Data => Services.Current!.Get<IDataManager>();
}
