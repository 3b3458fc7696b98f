using System.Numerics;
using System.Runtime.CompilerServices;
using System.Xml.Linq;

namespace Sets;

/// <summary>A set, written as the program that builds it.
///
/// Places are counted in studs (x, z) and plates (y, up) from a corner of the ground. The standard camera looks from the
/// opposite corner: x runs towards its left, z towards its right, and it sees the sides Right (greater x) and Front
/// (greater z). Turns are quarters from Front to Right. A sub-build stands where it ends up in the model.</summary>
/// <param name="file">The source file of the set, in a folder named after the set's number.</param>
internal abstract class BuildingSet(string name, int width = 8, int depth = 8, [CallerFilePath] string file = "")
{
    protected const int White = 1, Red = 2, Cream = 3, Sand = 4, Blue = 5, DarkBlue = 6, Azure = 7, Green = 8, LightGreen = 9, Yellow = 10,
        Orange = 11, Brown = 12, LightGrey = 13, Grey = 14, Black = 15, Pink = 16, ClearBlue = 17, ClearYellow = 18,
        Purple = 19, Lilac = 20,
        Night = 21, Ice = 22, DarkGreen = 23, Chalk = 24, Steel = 25, BrushedSteel = 26, DarkSteel = 27, Glitter = 28, Opal = 29,
        Rubber = 30,
        Copper = 31, Gold = 297, Glow = 329, Silver = 336;
    public const string ChoiceNode = "choice";
    protected const int Front = 0, Right = 1, Back = 2, Left = 3;

    /// <summary>Colours of the arrows that show what moves. Yellow ones are seen on green bricks too.</summary>
    protected const int GreenArrow = 2, YellowArrow = 4;

    private readonly List<Piece> pieces = [];
    private readonly List<(string Id, string Name, SubBuild Root)> instructions = [];
    private readonly List<XElement> cameras = [], ranges = [], graph = [];
    private readonly Dictionary<string, int> titles = [];
    private int ids;
    private SubBuild subBuild = null!;
    private Step step = null!;
    private View view = null!;
    private Place frame = Place.Here;

    /// <summary>The bag from which the next bricks come; 0 for bricks that are too large for one.</summary>
    protected int Bag { get; set; }

    public string Folder { get; } = Path.GetDirectoryName(file)!;
    public string Number => SetFolder.NumberOf(Folder);
    public string Sheet => SetFolder.SheetOf(Folder);
    public string Name => name;
    public int BrickCount => pieces.Count;

    public IReadOnlyList<(string Id, string Name, SubBuild Root)> Instructions => instructions;

    /// <summary>The bricks that the pictures of the set show.</summary>
    public virtual IReadOnlyList<Piece> Shown => instructions[^1].Root.AllPieces;

    /// <summary>The instructions from which the builder chooses at the end of the first one.</summary>
    public IReadOnlyList<string> Options { get; private set; } = [];

    /// <summary>Whether pictures and the opening of bags are told as a story between the steps.</summary>
    public virtual bool IsStory => false;

    protected virtual void Build() { }

    /// <summary>Writes the set's instructions and their order. Most sets have one instruction, which <see cref="Build"/> writes.</summary>
    protected virtual void Plan() => Instruct(name, () =>
    {
        // Without a graph, each sub-build that the very first step mounts is a path of the app.
        view = step = subBuild.AddStep(name, "step-0");
        Assemble(name, Build);
    });

    public XElement Write()
    {
        Place.Middle = new(width * Place.Stud / 2, 0, depth * Place.Stud / 2);
        Plan();
        var bags = new XElement("Bags");
        foreach (var contents in pieces.GroupBy(piece => piece.Bag).OrderBy(contents => contents.Key == 0).ThenBy(contents => contents.Key))
            bags.Add(new XElement(contents.Key == 0 ? "LooseBag" : "NumberedBag", new XAttribute("uuid", $"bag-{contents.Key}"),
                contents.Key == 0 ? null : new XAttribute("name", contents.Key), contents.Select(piece => piece.Reference("Brick"))));
        return new("QBXF", new XAttribute("versionMajor", 9), new XAttribute("versionMinor", 0), new XAttribute("name", name),
            cameras.Count > 0 ? new XElement("Cameras", cameras) : null,
            new XElement("Bricks", pieces.Select(piece => piece.Write(Sheet))),
            bags,
            new XElement("BuildingInstructions", instructions.Select((made, i) => new XElement("BuildingInstruction",
                new XAttribute("uuid", made.Id), new XAttribute("name", made.Name), made.Root.Write("Steps"),
                i == 0 && ranges.Count > 0 ? new XElement("VisibilityRanges", ranges) : null))),
            graph.Count > 0 ? new XElement("BIGraph",
                new XElement("GraphNode", new XAttribute("uuid", "graph"), new XAttribute("name", name), graph)) : null);
    }

