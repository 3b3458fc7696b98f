using App.AccountService;
using App.Data;
using Engine.Injection;
using Engine.Pictures;
using Engine.Storage;

namespace Journeys;

public sealed class DamageTests
{
    private static IDataManager Data => Services.Current!.Get<IDataManager>();

    /// <summary>Damages every file of the user and of the services, except for the copies beside them.</summary>
    [Theory]
    [InlineData("cut in half")]
    [InlineData("emptied")]
    [InlineData("one damaged letter")]
    [InlineData("a folder in its place")]
    [InlineData("a bad place on the disk")]
    public void The_program_starts_with_all_progress_when_every_file_is_damaged(string damage)
    {
        if (damage == "a bad place on the disk" && !BadPlace.Exists) return;
        var home = Directory.CreateTempSubdirectory("companion-damaged-").FullName;
        try
        {
            using (var journey = Start())
            {
                BuildTests.Begin(journey);
                BuildTests.Next(journey);
                journey.Tap("TimelineView_CloseButtonId");
                BuildTests.WaitForField(journey);
                Data.AddToTotalCoinCount(321);
                Data.SaveUserState();
                var photo = new Texture(2, 2).ToPng();
                Data.SetUserCreationTitle(Data.SaveNewUserCreationWithPhoto(new(photo), new(photo)), "Castle");
                Data.SaveUserCreationDataStore();
            }
            var files = Directory.GetFiles(home, "*", SearchOption.AllDirectories);
            foreach (var file in files.Where(static file => !file.EndsWith(".copy", StringComparison.Ordinal)))
                if (new FileInfo(file).Length > 0) Damage(file, damage); // empty ones only say that a program runs
            using var next = Start();
            BuildTests.Begin(next);
            Assert.Equal((321, "Castle", 1), (Data.GetTotalCoinCount(), Data.GetUserCreations().Values.Single().Title,
                BuildTests.Progress.savedStepIndex));
        }
        finally { Directory.Delete(home, recursive: true); }

        static void Damage(string file, string damage)
        {
            var bytes = File.ReadAllBytes(file);
            File.Delete(file);
            if (damage == "a folder in its place") Directory.CreateDirectory(file);
            else if (damage == "a bad place on the disk") BadPlace.Put(file);
            else if (damage == "one damaged letter")
                bytes.AsSpan(Array.IndexOf(bytes, (byte)'"') + 1)[..Math.Min(1, bytes.Length)].Fill((byte)'x');
            else bytes = damage == "emptied" ? [] : bytes[..(bytes.Length / 2)];
            if (!Path.Exists(file)) File.WriteAllBytes(file, bytes);
        }

        Journey Start() => new(data: Path.Combine(home, "user"), services: Path.Combine(home, "services"));
    }

    /// <summary>Whoever went on without the file would take it for empty: a reset deleted all photos, and a sign-in all steps.</summary>
    [Theory]
    [InlineData("preferences.json")]
    [InlineData("credentials")]
    [InlineData("data/userstate")]
    [InlineData("data/usercreationdata")]
    [InlineData("data/SettingsStorage.json")]
    public void The_program_only_begins_when_it_can_read_what_it_keeps(string file)
    {
        var home = Directory.CreateTempSubdirectory("companion-held-").FullName;
        try
        {
            using (var journey = new Journey(data: home))
            {
                AccountTests.SignIn(journey, "Noor");
                Data.SaveNewUserCreationCoinsOnly(1);
                Data.SaveUserCreationDataStore();
                Data.AddToDigitalCollection("81201");
            }
            using (new FileStream(Path.Combine(home, file), FileMode.Open, FileAccess.ReadWrite, FileShare.None))
                Assert.Contains(file, Assert.Throws<HeldFileException>(() => new Journey(data: home)).Message);
            using var next = new Journey(data: home);
            next.Find("Intro/Start");
            Assert.Equal((true, 1, true), (Data.IsInDigitalCollection("81201"), Data.GetUserCreations().Count,
                Services.Current!.Get<ILoginUtility>().IsAuthenticated));
        }
        finally { Directory.Delete(home, recursive: true); }
    }
}
