/*
 * Makes the files of the sets under the content folder, or only of those chosen by the numbers in
 * the arguments. A folder with a matching BuildingSet class goes through Make, which writes its
 * model, checks it and then draws from it; any other folder gets pictures from a costume, from the
 * parts of a bundle or from figures alone. The local functions share content, table, sets and
 * isSound with the main loop. The exit code is 2 for an unknown number, 1 if a check found faults,
 * otherwise 0.
 */
using System.Runtime.CompilerServices;
using System.Text;
using InstructionsLibrary;
using SetChecks;
using Sets;
using Sets.Bundles;
using Sets.Pictures;

// dotnet run --project tools/sets [--videos] [NUMBER…]   makes the files of all sets, or of those whose numbers begin with NUMBER
var withVideos = args.Contains("--videos"); // videos take long, and different versions of the encoder write different files
// From here on args holds only numbers, so an empty array means that all sets are made.
args = [.. args.Where(word => word != "--videos")];

// SvgFile searches this folder whenever it reads a drawing, so it must be set before anything is
// drawn.
var content = SvgFile.Content = Path.GetFullPath(Path.Combine(Here(), "../../content"));
var table = Path.Combine(content, "bricks.json");
Kind.Read(table);

SetFolder[] folders = [.. Directory.EnumerateFiles(content, "set.json", SearchOption.AllDirectories).Order()
    .Select(file => new SetFolder(Path.GetDirectoryName(file)!))];
// Stops before anything is written. The prefix is compared with the identifier: 12345 chooses a
// bundle and its parts, 12345_2 the part in folder 2.
if (args.FirstOrDefault(word => !folders.Any(folder => folder.Identifier.StartsWith(word))) is { } unknown)
{
    Console.Error.WriteLine($"No set's number begins with \"{unknown}\".");
    return 2;
}

BundleFiles.WriteBricks(content);

if (withVideos && args.Length == 0)
{
    new IntroVideo().Write(Path.Combine(content, "videos/intro.webm"));
    new ConnectVideo().Write(Path.Combine(content, "videos/connect.webm"));
    new HidingVideo(isGuard: true).Write(Path.Combine(content, "videos/game-tiptoe.webm"));
    new HidingVideo(isGuard: false).Write(Path.Combine(content, "videos/game-hide-and-seek.webm"));
    new TreasureVideo().Write(Path.Combine(content, "videos/game-treasure-hunt.webm"));
    new StartVideo().Write(Path.Combine(content, "videos/game-start.webm"));
}

var isSound = true;
// Every concrete set needs a parameterless constructor and a folder of its own, as ToDictionary
// throws on a duplicate. The key must equal SetFolder.Folder exactly, or the set is treated as one
// without a model.
var sets = typeof(BuildingSet).Assembly.GetTypes().Where(type => !type.IsAbstract && type.IsSubclassOf(typeof(BuildingSet)))
    .Select(type => (BuildingSet)Activator.CreateInstance(type)!).ToDictionary(set => set.Folder);
foreach (var folder in folders)
{
    if (args.Length > 0 && !args.Any(folder.Identifier.StartsWith)) continue;
    if (sets.TryGetValue(folder.Folder, out var set)) Make(folder, set);
    else
    {
        // With null, SetPictures leaves out the model and box files and puts a second figure in
        // the model's place.
        Func<int, Drawing>? picture = folder.Type switch
        {
            "CollectibleBundle" => width => Together(folder, width),
            "Costume" => _ => Drawing.Figure("pelto", folder.Clothes),
            _ => null,
        };
        // Only a BuildingInstruction exercise asks for a path, so one in such a folder ends the
        // run with this exception. An empty plan makes a Blueprint fall back to a scene.
        new SetPictures(folder, picture, _ => throw new ArgumentException($"{folder.Identifier} has nothing to build"),
            _ => folder.Type == "Costume" ? Dressed(folder.Clothes) : []).Write();
        if (folder.Type == "CollectibleBundle")
            Recipe.Write(folder, PartsOf(folder).Select(part => (new SetFolder(part.Folder), part.Name)));
    }
}
return isSound ? 0 : 1;