    // ---- Instructions

    protected string Instruct(string title, Action build)
    {
        var id = instructions.Count == 0 ? "instruction" : $"instruction-{instructions.Count}";
        subBuild = new(title, instructions.Count == 0 ? "build-0" : $"build-{++ids}");
        instructions.Add((id, title, subBuild));
        build();
        return id;
    }

    /// <summary>After the first instruction, the builder chooses one of the others.</summary>
    protected void Choose(string first, string title, params string[] options)
    {
        Options = options;
        graph.AddRange([Node(first), new(nameof(ChoiceNode), new XAttribute("uuid", ChoiceNode), new XAttribute("name", title),
            options.Select(Node)), Follows(first, ChoiceNode)]);
    }

    /// <summary>Adds an instruction that needs no other one before it.</summary>
    protected void Offer(string instruction) => graph.Add(Node(instruction));

    /// <summary>Adds instructions that friends can follow side by side, and the one that completes them all.</summary>
    protected void Share(string last, params string[] sideBySide)
    {
        graph.AddRange([.. sideBySide.Select(Node), Node(last)]);
        foreach (var each in sideBySide) graph.Add(Follows(each, $"node-{last}"));
    }

    public static string NodeOf(string instruction) => $"node-{instruction}";

    private static XElement Node(string instruction) =>
        new("BINode", new XAttribute("uuid", NodeOf(instruction)), new XAttribute("buildingInstructionRef", instruction));

    private static XElement Follows(string instruction, string next) =>
        new("Dependency", new XAttribute("predecessorRef", $"node-{instruction}"), new XAttribute("successorRef", next));

    // ---- Steps and bricks

    /// <summary>Begins a step. Steps are found by their titles, so a title that is used again gets a number.</summary>
    protected Step Step(string title)
    {
        var uses = titles[title] = titles.GetValueOrDefault(title) + 1;
        view = step = subBuild.AddStep(uses == 1 ? title : $"{title} {uses}", $"step-{++ids}");
        step.Bag = Bag;
        return step;
    }

    protected Piece Put(string kind, int colour, float x, float y, float z, int turn = Front, params int[] furtherColours)
    {
        var found = Kind.Find(kind);
        var (wide, deep) = turn % 2 == 0 ? (found.Width, found.Depth) : (found.Depth, found.Width);
        return Add(found, [colour, .. furtherColours], Place.At(x + wide / 2f, y, z + deep / 2f, turn * 90));
    }

    /// <summary>Puts bricks in a row, each next to the one before it.</summary>
    protected void Row(string kind, int colour, float x, float y, float z, int count, int turn = Front)
    {
        var length = Kind.Find(kind).Width;
        for (var i = 0; i < count; i++) Put(kind, colour, turn % 2 == 0 ? x + i * length : x, y, turn % 2 == 0 ? z : z + i * length, turn);
    }

    /// <summary>
    /// Turns the bricks that <paramref name="put"/> adds about the middle of a stud, as bricks on a single knob can be turned.
    /// </summary>
    protected void Twist(float x, float z, float degrees, Action put)
    {
        var straight = frame;
        frame = frame.Of(Around(x + 0.5f, z + 0.5f, degrees));
        put();
        frame = straight;
    }

    /// <summary>Prints the same picture on all printable surfaces of the brick.</summary>
    protected static Piece Print(string image, Piece piece)
    {
        foreach (var surface in piece.Kind.Prints) piece.Prints[surface] = image;
        return piece;
    }

    /// <summary>Hangs a rope between two knobs, which may be of different heights; places are given as for other bricks.</summary>
    protected Piece Tie(int colour, Vector3 from, Vector3 to)
    {
        var kind = Kind.Find("Rope 4");
        var bones = Rope.Hang(Place.InLength(from.X + 0.5f, from.Y, from.Z + 0.5f), Place.InLength(to.X + 0.5f, to.Y, to.Z + 0.5f));
        return Add(new Piece(++ids, kind, [colour], frame.Of(bones[0]), Bag) { Bones = [.. bones.Select(frame.Of)] });
    }

