// Builds the Pond House, set 81201, and writes its instructions: dotnet run tools/pond-house.cs
//
// Places are counted in studs (x to the right, z to the front) and plates (y, up), from the lower back left corner
// of the ground. Turns are quarters from the front to the right. A sub-build stands where it ends up in the model.

using System.Globalization;
using System.Numerics;
using System.Runtime.CompilerServices;
using System.Text.Json;
using System.Xml.Linq;

// These numbers go into the file as they are: Write puts them in a brick's materials, and the
// first colour of a brick also forms the last two digits of its item number. A renumbering
// therefore changes both.
const int White = 1, Red = 2, Cream = 3, Sand = 4, Blue = 5, DarkBlue = 6, Azure = 7, Green = 8, LightGreen = 9, Yellow = 10,
    Orange = 11, Brown = 12, LightGrey = 13, Grey = 14, Black = 15, Pink = 16, ClearBlue = 17, ClearYellow = 18;
// Quarter turns. Odd ones swap a brick's width and depth in Piece.Size, and MiddleOf reads the
// same numbers as sides, so their order must stay as it is.
const int Front = 0, Right = 1, Back = 2, Left = 3;

// The path of the source file comes from the compiler, so the script finds the content folder from
// whatever directory it is run in.
var root = Path.Combine(Path.GetDirectoryName(SourceFile())!, "..");
// Maps each kind's name to its design and its size in studs and plates. A kind that is listed
// twice makes ToDictionary throw, and Put throws for one that is not listed.
var kinds = JsonDocument.Parse(File.ReadAllText(Path.Combine(root, "content/bricks.json"))).RootElement.GetProperty("bricks").EnumerateArray()
    .ToDictionary(brick => brick.GetProperty("kind").GetString()!, brick => new Kind(brick.GetProperty("design").GetInt32(),
        brick.GetProperty("studs")[0].GetInt32(), brick.GetProperty("studs")[1].GetInt32(), brick.GetProperty("plates").GetInt32()));

// All bricks of the model in the order they were made, with stickers and copies. The bags, the
// list of bricks and the final view are drawn from it, while the steps keep lists of their own.
var pieces = new List<Piece>();
// One counter for steps, sub-builds, bricks and explosions. Ids follow the order of the calls, so
// a brick inserted early shifts the ids of everything after it.
var ids = 0;
// The bag that new bricks go into, read by Put and Stick when they are called. 0 stands for bricks
// outside the numbered bags.
var bag = 0;
// The sub-build and the step now being filled. Put, Lift and the other helpers write to these two,
// so it matters when they are called.
var subBuild = new SubBuild("81201", "build-0");
var step = subBuild.AddStep("Pond House", "step-0");
// The house is itself a sub-build within step-0. Assemble puts the outer sub-build back
// afterwards, so the next line writes the whole model.
Assemble("Pond House", BuildHouse);
// The folder of the set must exist already, as WriteAllText does not create it.
File.WriteAllText(Path.Combine(root, "content/sets/81201/81201_model.xml"), Write(subBuild) + "\n");
Console.WriteLine($"{pieces.Count} bricks, {ids} ids");

