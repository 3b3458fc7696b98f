using App.Data;
using Engine.Injection;
using Engine.Pictures;

namespace Journeys;

public sealed class DamageTests
{
    private static IDataManager Data => Services.Current!.Get<IDataManager>();

    /// <summary>Cuts every file of the user and of the services in half, except for the copies beside them.</summary>
    [Fact]
    public void The_program_starts_with_all_progress_when_every_file_is_damaged()
    {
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
                File.WriteAllBytes(file, File.ReadAllBytes(file)[..(int)(new FileInfo(file).Length / 2)]);
            using var next = Start();
            BuildTests.Begin(next);
            Assert.Equal((321, "Castle", 1), (Data.GetTotalCoinCount(), Data.GetUserCreations().Values.Single().Title,
                BuildTests.Progress.savedStepIndex));
        }
        finally { Directory.Delete(home, recursive: true); }

        Journey Start() => new(data: Path.Combine(home, "user"), services: Path.Combine(home, "services"));
    }
}
