using System.Globalization;
using System.Numerics;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.ThreeD;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Steps;

namespace InstructionsPlatform.DeveloperTools.BrickAnimations;

/// <summary>
/// A panel with a row for each brick that flies in, in their order. The rows can be dragged by their numbers, which are shown at
/// the bricks too. A tap on a direction opens the choice of other directions and the distance.
/// </summary>
public sealed class BrickAnimationsEditorPresentation : Presentation
{
    private const float Width = 300, Edge = 16, Top = 112, HeaderHeight = 48, RowHeight = 64, ChooserHeight = 132, FarthestDistance = 8;

    private readonly List<BrickAnimationsEditorEntry> entries = [];
    private readonly List<Shape> billboards = [];
    private readonly List<RenderTarget> pictures = [];
    private BrickAnimationsEditorOption options = null!;
    private ScrollView list = null!;
    private SceneObject chooser = null!, numbers = null!;
    private Slider distance = null!;
    private BiStep? step;
    private int? chosen;

    /// <summary>Raised with the brick whose direction is being chosen, or null.</summary>
    public event Action<int?>? AnimationsEdited;
    public event Action? RefreshButtonTapped;
    public event Action? ExtraButtonTapped;

    private List<SceneBrickAnimationData> Animations => step?.SceneBrickAnimationData ?? [];

    public static Color GetColorForDirection(BrickAnimationDirection direction) => direction switch
    {
        BrickAnimationDirection.Up => Color.Hex("01BEFE"),
        BrickAnimationDirection.Down => Color.Hex("FFDD00"),
        BrickAnimationDirection.Right => Color.Hex("FF006D"),
        BrickAnimationDirection.Left => Color.Hex("FF7D00"),
        BrickAnimationDirection.Forward => Color.Hex("ADFF02"),
        BrickAnimationDirection.Back => Color.Hex("8F00FF"),
        _ => Color.White,
    };

    public void Open(BrickAnimationsEditorOption options)
    {
        this.options = options;
        numbers = new("Numbers", Object); // behind the sheet
        numbers.Rect.Fill();
        var sheet = Object.Put<Shape>("Sheet", static ground => (ground.Corners, ground.Tint, ground.Shadow) = (20, Look.Now.Inset, 6));
        (sheet.Rect.AnchorLow, sheet.Rect.AnchorHigh, sheet.Rect.Pivot) = (new(1, 0), Vector2.One, Vector2.One);
        sheet.Rect.ExtraSize = new(Width, -Top - StepNavigationPresentation.ComputeNavigationButtonsOffset() - Edge);
        sheet.Rect.Position2 = new(-Edge, -Top);
        sheet.Object.PutLine("Title", "Bricks fly in", 700, 16).At(16, 0, 110, HeaderHeight);
        sheet.Object.PutSmallButton("Play", "Play").At(128, 8, 72, 32).Clicked += () => RefreshButtonTapped?.Invoke();
        sheet.Object.PutSmallButton("Save", "Save").At(208, 8, 80, 32).Clicked += () => ExtraButtonTapped?.Invoke();
        list = sheet.Object.PutScrollView("Bricks");
        list.Content!.Get<Column>()!.Spacing = 6;
        chooser = sheet.Object.Put<Shape>("Chooser", static card => card.Corners = 16).Object;
        // On a small screen there is no room below the list.
        chooser.Rect.Pin(Vector2.Zero, Device.IsTablet ? new(12, 12) : new(16 - Width, 0), new(Width - 24, ChooserHeight));
        foreach (var (place, direction) in Enum.GetValues<BrickAnimationDirection>().Index())
            PutDirection(chooser, direction, () => ChangeDirection(direction)).At(8 + place % 4 * 65, 8 + place / 4 * 36, 61, 30);
        chooser.PutLine("Distance", "Distance").At(12, 88, 70, 32);
        distance = chooser.PutSmallSlider("Distance slider", 0, FarthestDistance).At(84, 88, 176, 32);
        distance.Changed += ChangeDistance;
    }

    public void SetData(BiStep? step)
    {
        this.step = step;
        (chosen, chooser.Active) = (null, false);
        foreach (var picture in pictures) picture.Dispose();
        pictures.Clear();
        Generate();
    }

    protected override void Late()
    {
        foreach (var (board, animation) in billboards.Zip(Animations))
        {
            var seen = options.Camera.WorldToScreen(animation.Brick.GetBrickBounds().Center);
            board.Place.Position = new(seen.X, seen.Y, 0);
        }
    }