// The calls run in the order of the instructions: each step collects what follows it until the
// next Step, and bag and turn hold until they are set again.
void BuildHouse()
{
    Step("Lay the ground");
    Put("Plate 8 × 8", LightGreen, 0, 0, 0); // too large for a bag

    bag = 1;
    Step("Lay the path");
    // Turned to the right, a tile of 2 × 1 takes one stud in x and two in z, so these three cover
    // x 5 to 7 and z 2 to 3.
    for (var x = 5; x < 8; x++) Put("Tile 2 × 1", LightGrey, x, 1, 2, Right);

    Step("Dig the pond");
    // Leaves the columns x = 2 and x = 4 open, which the next step fills with single bricks.
    for (var x = 1; x < 6; x += 2) Put("Tile 2 × 1", Azure, x, 1, 6, Right);
    Put("Tile 2 × 1", Azure, 4, 1, 5);

    Step("Fill the pond");
    Put("Plate 1 × 1", Azure, 2, 1, 6);
    Put("Tile 1 × 1", Azure, 2, 1, 7);
    Put("Tile 1 × 1", Azure, 4, 1, 6);
    Put("Plate 1 × 1", Azure, 4, 1, 7);
    Put("Round tile 1 × 1", Green, 2, 2, 6);
    Put("Round tile 1 × 1", Green, 4, 2, 7);

    Step("Plant the tree");
    Assemble("Tree", () =>
    {
        Step("Grow the trunk");
        Put("Round brick 1 × 1", Brown, 6, 1, 0);
        // The half studs centre the crown on the trunk: 5.5 + 1 and 6 + 0.5 are both 6.5 in x, and
        // -0.5 + 1 and 0 + 0.5 are both 0.5 in z.
        Put("Round brick 2 × 2", Green, 5.5f, 4, -0.5f);
        Step("Grow the crown");
        Put("Round brick 2 × 2", Green, 5.5f, 7, -0.5f);
        Put("Round brick 1 × 1", Green, 6, 10, 0);
    });
    // Assemble has ended, so the flower belongs to the step that plants the tree and not to the
    // tree's own last step.
    PutFlower(White, 7, 5);

    Step("Lay the floor");
    for (var x = 2; x < 4; x++)
        for (var z = 2; z < 4; z++)
            Put("Plate 1 × 1", Brown, x, 1, z);

    Step("Begin the walls");
    Put("Brick 2 × 1", Sand, 1, 1, 1, Right);
    Put("Brick 2 × 1", Sand, 1, 1, 3, Right);
    Put("Brick 2 × 1", Sand, 2, 1, 1);
    Put("Brick 2 × 1", Sand, 2, 1, 4);
    Put("Brick 1 × 1", Sand, 4, 1, 1);
    Put("Brick 1 × 1", Sand, 4, 1, 4);

    Step("Set in the door");
    Put("Door 2 × 1 × 2", Blue, 4, 1, 2, Right, DarkBlue, Yellow);
    ShowTurn("ArcArrow", new(5, 3, 4), radius: 1.6f, degrees: 80);

    bag = 2;
    Step("Stack the firewood");
    // The turn holds for the hedge and the rain barrel too, until TurnBack.
    TurnAround();
    for (var x = 1; x < 5; x++) Put("Round brick 1 × 1", Brown, x, 1, 0);
    for (var x = 1; x < 5; x++) Put("Round brick 1 × 1", Brown, x, 4, 0);
    for (var x = 1; x < 5; x++) Put("Round tile 1 × 1", Sand, x, 7, 0);

    Step("Plant the hedge");
    int[] blossoms = [White, Pink, Yellow];
    for (var z = 1; z < 4; z++)
    {
        Put("Round brick 1 × 1", Green, 0, 1, z);
        Put("Round plate 1 × 1", LightGreen, 0, 4, z);
        Put("Round plate 1 × 1", Green, 0, 5, z);
        Put("Round tile 1 × 1", blossoms[z - 1], 0, 6, z);
    }

    Step("Put up the rain barrel");
    Put("Round brick 1 × 1", Blue, 0, 1, 0);
    Put("Round brick 1 × 1", Blue, 0, 4, 0);
    Put("Round tile 1 × 1", Azure, 0, 7, 0);

    Step("Raise the back walls");
    TurnBack();
    Put("Brick 2 × 1", Cream, 1, 4, 1);
    Put("Brick 2 × 1", Cream, 3, 4, 1);
    Put("Brick 2 × 1", Cream, 1, 4, 2, Right);

    Step("Set in the stove");
    // The pieces are kept because Lift needs them, and it has to be called after Assemble so that
    // the explosion lands in the outer step.
    var stove = Assemble("Stove", () =>
    {
        Step("Build the stove");
        Put("Brick 1 × 1", Grey, 2, 2, 2);
        Put("Plate 1 × 1", Black, 2, 5, 2);
        Step("Add the pipe");
        Put("Round brick 1 × 1", Black, 2, 6, 2);
        Put("Round tile 1 × 1", Grey, 2, 9, 2);
    });
    Lift(stove, 3);

    Step("Make the bed and the table");
    Put("Plate 2 × 1", Brown, 2, 2, 3);
    Put("Tile 1 × 1", White, 2, 3, 3);
    Put("Tile 1 × 1", Red, 3, 3, 3);
    Put("Round plate 1 × 1", White, 3, 2, 2);
    Put("Round tile 1 × 1", Yellow, 3, 3, 2);

    Step("Set in the window");
    Put("Brick 1 × 1", Cream, 1, 4, 4);
    Put("Brick 1 × 1", Cream, 4, 4, 4);
    Put("Window 2 × 1 × 2", DarkBlue, 2, 4, 4, Front, ClearBlue);

    Step("Finish the walls");
    // Kept for the sticker, which takes its place and its part reference from this brick.
    var lintel = Put("Brick 4 × 1", Cream, 4, 7, 1, Right);
    Put("Brick 2 × 1", Cream, 1, 7, 1, Right);
    Put("Brick 2 × 1", Cream, 2, 7, 1);
    Put("Brick 2 × 1", Cream, 1, 7, 3, Right);

    Step("Put the fish above the door");
    Stick("81201_1", lintel, Right);
    // Must match the uuid of the camera that Write puts into the file.
    step.Attributes.Add(new("cameraRef", "camera-door"));

    Step("Lay the beams");
    step.Attributes.Add(new("cameraType", "Standard"));
    Put("Plate 4 × 1", White, 1, 10, 1, Right);
    Put("Plate 4 × 1", White, 4, 10, 1, Right);
    Put("Plate 2 × 1", White, 2, 10, 1);
    Put("Plate 2 × 1", White, 2, 10, 4);

    Step("Lower the roof");
    var roof = Assemble("Roof", () =>
    {
        Step("Take the roof");
        Put("Plate 6 × 6", Red, 0, 11, 0);
        Step("Hang the lamp below it");
        // The lamp is built downwards: the plate's top is at 10 + 1 = 11, the underside of the
        // roof, and the brick below it reaches from 7 to 10.
        Put("Round plate 1 × 1", White, 3, 10, 2);
        Put("Round brick 1 × 1", ClearYellow, 3, 7, 2);
    });
    Lift(roof, 3);

    bag = 3;
    Step("Raise the roof");
    Put("Brick 4 × 2", Red, 1, 12, 1, Right);
    Put("Brick 4 × 2", Red, 3, 12, 1, Right);
    Put("Brick 2 × 2", Red, 2, 15, 2);
    Put("Brick 1 × 1", Cream, 1, 15, 4);
    Put("Round plate 1 × 1", Yellow, 5, 12, 0);
    Put("Round plate 1 × 1", Yellow, 0, 12, 5);
    Put("Round plate 1 × 1", Yellow, 5, 12, 5);

    Step("Tile the front eaves");
    // With at = 1 and 3, two slopes of two studs each cover 1 to 4 without a gap and leave the
    // corners 0 and 5 free.
    for (var at = 1; at < 5; at += 2) Put("Slope 2 × 1", Red, 5, 12, at, Right);
    for (var at = 1; at < 5; at += 2) Put("Slope 2 × 1", Red, at, 12, 5, Front);

    Step("Tile the back eaves");
    TurnAround();
    for (var at = 1; at < 5; at += 2) Put("Slope 2 × 1", Red, 0, 12, at, Left);
    for (var at = 1; at < 5; at += 2) Put("Slope 2 × 1", Red, at, 12, 0, Back);
    Put("Round plate 1 × 1", Yellow, 0, 12, 0);

    Step("Tile the top");
    TurnBack();
    Put("Slope 2 × 1", Red, 4, 15, 2, Right);
    Put("Slope 2 × 1", Red, 2, 15, 4, Front);
    Put("Slope 2 × 1", Red, 1, 15, 2, Left);
    Put("Slope 2 × 1", Red, 2, 15, 1, Back);

    Step("Finish the chimney");
    Put("Brick 1 × 1", Cream, 1, 18, 4);
    Put("Round plate 1 × 1", Grey, 1, 21, 4);
    Put("Round plate 1 × 1", White, 1, 22, 4);
    Put("Round tile 1 × 1", White, 1, 23, 4);
    Put("Round tile 1 × 1", Red, 1, 15, 1);
    Put("Round tile 1 × 1", Red, 4, 15, 1);
    Put("Round tile 1 × 1", Red, 4, 15, 4);

    Step("Light the corners of the roof");
    // Stands on the four yellow plates at height 12. The one at the corner 0, 0 comes with the
    // back eaves, so this step has to follow them.
    for (var x = 0; x < 6; x += 5)
        for (var z = 0; z < 6; z += 5)
            Put("Round tile 1 × 1", ClearYellow, x, 13, z);

    Step("Set up the weather vane");
    var vane = Assemble("Weather vane", () =>
    {
        Step("Build the vane");
        Put("Round plate 1 × 1", Grey, 3, 18, 3);
        Put("Round brick 1 × 1", LightGrey, 3, 19, 3);
        Put("Plate 3 × 1", Orange, 2, 22, 3);
        Put("Round plate 1 × 1", Yellow, 4, 23, 3);
        Put("Tile 1 × 1", Orange, 2, 23, 3);
    });
    Lift(vane, 3);
    // The middle of the vane's post: it fills one stud from 3, and three plates from 19, which
    // gives 3.5, 20.5 and 3.5.
    ShowTurn("BarrelArrow", new(3.5f, 20.5f, 3.5f), radius: 1.2f, degrees: 270);

    Step("Light the garden");
    var lantern = Assemble("Lantern", () =>
    {
        Step("Build the post");
        Put("Round plate 1 × 1", Grey, 7, 1, 4);
        Put("Round brick 1 × 1", White, 7, 2, 4);
        Step("Add the lamp");
        Put("Round plate 1 × 1", ClearYellow, 7, 5, 4);
        Put("Round tile 1 × 1", Grey, 7, 6, 4);
    });
    // The lantern stands at z = 4, so its copy stands at z = 7.
    BuildAgain(lantern, 0, 3);

    Step("Let the duck walk");
    // Set while Assemble runs the build, and declared out here so that the last step can still put
    // a sticker on it.
    Piece? body = null;
    var duck = Assemble("Duck", () =>
    {
        Step("Build the duck");
        Put("Plate 2 × 1", Orange, 6, 1, 6, Right);
        body = Put("Brick 2 × 1", White, 6, 2, 6, Right);
        Put("Plate 2 × 1", Orange, 6, 5, 7, Right); // its beak
        Put("Brick 1 × 1", White, 6, 6, 7);
        Put("Round tile 1 × 1", White, 6, 5, 6);
    });
    Lift(duck, 2);
    ShowWay(new(7.5f, 1.2f, 9), length: 1.6f);

    Step("Plant the flowers");
    PutFlower(Yellow, 0, 6);
    PutFlower(Pink, 0, 7);
    PutFlower(Yellow, 6, 4);
    PutFlower(Red, 6, 5);
    PutFlower(Pink, 7, 6);

    Step("Give the duck its heart");
    Stick("81201_2", body!, Right);
    // Has to come last, as it frames the bricks that exist when it is called.
    EndOnHigh();
}

