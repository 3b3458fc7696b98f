using System.Numerics;
using Engine.Input;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Time;

namespace Engine.Controls;

/// <summary>Lets the user choose one of several options, in a list that opens below the control.</summary>
public sealed class DropDown : Control, ITakesClicks
{
    private const int MostRows = 6;

    [Designed] private IReadOnlyList<string> options = [];
    [Designed] private int value;
    [Designed] private Label? label;
    [Designed] private LineIcon? arrow;
    private SceneObject? list;
    private IDisposable? backKey;

    /// <summary>Raised with the index of the new choice.</summary>
    public event Action<int>? Changed;

    public IReadOnlyList<string> Options
    {
        get => options;
        set
        {
            options = [.. value];
            this.value = Math.Clamp(this.value, 0, Math.Max(0, options.Count - 1));
            Close();
            if (Object is not null) ShowState();
        }
    }

    public int Value { get => value; set => Set(value, tell: true); }
    public Label? Label { get => label; set => label = value; }
    public LineIcon? Arrow { get => arrow; set => arrow = value; }
    public bool IsOpen => list.Exists();

    public void SetSilently(int value) => Set(value, tell: false);

    public void Open()
    {
        if (IsOpen || !IsUsable || options.Count == 0) return;
        var root = Object;
        for (var at = Object; at is { Place: UiRect }; at = at.Parent) root = at;
        list = Lifecycle.Build(() => MakeList(root));
        // Handled in the input phase, so that the screen behind the list does not go back as well.
        backKey = Loop.Every(Phase.Input, () =>
        {
            if (Keys.TakeStroke(Key.Escape)) Close();
        });
    }

    public void Close()
    {
        if (list.Exists()) list.Destroy();
        backKey?.Dispose();
        (list, backKey) = (null, null);
    }

    void ITakesClicks.Clicked(Pointer pointer) => Open();

    protected override void Disabled() => Close();

    protected override void ShowState()
    {
        if (!IsUsable) Close();
        if (label is null) return;
        label.Text = value < options.Count ? options[value] : "";
        label.Tint = IsUsable ? Look.Now.Ink : Look.Now.Off;
        if (arrow is not null) arrow.Tint = label.Tint;
    }

    private void Set(int wished, bool tell)
    {
        wished = Math.Clamp(wished, 0, Math.Max(0, options.Count - 1));
        if (value == wished) return;
        value = wished;
        if (Object is not null) ShowState();
        if (tell) Changed.Call(value, this);
    }

    /// <summary>Makes the list in front of everything else on the canvas, in the scale of the control.</summary>
    private SceneObject MakeList(SceneObject root)
    {
        var ground = new SceneObject("Options", root);
        ground.Rect.Fill();
        ground.Add<Shape>().Tint = Maths.Color.Clear;
        ground.Add<Outside>().Touched += Close;

        var (row, size) = (Rect.Height, label?.Size ?? 20);
        Span<Vector3> corners = stackalloc Vector3[4];
        Rect.WorldCorners(corners);
        var (low, high) = (root.Place.PointToLocal(corners[0]), root.Place.PointToLocal(corners[2]));
        var scale = (high.X - low.X) / Rect.Width;
        // The list opens upwards only if there is more room above; a long list scrolls.
        var (below, above) = ((low.Y - root.Rect.Min.Y) / scale - 16, (root.Rect.Max.Y - high.Y) / scale - 16);
        // Half a row at the end shows that there are more.
        var wished = (options.Count <= MostRows ? options.Count : MostRows - 0.5f) * row + 16;
        var opensUp = below < wished && below < above;
        var height = Math.Min(wished, Math.Max(opensUp ? above : below, row + 16));

        var card = new SceneObject("List", ground);
        card.Rect.Pin(Vector2.Zero, default, new(Rect.Width, height));
        card.Rect.Pivot = new(0, opensUp ? 0 : 1);
        card.Place.LocalScale = new(scale, scale, 1);
        card.Rect.Position2 = new Vector2(low.X, opensUp ? high.Y + 8 * scale : low.Y - 8 * scale) - root.Rect.Min;
        card.Add<Shape>(shape =>
        {
            shape.Corners = Math.Min(20, row / 2);
            shape.Shadow = 8;
            shape.Ring = 2;
            shape.RingGap = -2;
            shape.RingColor = Look.Now.Line;
        });

        var view = new SceneObject("View", card);
        view.Rect.Fill(8, 8, 8, 8);
        view.Add<Mask>();
        var rows = new SceneObject("Rows", view);
        rows.Rect.Pin(new(0, 1), default, new(Rect.Width - 16, options.Count * row));
        var scroller = view.Add<ScrollView>(scroll => (scroll.Content, scroll.Kind) = (rows, ScrollKind.Clamped));
        // The current choice is scrolled near the middle, below whole rows.
        var first = MathF.Round(value - view.Rect.Height / row / 2 + 0.5f);
        if (scroller.Hidden.Y > 0) scroller.Position = new(0, 1 - Math.Clamp(first * row / scroller.Hidden.Y, 0, 1));
        for (var i = 0; i < options.Count; i++)
        {
            var index = i;
            var option = new SceneObject(options[i], rows);
            option.Rect.Pin(new(0, 1), new(0, -i * row), new(Rect.Width - 16, row));
            option.Add<Shape>(shape =>
            {
                shape.Corners = Math.Min(16, row / 2 - 4);
                shape.Tint = i == value ? Look.Now.Choice : Color.White;
            });
            option.Add<Button>().Clicked += () =>
            {
                Close();
                Value = index;
            };
            var text = new SceneObject("Text", option).Add<Label>(text =>
            {
                text.Text = options[i];
                (text.Size, text.SmallestSize) = (size, label?.SmallestSize ?? 0);
                text.Wraps = false;
                text.Stand = TextStand.Capitals;
            });
            text.Rect.Fill(12, 0, 12, 0);
        }
        return ground;
    }

    private sealed class Outside : Component, ITakesPresses
    {
        public event Action? Touched;
        void ITakesPresses.Pressed(Pointer pointer) => Touched?.Invoke();
        void ITakesPresses.Released(Pointer pointer) { }
    }
}
