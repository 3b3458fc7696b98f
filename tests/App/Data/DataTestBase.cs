using App.Data;
using App.Data.Serialization;
using App.Data.UserCreations;
using App.Data.UserData;
using App.Toys;
using Engine;
using Engine.Storage;

namespace App.Tests.Data;

/// <summary>Base of tests with an empty user's folder and packaged documents for five kinds of sets.</summary>
public abstract class DataTestBase : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly string packaged = Folders.Packaged;

    protected DataTestBase()
    {
        Folders.Packaged = Path.Combine(Folders.User, "packaged");
        Write("Logger Config", "{}"); // read by whichever test logs first
        Write("ContentDataReference", """
            {"expansionSets": [{"skuData": "expansion", "trainingData": "training"}],
             "bundles": [{"bundleData": "bundle", "characterSets": [
              {"skuData": "second", "trainingData": "no-training"}, {"skuData": "first", "trainingData": "no-training"}]}],
             "starterSets": [{"skuData": "starter", "trainingData": "no-training"}], "costumeSets": [],
             "tutorials": [{"skuData": "tutorial", "trainingData": "no-training"}]}
            """);
        Write("expansion", """
            {"UID": 1, "contentType": "expansion", "skuNumber": 81201, "wave": 2, "releaseDate": "03/02/2026",
             "retirementDate": "04/05/2026", "unlockTag": 40, "zorvAddress": "81201;House;Door", "biomeType": "Underwater",
             "gamePlayType": 1, "localizationTag": "POND", "unknown": [1]}
            """);
        Write("bundle",
            """{"uid": 2, "contentType": "CollectibleBundle", "skuNumber": 81400, "wave": 3, "unlockTag": 9, "biomeType": "Lava"}""");
        Write("first", """{"uid": 3, "contentType": "Collectible", "collectableNumber": 1, "unlockTag": 41}""");
        Write("second", """{"uid": 4, "contentType": "Collectible", "collectableNumber": 2, "unlockTag": 42}""");
        Write("starter", """{"uid": 5, "contentType": "StarterCourse", "skuNumber": 81500}""");
        Write("tutorial", """{"uid": 6, "contentType": "Tutorial", "contentIdentifier": "TUTOR_1"}""");
        Write("no-training", """{"lessons": []}""");
        Write("training", """
            {"lessons": [{"lessonId": 10, "exercises": [
             {"exerciseId": 11, "zorvAddress": "81201;House;Door", "exerciseType": "BuildingInstruction"},
             {"exerciseId": 12, "titleLabelColor": {"r": 1, "g": 0.5, "b": 0, "a": 1}}]}]}
            """);
    }

    private protected FigureModelManager Figures { get; } = new(new([]));

    public virtual void Dispose()
    {
        run.Dispose();
        Folders.Packaged = packaged;
        GC.SuppressFinalize(this);
    }

    /// <summary>Loads the data as a new start of the program does.</summary>
    private protected DataManager Start() => StartRooms().Data;
    private protected UserRooms StartRooms() =>
        new(new JSONSerializer<UserStateStore>(), new JSONSerializer<UserCreationDataStore>(), Figures);

    private protected static string FileOf(string name) => Path.Combine(Folders.Data, name);

    private protected static void Write(string name, string document) =>
        SafeFile.Write(Path.Combine(Folders.Packaged, name + ".json"), document);
}