void PutFlower(int colour, int x, int z)
{
    Put("Round plate 1 × 1", Green, x, 1, z);
    Put("Round plate 1 × 1", colour, x, 2, z);
}

// Opens a step in the current sub-build; whatever is put from here on goes into it.
void Step(string name) => step = subBuild.AddStep(name, $"step-{++ids}");

// The corner is the lower back left one after the turn. Further colours are for bricks of several
// materials, such as the door with 5, 6 and 10.
Piece Put(string kind, int colour, float x, float y, float z, int turn = Front, params int[] furtherColours) =>
    Add(new(++ids, kinds[kind], [colour, .. furtherColours], new(x, y, z), turn, bag));

Piece Add(Piece piece)
{
    pieces.Add(piece);
    step.Pieces.Add(piece);
    return piece;
}

// A step builds a sub-build first, then uses it.
List<Piece> Assemble(string name, Action build)
{
    // Remembers where the outer build was, so that sub-builds can be nested.
    var (outer, user) = (subBuild, step);
    var built = subBuild = new SubBuild(name, $"build-{++ids}");
    // The build must open a step before it puts anything, because step still points to the outer
    // one until then.
    build();
    (subBuild, step) = (outer, user);
    // Runs after the outer step is back, so the sub-build is hung into the step that uses it.
    step.SubBuilds.Add(built);
    return built.AllPieces;
}

