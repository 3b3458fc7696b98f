using App.Data;
using Engine.Devices;
using Engine.Time;
using ProductGlue.Progress;
using SkiaSharp;

namespace Journeys;

/// <summary>
/// Builds all sets with real taps, and keeps a picture of every step on sheets, to be looked at: can the new bricks be seen, and does the
/// model fill the picture?
/// </summary>
public sealed class EveryStepTests
{
    private const int Columns = 4, Wide = 380;

    private static readonly (int Set, string[] Paths)[] sets =
    [
        (81101, ["First Course"]), (81102, ["First Course"]), (81103, ["First Course"]),
        (81111, ["Jungle Course"]), (81112, ["Sea Course"]), (81113, ["Sky Course"]),
        (81203, ["Cloud Lift"]), (81302, ["Reef Gate"]), (81303, ["Moon Tower", "Bell Tower", "Moon Manor"]),
        (81304, ["Meadow Dragon", "Baby Dragon", "Treasure Chest", "Fire Flower"]),
        (81301, ["Hill Mill"]), (81202, ["Snow Cabin"]), (81201, ["Pond House"]),
        (81501, ["North Quay", "South Quay", "Canal Town"]),
    ];

    [Theory(Explicit = true)] // several minutes
    [InlineData("tablet", 5)]
    [InlineData("phone", 7)]
    public void All_sets_can_be_built_to_the_end(string device, int rows)
    {
        var folder = Directory.CreateDirectory(Path.Combine(AppContext.BaseDirectory, "steps")).FullName;
        using var journey = new Journey(DeviceModel.ByName(device));
        foreach (var (set, paths) in sets)
        {
            var pictures = new List<SKBitmap>();
            foreach (var path in paths) Build(journey, set, path, pictures);
            for (var i = 0; i < pictures.Count; i += Columns * rows)
                KeepSheet(pictures.Skip(i).Take(Columns * rows).ToArray(),
                    Path.Combine(folder, $"{device}-{set}-{i / (Columns * rows)}.png"));
            pictures.ForEach(static picture => picture.Dispose());
        }
    }

    private static void Build(Journey journey, int set, string path, List<SKBitmap> pictures)
    {
        var hasChoice = path == "Duck or Boat"; // comes before the first step
        BuildTests.Begin(journey, waits: !hasChoice, set: set, path: path);
        if (hasChoice) journey.Tap("Start");
        journey.WaitFor("the first step", () => BuildTests.IsBuilding);
        HandClock.Advance(4);
        pictures.Add(Look(journey));
        for (var presses = 0; !Kept().IsCompleted(); presses++)
        {
            Assert.True(presses < 400, $"{path} has no end after step {Kept().savedStepIndex}.");
            journey.Tap("Next");
            HandClock.Advance(4);
            pictures.Add(Look(journey));
        }
        journey.Tap("TimelineView_CloseButtonId");
        BuildTests.WaitForField(journey);

        PathProgressSettings Kept() => new SkuProgressHelper(BuildingProgress.UserId).GetProgress($"{set}")!.GetPath("model", path);
    }

    private static SKBitmap Look(Journey journey)
    {
        using var whole = journey.Look();
        return whole.Resize(new SKSizeI(Wide, whole.Height * Wide / whole.Width),
            new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
    }

    private static void KeepSheet(SKBitmap[] pictures, string file)
    {
        var high = pictures[0].Height;
        using var sheet = new SKBitmap(Columns * Wide, (pictures.Length + Columns - 1) / Columns * high);
        using (var canvas = new SKCanvas(sheet))
            for (var i = 0; i < pictures.Length; i++)
                canvas.DrawBitmap(pictures[i], i % Columns * Wide, i / Columns * high, SKSamplingOptions.Default);
        using var stream = File.Create(file);
        sheet.Encode(stream, SKEncodedImageFormat.Png, 90);
    }
}