    protected override void InternalOnDestroy()
    {
        foreach (var picture in pictures) picture.Dispose();
    }

    internal static Button PutDirection(SceneObject parent, BrickAnimationDirection direction, Action click)
    {
        var button = parent.PutSmallButton($"{direction}", $"{direction}");
        var color = GetColorForDirection(direction);
        var isDark = direction is BrickAnimationDirection.Back or BrickAnimationDirection.Right;
        button.Look = direction == BrickAnimationDirection.None
            ? SmallBuilding.Quiet
            : new(color, Color.Clear, isDark ? Color.White : Look.Now.Ink);
        button.Clicked += click;
        return button;
    }

    /// <summary>Sorts all rows by position after one has been dragged.</summary>
    internal void IndexButtonReleased()
    {
        var order = entries.Index().OrderByDescending(static one => one.Item.Place.Position.Y).Select(static one => one.Index).ToArray();
        SceneBrickAnimationData[] before = [.. Animations];
        RenderTarget[] shown = [.. pictures];
        for (var place = 0; place < order.Length; place++)
        {
            Animations[place] = before[order[place]];
            pictures[place] = shown[order[place]];
        }
        chosen = null;
        Generate();
        AnimationsEdited?.Invoke(null);
    }

    public void OpenDirectionSelector(int index)
    {
        chosen = chosen == index ? null : index;
        if (chosen is { } open) distance.SetSilently(Animations[open].Distance);
        Generate();
        AnimationsEdited?.Invoke(chosen);
    }

    private void ChangeDirection(BrickAnimationDirection direction) =>
        Change(one => one with { AnimationDirection = direction }, isDone: true);
    private void ChangeDistance(float distance) => Change(one => one with { Distance = distance }, isDone: false);

    private void Change(Func<SceneBrickAnimationData, SceneBrickAnimationData> change, bool isDone)
    {
        if (chosen is not { } index) return;
        Animations[index] = change(Animations[index]);
        if (isDone)
        {
            chosen = null;
            Generate();
        }
        else entries[index].ShowDistance(Animations[index].Distance);
        AnimationsEdited?.Invoke(chosen);
    }

    private void Generate()
    {
        foreach (var entry in entries) entry.Object.DestroyNow();
        foreach (var board in billboards) board.Object.DestroyNow();
        entries.Clear();
        billboards.Clear();
        chooser.Active = chosen is not null;
        list.Rect.Fill(12, chosen is null || !Device.IsTablet ? 12 : ChooserHeight + 20, 12, HeaderHeight);
        foreach (var (index, animation) in Animations.Index())
        {
            if (index == pictures.Count) pictures.Add(options.ImageService.GetBrickSnapshot(animation.Brick, null, (96, 96)));
            var row = list.Content!.Put<Shape>("Brick", shape =>
            {
                shape.Corners = 16;
                shape.Ring = index == chosen ? 3 : 0;
                shape.RingColor = Look.Now.Focus;
            }).Object;
            row.Add<SizeHints>(static hints => hints.Height = RowHeight);
            entries.Add(row.Add<BrickAnimationsEditorEntry>(entry => entry.Setup(this, pictures[index], index, animation)));
            billboards.Add(PutNumber(numbers, index));
        }
        Rect.MarkLayout();
    }

    private static Shape PutNumber(SceneObject parent, int index)
    {
        var board = parent.Put<Shape>("Number", static shape =>
        {
            shape.Corners = Corners.Pill;
            shape.Tint = Look.Now.Night;
            shape.CatchesTouches = false;
        });
        board.Rect.Pin(new(0.5f), default, new(24));
        var label = board.Object.PutLine("Index", index.ToString(CultureInfo.InvariantCulture), 700, align: TextAlign.Centre);
        (label.Tint, label.CatchesTouches) = (Color.White, false);
        label.Rect.Fill();
        return board;
    }
}

[Template(Label = PresentationFactory.NaturalScaleDirectory)]
internal static class BrickAnimationsEditorTemplate
{
    public static BrickAnimationsEditorPresentation Make()
    {
        var root = SceneObject.NewUi("BrickAnimationsEditor");
        root.Rect.Fill();
        root.Add<Canvas>();
        return root.Add<BrickAnimationsEditorPresentation>();
    }
}