// Copies the pieces of the step's latest sub-build, so it must follow Assemble within the same
// step, with the list that Assemble returned.
void BuildAgain(List<Piece> originals, int right, int forward)
{
    var copy = new XElement("MultiBuild", new XAttribute("name", "Copy"), new XAttribute("masterSubBuildRef", step.SubBuilds[^1].Id));
    foreach (var original in originals)
    {
        // Colours, turn and bag are the original's; the new id also gives the copy a name of its
        // own. It goes to Copies rather than Pieces, since the MultiBuild element lists it instead
        // of an In element.
        var piece = original with { Id = ++ids, Corner = original.Corner + new Vector3(right, 0, forward) };
        pieces.Add(piece);
        step.Copies.Add(piece);
        copy.Add(new XElement("MultiBuildBrick", new XAttribute("actualBrickRef", piece.Name), new XAttribute("originalBrickRef", original.Name)));
    }
    step.Children.Add(copy);
}

// A sticker has no size, so its corner is the very point in the middle of the side below. It has
// no colours either, which Piece.Write allows for pieces with an image.
void Stick(string image, Piece below, int side) =>
    Add(new(++ids, new(900201, 0, 0, 0), [], below.MiddleOf(side), side, bag) { Image = image, Below = below });

// The height is in the file's units and not in plates: 3 is as long as 3.75 studs. The list must
// not be empty, as the arrow hangs on its first piece.
void Lift(List<Piece> lifted, float height)
{
    var explosion = new XElement("Explode", new XAttribute("uuid", $"explosion-{++ids}"), new XAttribute("name", step.Name),
        new XAttribute("explosionPosition", Text(0, height, 0)));
    explosion.Add(lifted.Select(piece => new XElement("Part", new XAttribute("partRef", $"part-{piece.Id}"))));
    explosion.Add(new XElement("Arrow", new XAttribute("boneRef", $"bone-{lifted[0].Id}"),
        new XAttribute("headTangent", "0,1,0"), new XAttribute("tailTangent", "0,-1,0")));
    step.Children.Add(explosion);
}