    /// <param name="side">The side of the brick below, in its place on the model.</param>
    protected Piece Stick(string image, Piece below, int side) =>
        Add(Kind.Sticker, [], below.Place.Of(below.MiddleOf(side)), image, below);

    private Piece Add(Kind kind, int[] colours, Place place, string? image = null, Piece? below = null) =>
        Add(new Piece(++ids, kind, colours, below is null ? frame.Of(place) : place, Bag) { Image = image, Below = below });

    private Piece Add(Piece piece)
    {
        pieces.Add(piece);
        step.Pieces.Add(piece);
        return piece;
    }

    /// <summary>Begins with the bricks that another instruction has built.</summary>
    protected void Take(IEnumerable<Piece> built)
    {
        step.Pieces.AddRange(built);
        Behave("noEOP");
    }

    public IReadOnlyList<Piece> AllPieces => [.. pieces];

    // ---- Sub-builds

    /// <summary>Adds a step that builds a sub-build first and then mounts it.</summary>
    /// <param name="at">The place of the sub-build's corner on the model; places within the sub-build are counted from there.</param>
    protected SubBuild Assemble(string title, Action build, Place? at = null)
    {
        var (outer, user, outside) = (subBuild, step, frame);
        var built = subBuild = new SubBuild(title, $"build-{++ids}");
        if (at is { } there) frame = frame.Of(there);
        if (!frame.IsStraight) built.Frame = frame;
        build();
        subBuild = outer;
        step = user;
        view = user;
        frame = outside;
        step.SubBuilds.Add(built);
        return built;
    }

    /// <summary>Adds another copy of a sub-build to this step.</summary>
    protected SubBuild Again(SubBuild master, float right, float forward, float up = 0) => Again(master, Place.At(right, up, forward));

    protected SubBuild Again(SubBuild master, Place move)
    {
        var copy = new SubBuild(master.Title, master.Id);
        copy.AddStep("", "");
        var inModel = frame.Of(move).Of(frame.Inverse);
        var element = new XElement("MultiBuild", new XAttribute("name", $"{master.Title} {master.Copies.Count + 2}"),
            new XAttribute("masterSubBuildRef", master.Id));
        foreach (var original in master.AllPieces)
        {
            var piece = original.Copy(++ids, inModel.Of(original.Place));
            pieces.Add(piece);
            copy.Steps[0].Pieces.Add(piece);
            element.Add(new XElement("MultiBuildBrick", new XAttribute("actualBrickRef", piece.Name),
                new XAttribute("originalBrickRef", original.Name)));
        }
        master.Copies.Add((copy, element));
        return copy;
    }

    /// <summary>The place of a sub-build on a knob that sticks out of a side: its corner lies on the knob, its upper side looks
    /// outwards, and it is turned about the knob.</summary>
    protected static Place OnSide(float x, float y, float z, int side, float degrees = 0)
    {
        var outwards = Place.Outwards(side);
        var tip = Quaternion.CreateFromAxisAngle(Vector3.Normalize(Vector3.Cross(Vector3.UnitY, outwards)), MathF.PI / 2);
        return new(Place.InLength(x, y, z), tip * Place.Around(Vector3.UnitY, degrees));
    }

    /// <summary>A turn about a vertical axis through a place.</summary>
    protected static Place Around(float x, float z, float degrees)
    {
        var (middle, turn) = (Place.InLength(x, 0, z), Place.Around(Vector3.UnitY, degrees));
        return new(middle - Vector3.Transform(middle, turn), turn);
    }

    /// <summary>Shows the set's film before this step.</summary>
    protected void ShowFilm() => step.HasFilm = true;

    // ---- How a step is shown

    /// <summary>Shows the bricks above their place, with an arrow below each of the named bricks, or else below the first one.</summary>
    protected Explosion Lift(SubBuild lifted, float height, params Piece[] arrows) => Pull(lifted.AllPieces, new(0, height, 0), arrows);

    protected Explosion Lift(IEnumerable<Piece> lifted, float height, params Piece[] arrows) => Pull(lifted, new(0, height, 0), arrows);

    /// <param name="way">The movement in centimetres.</param>
    protected Explosion Pull(IEnumerable<Piece> pulled, Vector3 way, params Piece[] arrows)
    {
        var made = new Explosion($"explosion-{++ids}", step.Title, [.. pulled], way, arrows);
        view.Explosions.Add(made);
        return made;
    }