void Make(SetFolder folder, BuildingSet set)
{
    // Comes first because set.Write also fills in the pieces that the pictures below draw.
    var text = set.Write() + "\n";
    folder.Write($"{set.Number}_{folder.Model(set.Name)}.xml", text);

    // Reads back the very text that was saved, so the check covers the output. Faults don't stop
    // the remaining files; they only change the exit code.
    var file = BuildingExperienceFactory.Create(new MemoryStream(Encoding.UTF8.GetBytes(text)), out _);
    var steps = file.BuildingInstructions.Sum(each => each.ChronologicalSteps.Count);
    var faults = new Checker(file, table).Check();
    Console.WriteLine(
        $"{folder.Identifier,-9} {set.Name,-12} {set.BrickCount,5} bricks {steps,4} steps {file.Bags.Numbered.Count,3} bags   " +
            $"{(faults.Count == 0 ? "sound" : $"{faults.Count} faults")}");
    foreach (var fault in faults.Take(20)) Console.WriteLine($"          {fault}");
    isSound &= faults.Count == 0;

    MiscData.Write(folder, set);
    var isTold = set.IsStory || Story.HasFilm(set);
    // Options alone also need the story file: its list of paths is then empty, but it carries the
    // choices.
    if (isTold || set.Options.Count > 0) Story.Write(folder, set);
    if (set.Options.Count > 0) ChoicePictures.Write(folder, set);
    if (!folder.IsInBundle) Recipe.Write(folder, [(folder, set.Name)]);
    BundleFiles.WritePrints(content, set);
    BundleFiles.WriteStickers(content, set, Recipe.IdOf(folder));
    Recipe.WriteCover(folder, set.Name, ModelPicture.Draw(set.Shown, 300));
    var pictures = new SetPictures(folder, width => ModelPicture.Draw(set.Shown, width),
        path => ModelPicture.Draw(set.Instructions.First(made => made.Name == path).Root.AllPieces, 150), word => PlanOf(set, word));
    pictures.Write();
    if (isTold) pictures.WriteOpening(Story.PictureOf(folder));
    if (isTold && Story.HasCard(folder)) ChoicePictures.WriteTogether(folder, set, Story.CardOf(folder));
    if (Story.HasFilm(set))
    {
        // Index 0 gives the same figure as the opening picture.
        var film = new MeadowFilm(folder, set, SetPictures.FigureOf(folder, 0));
        folder.Write(Story.CoverOf(folder), film.DrawCover());
        if (withVideos) film.Write(Path.Combine(folder.Folder, Story.FilmOf(folder)));
    }
    if (!withVideos) return;
    // Index comes before Where, so i counts all exercises and the film shows the same figure as
    // the exercise's picture. At index 3 of a number ending in 1, (3 + 49) % 3 = 1 gives varno, as
    // '1' counts as 49.
    foreach (var (i, exercise) in folder.Exercises.Index().Where(each => each.Item.GetProperty("exerciseType").GetString() == "Video"))
        new TrainingVideo(folder, set, SetPictures.FigureOf(folder, i))
            .Write(Path.Combine(folder.Folder, exercise.GetProperty("zorvAddress").GetString()!.Split('/')[^1] + ".webm"));
}

static IReadOnlyList<Drawing> Dressed(string clothes)
{
    var dressed = Drawing.Figure("pelto", clothes);
    // Both stages keep the size of the dressed drawing, so the figure isn't scaled differently
    // once it is dressed.
    return [dressed with { Text = Drawing.Figure("pelto").Text }, dressed];
}

// The stages of a sub-build, brick by brick.
static IReadOnlyList<Drawing> PlanOf(BuildingSet set, string word)
{
    if (set.Instructions.SelectMany(made => made.Root.AllSubBuilds)
        .FirstOrDefault(built => built.Title.Equals(word, StringComparison.OrdinalIgnoreCase)) is not { } found) return [];
    var whole = ModelPicture.Draw(found.AllPieces, 300);
    // Gives no more stages than pieces, so each stage adds at least one. Rounding up makes the
    // last stage complete: 10 pieces are shown as 3, 5, 8 and 10, each in the frame of the whole.
    var stages = Math.Min(found.AllPieces.Count, 4);
    return [.. Enumerable.Range(1, stages)
        .Select(stage =>
            whole with { Text = ModelPicture.Draw(found.AllPieces.Take((int)MathF.Ceiling((float)found.AllPieces.Count * stage / stages)),
                300).Text })];
}

// The order by folder fixes both the places in the bundle's picture and the order of models in its
// recipe.
IEnumerable<BuildingSet> PartsOf(SetFolder bundle) =>
    sets.Values.Where(set => Path.GetDirectoryName(set.Folder) == bundle.Folder).OrderBy(set => set.Folder);

// The models of a bundle, side by side in two rows.
Drawing Together(SetFolder bundle, int width)
{
    // Parts 0 to 3 are moved by (0, 0), (7, 0), (0, 7) and (7, 7) in the first and last
    // coordinate.
    var pieces = new List<Piece>();
    foreach (var (i, set) in PartsOf(bundle).Index())
    {
        // The bundle may be drawn before its parts have been made; this fills in their pieces and
        // drops the text.
        if (set.AllPieces.Count == 0) set.Write();
        pieces.AddRange(set.Shown.Select(piece => piece.Copy(0, Place.At(i % 2 * 7, 0, i / 2 * 7).Of(piece.Place))));
    }
    return ModelPicture.Draw(pieces, width);
}

// The compiler fills in the path of this source file, so the content is found from any working
// directory, but only while the sources stay where they were built.
static string Here([CallerFilePath] string file = "") => Path.GetDirectoryName(file)!;