void ShowTurn(string kind, Vector3 place, float radius, float degrees) => ShowFunction(kind, place,
    new XAttribute("radius", radius), new XAttribute("sweepAngle", degrees));

void ShowWay(Vector3 place, float length) => ShowFunction("StraightArrow", place, new XAttribute("length", length));

// The place is given in studs and plates and converted here, but the measures go into the file
// unchanged.
void ShowFunction(string kind, Vector3 place, params XAttribute[] measures) => step.Children.Add(new XElement("FunctionArrows",
    new XElement(kind, new XAttribute("position", Place.InFile(place)), new XAttribute("widthScale", 0.5f), new XAttribute("color", 2), measures)));

// Later steps keep the turn of the one before.
void TurnAround() => step.Attributes.Add(new("rotation", "0,180,0"));
// SubBuild.Write compares with exactly this text to tell that the model is no longer turned.
void TurnBack() => step.Attributes.Add(new("rotation", "0,0,0"));

void EndOnHigh() => step.Children.Add(new XElement("EndOnHighView", new XAttribute("uuid", "view-end"), new XAttribute("name", "Done"),
    new XAttribute("visibleFitting", new Bounds(pieces).InFile(turned: false))));

XElement Write(SubBuild model)
{
    var bags = new XElement("Bags");
    // False sorts before true, so the numbered bags come first in rising order and the loose one
    // last.
    foreach (var contents in pieces.GroupBy(piece => piece.Bag).OrderBy(contents => contents.Key == 0).ThenBy(contents => contents.Key))
        bags.Add(new XElement(contents.Key == 0 ? "LooseBag" : "NumberedBag", new XAttribute("uuid", $"bag-{contents.Key}"),
            contents.Key == 0 ? null : new XAttribute("name", contents.Key), contents.Select(piece => piece.Reference("Brick"))));

    // Gives the direction of view alone, as the quaternion ignores the matrix's position. The
    // place itself is written below as text. The file's x axis runs to the left, so -12 is on the
    // right, at the door's side.
    var atDoor = Matrix4x4.CreateWorld(new(-12, 3, 0), new(1, -0.1f, 0), Vector3.UnitY);
    var look = Quaternion.CreateFromRotationMatrix(atDoor);
    return new("QBXF", new XAttribute("versionMajor", 9), new XAttribute("versionMinor", 0), new XAttribute("name", "Pond House"),
        new XElement("Cameras", new XElement("Camera", new XAttribute("uuid", "camera-door"), new XAttribute("name", "Door"),
            new XAttribute("fieldOfView", 25.36f), new XAttribute("distance", 12), new XAttribute("position", "-12,3,0"),
            new XAttribute("rotation", Text(look.X, look.Y, look.Z, look.W)))),
        new XElement("Bricks", pieces.Select(piece => piece.Write())),
        bags,
        new XElement("BuildingInstructions", new XElement("BuildingInstruction", new XAttribute("uuid", "instruction"),
            new XAttribute("name", "Pond House"), model.Write("Steps"))));
}