    /// <summary>Moves some of the bricks of an already moved group further.</summary>
    protected void PullWithin(Explosion outer, IEnumerable<Piece> pulled, Vector3 way, params Piece[] arrows)
    {
        var inner = new Explosion($"explosion-{++ids}", step.Title, [.. pulled], way, arrows);
        outer.Parts.RemoveAll(inner.Parts.Contains);
        outer.Nested.Add(inner);
    }

    /// <summary>Shows bricks in a wrong place, or in another place that is also allowed.</summary>
    protected void Misplace(SubBuild moved, Place move) => Misplace(moved.AllPieces, move);

    protected void Misplace(IEnumerable<Piece> moved, Place move) =>
        view.Explosions.Add(new($"explosion-{++ids}", view.Title, [.. moved], default, null) { Move = frame.Of(move).Of(frame.Inverse) });

    /// <summary>Shows a brick as if it had been put into another place.</summary>
    protected void PutElsewhere(Piece piece, float x, float y, float z, int turn = Front)
    {
        var (wide, deep) = turn % 2 == 0 ? (piece.Kind.Width, piece.Kind.Depth) : (piece.Kind.Depth, piece.Kind.Width);
        var there = frame.Of(Place.At(x + wide / 2f, y, z + deep / 2f, turn * 90));
        view.Explosions.Add(new($"explosion-{++ids}", view.Title, [piece], default, null) { Move = there.Of(piece.Place.Inverse) });
    }

    /// <summary>Shows a dashed line that tells where a brick belongs.</summary>
    protected void Line(params Vector3[] places) =>
        step.Lines.Add([.. places.Select(InScene)]);

    /// <summary>Shows a window with the places from another side, and a ring around each of them.</summary>
    /// <param name="towards">The direction of the view: 0 towards the front, 90 towards Right.</param>
    /// <param name="distance">In centimetres.</param>
    /// <param name="window">The window's upper left corner, as a fraction of the screen from the bottom left; the window must not
    /// cover the step's new bricks.</param>
    protected void LookCloser(float towards, float down, float distance, Vector2 window, params Vector3[] places)
    {
        Vector3[] seen = [.. places.Select(InScene)];
        var target = seen.Aggregate(Vector3.Add) / seen.Length;
        var way = Vector3.Transform(Vector3.UnitZ, Quaternion.CreateFromYawPitchRoll(towards * MathF.PI / 180, down * MathF.PI / 180, 0));
        step.CloserLook = new(target - way * distance, target, window, seen);
    }

    private Vector3 InScene(Vector3 place) => frame.Apply(Place.InLength(place.X, place.Y, place.Z)) - Place.Middle;

    /// <summary>Shows a brick in another shape, such as a door that stands open.</summary>
    protected void Swap(Piece piece, string kind) =>
        view.Explosions.Add(new($"explosion-{++ids}", view.Title, [piece], default, null) { Variant = Kind.Find(kind) });

    /// <summary>Shows how a new door opens. The arrow begins a little before the handle, which stays visible.</summary>
    /// <param name="hinge">A place on the edge opposite the handle.</param>
    /// <param name="side">The side of the house with the door.</param>
    protected void ShowOpening(Vector3 hinge, int side) =>
        ShowTurn("ArcArrow", hinge, radius: 1.6f, degrees: -65, from: side == Front ? 255 : 165, color: YellowArrow);

    /// <summary>Shows an arrow around a vertical axis, or around one that sticks out of a side.</summary>
    /// <param name="degrees">How far the arrow turns: from the back towards Right, or the other way if negative.</param>
    /// <param name="from">The angle at which the arrow begins: 0 towards the back, 90 towards Right.</param>
    protected void ShowTurn(string kind, Vector3 place, float radius, float degrees, int? axis = null, float from = 0,
        bool bothWays = false, int color = GreenArrow)
    {
        var turn = Place.Around(Vector3.UnitY, -from);
        if (degrees < 0) turn *= Place.Around(Vector3.UnitZ, 180);
        if (axis is { } side) turn = OnSide(0, 0, 0, side).Turn * turn;
        ShowFunction(kind, new(Place.InLength(place.X, place.Y, place.Z), turn), bothWays, color, new("radius", radius),
            new("sweepAngle", MathF.Abs(degrees)));
    }

    protected void ShowWay(Vector3 place, float length, float towards = 0, bool bothWays = false) => ShowFunction("StraightArrow",
        new(Place.InLength(place.X, place.Y, place.Z), Place.Around(Vector3.UnitY, towards)), bothWays, GreenArrow,
        new XAttribute("length", length));

