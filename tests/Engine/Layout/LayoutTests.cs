using System.Numerics;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;

namespace Engine.Tests.Layout;

public sealed class LayoutTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly Canvas canvas = Canvas.New("screen");

    public void Dispose() => run.Dispose();

    private T Make<T>(string name, SceneObject? parent, float width, float height) where T : Component, new()
    {
        var made = new SceneObject(name, parent ?? canvas.Object).Add<T>();
        made.Rect.Pin(Vector2.Zero, Vector2.Zero, new(width, height));
        return made;
    }

    private SizeHints Box(SceneObject parent, float width = -1, float height = -1, float flexible = -1, float least = -1)
    {
        var box = Make<SizeHints>("box", parent, 7, 7);
        box.Width = width;
        box.Height = height;
        box.FlexibleWidth = flexible;
        box.MinWidth = least;
        return box;
    }

    /// <summary>Left, top, width and height within the parent.</summary>
    private static (float, float, float, float) Area(Component of)
    {
        var (rect, parent) = (of.Rect, of.Rect.ParentRect!);
        var left = rect.LocalPosition.X + rect.Min.X - parent.Min.X;
        var top = parent.Max.Y - rect.LocalPosition.Y - rect.Max.Y;
        return (left, top, rect.Width, rect.Height);
    }

    [Fact]
    public void A_row_gives_room_by_wishes_and_shares_what_is_left()
    {
        var row = Make<Row>("row", null, 300, 50);
        (row.Padding, row.Spacing) = (new(10, 5, 20, 5), 10);
        var (fixedBox, flexible, silent) = (Box(row.Object, 40, 20), Box(row.Object, 50, 100, flexible: 1), Box(row.Object));
        row.Rect.LayoutNow();
        Assert.Equal((10, 5, 40, 20), Area(fixedBox));
        // 270 units inside, less two gaps, less 40 and 7: the rest goes to the flexible child.
        Assert.Equal((60, 5, 203, 40), Area(flexible));
        Assert.Equal((273, 5, 7, 7), Area(silent));
        Assert.Equal(10 + 40 + 10 + 50 + 10 + 7 + 20, row.Rect.PreferredWidth);

        row.StretchesWidth = true;
        (row.Align, row.StretchesHeight) = (Align.BottomRight, true);
        row.Rect.LayoutNow();
        // All three children share what remains beside the preferred sizes.
        Assert.Equal((10, 5, 40 + 160f / 3, 40), Area(fixedBox));
    }

    [Fact]
    public void Children_give_way_to_their_minimum_when_room_is_short()
    {
        var row = Make<Row>("row", null, 100, 50);
        var (hard, soft) = (Box(row.Object, 60, 20, least: 60), Box(row.Object, 80, 20, least: 20));
        row.Rect.LayoutNow();
        Assert.Equal((60, 40), (hard.Rect.Width, soft.Rect.Width));

        row.Rect.SetWidth(50);
        row.Rect.LayoutNow();
        Assert.Equal((60, 20), (hard.Rect.Width, soft.Rect.Width));
    }

    [Fact]
    public void Unsized_children_keep_their_size_and_it_counts()
    {
        var column = Make<Column>("column", null, 100, 200);
        column.SizesWidth = false;
        column.SizesHeight = false;
        column.Align = Align.Middle;
        column.Spacing = 4;
        var first = Make<Shape>("first", column.Object, 30, 40);
        var second = Make<Shape>("second", column.Object, 60, 20);
        column.Rect.LayoutNow();
        Assert.Equal((35, 68, 30, 40), Area(first));
        Assert.Equal((20, 112, 60, 20), Area(second));
        Assert.Equal((60, 64), (column.Rect.PreferredWidth, column.Rect.PreferredHeight));

        column.IsReversed = true;
        column.Rect.LayoutNow();
        Assert.Equal(68, Area(second).Item2);
    }

    [Fact]
    public void A_card_grows_with_its_text_by_the_end_of_the_frame()
    {
        var card = Make<Column>("card", null, 200, 10);
        card.Padding = 20;
        card.Object.Add<FitContent>().Height = Fit.Preferred;
        var label = new SceneObject("text", card.Object).Add<Label>();
        label.Text = "one";
        HandClock.Advance(HandClock.FrameTime);
        Assert.Equal((65, 25), (card.Rect.Height, label.Rect.Height));

        var seen = 0f;
        Frames.End().ContinueWith(_ => seen = card.Rect.Height, TaskContinuationOptions.ExecuteSynchronously);
        label.Text = "several words that need more than a single line";
        HandClock.Advance(HandClock.FrameTime);
        Assert.Equal(160, label.Rect.Width);
        Assert.Equal(40 + 25 * label.LineCount, card.Rect.Height);
        Assert.True(label.LineCount > 2 && label.Fits);
        Assert.Equal(card.Rect.Height, seen);

        label.Object.Active = false;
        HandClock.Advance(HandClock.FrameTime);
        Assert.Equal(40, card.Rect.Height);
    }

    [Fact]
    public void A_button_grows_with_its_text_and_moves_the_next_one()
    {
        var row = Make<Row>("row", null, 600, 60);
        var (first, next) = (row.Object.PutButton("first", "one"), row.Object.PutButton("next", "two"));
        first.Object.Add<FitContent>().Width = Fit.Preferred;
        HandClock.Advance(HandClock.FrameTime);
        var width = first.Rect.Width;

        first.Content!.AllBelow<Label>(Inactive.Include).First().Text = "several more words";
        HandClock.Advance(HandClock.FrameTime);
        Assert.True(first.Rect.Width > width + 50);
        Assert.Equal(first.Rect.Width, Area(next).Item1);
    }

    [Theory]
    [InlineData(5, 0, 0, false, 210, "0,0 50,0 100,0 150,0 0,30")]
    [InlineData(5, 2, 0, false, 210, "0,0 50,0 0,30 50,30 0,60")]
    [InlineData(5, 0, 2, true, 210, "0,0 0,30 50,0 50,30 100,0")]
    [InlineData(2, 3, 0, false, 50, "0,0 50,0")]
    public void A_grid_fills_its_cells(int count, int columns, int rows, bool down, float width, string expected)
    {
        var grid = Make<Grid>("grid", null, width, 100);
        grid.Cell = new(40, 20);
        grid.Spacing = new(10);
        grid.Columns = columns;
        grid.Rows = rows;
        grid.GoesDownFirst = down;
        var boxes = Enumerable.Range(0, count).Select(_ => Box(grid.Object)).ToArray();
        grid.Rect.LayoutNow();
        Assert.Equal(expected, string.Join(' ', boxes.Select(box => $"{Area(box).Item1},{Area(box).Item2}")));
        Assert.Equal(new Vector2(40, 20), boxes[^1].Rect.Size);
    }

    [Fact]
    public void An_aspect_is_kept_inside_and_around_the_parent()
    {
        var frame = Make<Shape>("frame", null, 200, 100);
        var picture = new SceneObject("picture", frame.Object).Add<KeepAspect>();
        picture.Rect.LayoutNow();
        Assert.Equal((50, 0, 100, 100), Area(picture));
        picture.Kind = AspectKind.Around;
        HandClock.Advance(HandClock.FrameTime);
        Assert.Equal((0, -50, 200, 200), Area(picture));

        frame.Rect.SetWidth(300);
        HandClock.Advance(HandClock.FrameTime);
        Assert.Equal(new Vector2(300), picture.Rect.Size);
    }

    private sealed class Witness : Component
    {
        public List<Vector2> Sizes { get; } = [];
        protected override void SizeChanged() => Sizes.Add(Rect.Size);
    }

    [Fact]
    public void A_component_hears_of_a_size_that_changed_while_it_was_hidden()
    {
        var witness = new SceneObject("late", Make<Shape>("outer", null, 200, 100).Object).Add<Witness>();
        witness.Rect.SetWidth(70); // before the first layout
        witness.Object.Active = false;
        HandClock.Advance(HandClock.FrameTime);
        Assert.Empty(witness.Sizes);
        witness.Object.Active = true;
        HandClock.Advance(HandClock.FrameTime);
        Assert.Equal(witness.Rect.Size, Assert.Single(witness.Sizes));
    }

    [Fact]
    public void A_component_hears_of_its_new_size_once()
    {
        var outer = Make<Shape>("outer", null, 200, 100);
        var inner = new SceneObject("inner", outer.Object).Add<Witness>();
        inner.Rect.Fill();
        HandClock.Advance(HandClock.FrameTime);
        inner.Sizes.Clear();

        outer.Rect.Position2 = new(5, 5);
        HandClock.Advance(HandClock.FrameTime);
        Assert.Empty(inner.Sizes);
        outer.Rect.SetWidth(50);
        outer.Rect.SetWidth(60);
        HandClock.Advance(2 * HandClock.FrameTime);
        Assert.Equal([new Vector2(60, 100)], inner.Sizes);
    }

    [Theory]
    [InlineData(ScaleKind.Fixed, 0, 2)]
    [InlineData(ScaleKind.Design, 0, 2)]
    [InlineData(ScaleKind.Design, 1, 0.5f)]
    [InlineData(ScaleKind.Design, 0.5f, 1)]
    [InlineData(ScaleKind.Physical, 0, 160 / 72f)]
    public void A_canvas_fills_the_screen_in_its_own_scale(ScaleKind kind, float heightPart, float expected)
    {
        var scale = canvas.Object.Add<CanvasScale>(scale =>
        {
            scale.Kind = kind;
            scale.Factor = 2;
            scale.DesignSize = new(200, 800);
            scale.HeightPart = heightPart;
        });
        var corner = Make<Shape>("corner", null, 10, 10);
        corner.Rect.Pin(Vector2.One, Vector2.Zero, new(10));
        Device.Choose(new("square", new(400), IsTablet: true));
        Canvas.UpdateAll();
        Assert.Equal(400 / expected, canvas.Size.X, 3);
        Assert.True(Vector3.Distance(new(400, 400, 0), corner.Place.Position) < 0.01f);
        scale.On = false;
        Assert.Equal(new Vector2(400), canvas.Size);
    }

    private sealed class Faulty : Component, ISized, IFitter, IArranger
    {
        public SizeWish WishFor(Axis axis) => throw new InvalidOperationException("wish");
        public void Fit(Axis axis) => throw new InvalidOperationException("fit");
        public void Arrange(Axis axis) => throw new InvalidOperationException("arrange");
    }

    [Fact]
    public void A_group_that_fails_spoils_no_other()
    {
        var row = Make<Row>("row", null, 300, 50);
        Make<Faulty>("bad", row.Object, 7, 7);
        var box = Box(row.Object, 40, 20);
        HandClock.Advance(HandClock.FrameTime);
        Assert.Equal((7, 0, 40, 20), Area(box));
        var errors = LoggedErrors.Take();
        Assert.All(errors, static error => Assert.StartsWith("[bad.Faulty]", error.Text));
        Assert.Equal(3, errors.DistinctBy(static error => error.Text[^5..]).Count());
    }
}