// Adding zero turns a rounded -0 into 0, which would otherwise be written as "-0".
static string Text(params float[] numbers) =>
    string.Join(',', numbers.Select(number => (MathF.Round(number, 5) + 0f).ToString(CultureInfo.InvariantCulture)));

static string SourceFile([CallerFilePath] string path = "") => path;

record Kind(int Design, int Width, int Depth, int Plates);

static class Place
{
    public const float Stud = 0.8f, Plate = 0.32f;

    // The file's origin is the middle of the ground's lower face, and its x axis points the other way.
    public static Vector3 ToFile(Vector3 place) => new((4 - place.X) * Stud, place.Y * Plate, (place.Z - 4) * Stud);

    /// <summary>
    /// The ground's lower back left corner, 0, 0, 0, becomes "3.2,0,-3.2".
    /// </summary>
    public static string InFile(Vector3 place) => Text(ToFile(place));

    public static string Text(Vector3 v) => FormattableString.Invariant($"{MathF.Round(v.X, 3) + 0f},{MathF.Round(v.Y, 3) + 0f},{MathF.Round(v.Z, 3) + 0f}");
}

record Piece(int Id, Kind Kind, int[] Colours, Vector3 Corner, int Turn, int Bag)
{
    public string? Image { get; init; }
    public Piece? Below { get; init; }
    public string Name => $"brick-{Id}";
    /// <summary>
    /// The size as it lies in the model: a brick of 4 × 1 turned to the right measures 1 in x and 4
    /// in z.
    /// </summary>
    public Vector3 Size => Turn % 2 == 0 ? new(Kind.Width, Kind.Plates, Kind.Depth) : new(Kind.Depth, Kind.Plates, Kind.Width);

    /// <summary>
    /// For the lintel at 4, 7, 1, with a size of 1, 3, 4, the right side gives 4.5, 8.5, 3 plus
    /// half a stud outwards: 5, 8.5, 3.
    /// </summary>
    public Vector3 MiddleOf(int side)
    {
        Vector3 outwards = side switch { 0 => new(0, 0, 1), 1 => new(1, 0, 0), 2 => new(0, 0, -1), _ => new(-1, 0, 0) };
        return Corner + Size / 2 + outwards * Size / 2;
    }

    public XElement Reference(string element) => new(element, new XAttribute("brickRef", Name));

    public XElement Write()
    {
        var design = new XAttribute("designID", $"{Kind.Design};1");
        var part = new XElement("Part", new XAttribute("uuid", $"part-{Id}"), design);
        if (Image is null) part.Add(new XAttribute("materials", string.Join(',', Colours.Select(colour => $"{colour}:ShinyPlastic"))));
        else
            part.Add(new XAttribute("partType", "Sticker"), new XAttribute("stickerSheetId", "81201;1"), new XAttribute("decoration", $"{Image}:Front"),
                new XElement("Sticker", new XAttribute("anchor", "0,0"), new XAttribute("stuckToPartRef", $"part-{Below!.Id}")));
        // The bone sits in the middle of the lower face, in the footprint after the turn. The
        // path's tile at 5, 1, 2 has it at 5.5, 1, 3, written as "-1.2,0.32,-0.8".
        var bone = new XElement("Bone", new XAttribute("uuid", $"bone-{Id}"),
            new XAttribute("position", Place.InFile(Corner + new Vector3(Size.X / 2, 0, Size.Z / 2))));
        // Quaternions about the upright axis: -90, 180 and 90 degrees. Front needs none.
        if (Turn > 0) bone.Add(new XAttribute("rotation", Turn switch { 1 => "0,-0.70710677,0,0.70710677", 2 => "0,1,0,0", _ => "0,0.70710677,0,0.70710677" }));
        part.Add(bone);
        // A design 3004 in Blue would give 300405. For a sticker the last character of the image's
        // name takes the colour's place, so it has to differ between stickers.
        var item = Image is null ? $"{Kind.Design}{Colours[0]:00}" : $"{Kind.Design}{Image[^1]}";
        return new("Brick", new XAttribute("uuid", Name), design, new XAttribute("itemNos", item), part);
    }
}

class Bounds
{
    /// <summary>
    /// Starts inside out, so that the first piece sets both corners. Without any piece it stays
    /// that way, so there must be at least one.
    /// </summary>
    private readonly Vector3 low = new(float.MaxValue), high = new(float.MinValue);