    private void ShowFunction(string kind, Place place, bool bothWays, int color, params XAttribute[] measures)
    {
        var inModel = frame.Of(place);
        view.Arrows.Add(new(kind, new XAttribute("position", inModel.PositionInFile),
            inModel.IsStraight ? null : new XAttribute("rotation", inModel.TurnInFile),
            new XAttribute("widthScale", 0.5f), new XAttribute("color", color), bothWays ? new XAttribute("tailTip", true) : null,
            measures));
    }

    /// <summary>Adds another view to the step, set up by <paramref name="setUp"/>.</summary>
    protected void Look(string element, string title, Action setUp)
    {
        var outer = view;
        view = new View(title, $"view-{++ids}") { Element = element };
        (element == "StartImageView" ? subBuild.Openings : step.Views).Add(view);
        setUp();
        view = outer;
    }

    protected void EndOnHigh() => Look("EndOnHighView", "Done", () => { });

    /// <summary>Shows the model from behind. Later steps keep this turn.</summary>
    protected void TurnAround() => Turn(0, 180, 0);
    protected void TurnBack() => Turn(0, 0, 0);
    protected void Turn(float x, float y, float z) => view.Rotation = new(x, y, z);

    /// <summary>Chooses a predefined camera. Later steps keep it.</summary>
    protected void LookWith(string cameraType) => view.Camera = new("cameraType", cameraType);

    /// <summary>Defines a camera for this step.</summary>
    /// <param name="from">The camera's position, seen from the middle of the model.</param>
    protected void LookFrom(string title, Vector3 from, float? orthographicSize = null)
    {
        var id = $"camera-{title.ToLowerInvariant().Replace(' ', '-')}";
        var place = new Vector3(-from.X, from.Y, from.Z);
        var turn = Quaternion.CreateFromRotationMatrix(Matrix4x4.CreateWorld(place, -place, Vector3.UnitY));
        if (!cameras.Exists(camera => camera.Attribute("uuid")!.Value == id))
            cameras.Add(new("Camera", new XAttribute("uuid", id), new XAttribute("name", title), new XAttribute("fieldOfView", 25.36f),
                new XAttribute("distance", from.Length()), new XAttribute("position", Place.Text(place)),
                new XAttribute("rotation", Place.Text(turn)),
                orthographicSize is { } size
                    ? new[] { new XAttribute("orthographic", true), new XAttribute("orthographicSize", size) }
                    : null));
        (view.Camera, view.Eye) = (new("cameraRef", id), turn);
    }

    /// <summary>
    /// Chooses what the camera frames: the new bricks (inBrick), all visible bricks (visible) or the whole sub-build (subBuild). By
    /// default, the steps share their frames as <see cref="Framing"/> describes.
    /// </summary>
    protected void Frame(string fitting) => step.Frame(fitting);

    /// <summary>Makes the camera frame these bricks.</summary>
    protected void FrameRange(IEnumerable<Piece> framed) => step.Frame(framed);

    /// <summary>Marks the step as special: rightVsWrong, basicCustomization, names with "click", noEOP and others.</summary>
    protected void Behave(params string[] names) => step.Behaviors.AddRange(names);

    protected void Remove(IEnumerable<Piece> bricks) => view.Bricks.Add(Named("Removed", bricks));
    protected void AddIn(IEnumerable<Piece> bricks) => view.Bricks.Add(Named("Added", bricks));
    protected void Ghost(IEnumerable<Piece> bricks, float opacity = 0.25f) =>
        view.Bricks.Add(Named("Ghosted", bricks, new XAttribute("opacity", opacity)));

    /// <summary>
    /// Leaves a finished piece beside the model from the step that would mount it until another one. What only covers new bricks becomes a
    /// <see cref="Ghost"/>.
    /// </summary>
    protected void Without(string title, IEnumerable<Piece> bricks, Step from, Step until)
    {
        foreach (var without in subBuild.Steps.SkipWhile(each => each != from).TakeWhile(each => each != until))
            without.Away.UnionWith(bricks);
        ranges.Add(Named("VisibilityRange", bricks, new("name", title), new("visibilityState", "Out"),
            new("startStepRef", from.Id), new("endStepRef", until.Id)));
    }

    private static XElement Named(string element, IEnumerable<Piece> bricks, params XAttribute[] attributes) =>
        new(element, attributes, bricks.Select(brick => brick.Reference("Brick")));
}