    public Bounds(IEnumerable<Piece> pieces)
    {
        foreach (var piece in pieces)
        {
            // The x axis is reversed in the file, so the lowest x comes from the brick's right
            // edge: one stud at 5 reaches from -1.6 to -0.8.
            low = Vector3.Min(low, Place.ToFile(piece.Corner + new Vector3(piece.Size.X, 0, 0)));
            high = Vector3.Max(high, Place.ToFile(piece.Corner + piece.Size with { X = 0 }));
        }
    }

    public Vector3 Middle => (low + high) / 2;

    // The camera frames the two corners that are given: those that are furthest apart on the screen, along its shorter side.
    public string InFile(bool turned)
    {
        // Half a turn negates x and z, which makes the old highest corner the new lowest one; y
        // stays.
        var (a, b) = turned ? (new Vector3(-high.X, low.Y, -high.Z), new Vector3(-low.X, high.Y, -low.Z)) : (low, high);
        var size = b - a;
        var across = 0.82f * size.X + 0.57f * size.Z;
        var upwards = 0.33f * size.X + 0.82f * size.Y + 0.47f * size.Z;
        // Takes the other diagonal of the ground plan when the box is at least as wide on the
        // screen as it is high. The ground, 6.4 × 0.32 × 6.4, is about 8.9 across and 5.4 upwards,
        // so its z values are swapped.
        if (upwards <= across) (a.Z, b.Z) = (b.Z, a.Z);
        return $"{Place.Text(a)},{Place.Text(b)}";
    }
}

class Step(string name, string id)
{
    public string Name => name;
    public List<Piece> Pieces { get; } = [];
    public List<Piece> Copies { get; } = [];
    public List<SubBuild> SubBuilds { get; } = [];
    /// <summary>
    /// Added to the attributes that Write sets itself. A name that occurs twice on a step makes the
    /// XElement throw.
    /// </summary>
    public List<XAttribute> Attributes { get; } = [];
    public List<XElement> Children { get; } = [];

    /// <summary>
    /// Includes nested sub-builds at any depth, through SubBuild.AllPieces, and is gathered anew at
    /// each call.
    /// </summary>
    public IEnumerable<Piece> AllPieces => [.. SubBuilds.SelectMany(built => built.AllPieces), .. Pieces, .. Copies];

    /// <summary>
    /// The bounds differ in reach: all spans the finished sub-build, so its steps share one focus
    /// point, visible what stands after this step, and inBricksFitting what the step adds.
    /// </summary>
    public XElement Write(Bounds all, Bounds visible, bool turned)
    {
        var view = new XElement("Step", new XAttribute("uuid", id), new XAttribute("name", name),
            new XAttribute("cameraFocusPoint", Place.Text(all.Middle)), new XAttribute("cameraDistance", 40));
        view.Add(new XAttribute("inBricksFitting", new Bounds(AllPieces).InFile(turned)),
            new XAttribute("visibleFitting", visible.InFile(turned)), new XAttribute("subBuildFitting", all.InFile(turned)), Attributes);
        view.Add(Pieces.Select(piece => piece.Reference("In")), SubBuilds.Select(built => built.Write("SubBuild")), Children);
        return view;
    }
}

class SubBuild(string name, string id)
{
    private readonly List<Step> steps = [];

    public string Id => id;
    public List<Piece> AllPieces => [.. steps.SelectMany(step => step.AllPieces)];

    public Step AddStep(string name, string id)
    {
        // These are the step's name and id, which hide the sub-build's own here.
        steps.Add(new(name, id));
        return steps[^1];
    }

    public XElement Write(string element)
    {
        var all = new Bounds(AllPieces);
        var written = new XElement(element, new XAttribute("uuid", id), new XAttribute("name", name),
            new XAttribute("cameraType", "Standard"), new XAttribute("cameraFocusPoint", Place.Text(all.Middle)),
            new XAttribute("cameraDistance", 40), new XAttribute("visibleFitting", all.InFile(turned: false)));
        // Starts empty for each sub-build, so its steps frame its own pieces and not the model
        // around it.
        var visible = new List<Piece>();
        var turned = false;
        foreach (var step in steps)
        {
            visible.AddRange(step.AllPieces);
            // Read before the step is written, so a turn counts from its own step on; a step
            // without one keeps the last.
            if (step.Attributes.Find(attribute => attribute.Name == "rotation") is { } rotation) turned = rotation.Value != "0,0,0";
            written.Add(step.Write(all, new(visible), turned));
        }
        return written;
    }
}
