using System.Numerics;
using App.Utility;
using Engine;
using Engine.Controls;
using Engine.Layout;
using Engine.Machine;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using FigureSimulator;
using FigureSimulator.Figures;
using FigureSimulator.Hubs;
using Radio;

namespace Desktop.Bench;

/// <summary>The simulated toys beside the device, for users without real ones at hand.</summary>
public sealed class BenchPanel : Component
{
    public const float Width = 424;
    private const float FoldedWidth = 64;

    /// <summary>In a narrower window the panel folds by itself, and leaves the room to the device.</summary>
    private const float NarrowWindow = 2.5f * Width;
    private const double NoteSeconds = 8;
    private const string FoldIcon = "M12 9 H36 A6 6 0 0 1 42 15 V33 A6 6 0 0 1 36 39 H12 A6 6 0 0 1 6 33 V15 A6 6 0 0 1 12 9 Z M29 9 V39";

    private ToyBox box = null!;
    private SceneObject tools = null!, folded = null!;
    private Drawer drawer = null!;
    private Toggle bluetooth = null!;
    private ScrollView toys = null!;
    private SceneObject more = null!;
    private bool isBesideDevice, isWindowNarrow, isFoldedByUser;

    /// <summary>Fills the area beside the device.</summary>
    public static void Open(ToyBox box, SystemRadio radio)
    {
        var canvas = Window.Beside = Canvas.New("Beside");
        Scenes.Keep(canvas.Object); // stays whatever scenes the app loads
        Window.BesideWidth = Width;
        var panel = Put(canvas.Object, box);
        panel.Folded += isFolded => Window.BesideWidth = isFolded ? FoldedWidth : Width;
        panel.Rect.Fill();
        panel.isBesideDevice = true;
        RadioCard.Put(panel.toys.Content!, radio).Object.ChildIndex = 1 + box.Toys.Count; // below the toys
    }

    public static BenchPanel Put(SceneObject parent, ToyBox box) => Lifecycle.Build(() =>
    {
        var panel = new SceneObject("Bench", parent).Add<BenchPanel>();
        panel.box = box;
        panel.Build();
        return panel;
    });

    /// <summary>Raised when the panel is folded or unfolded.</summary>
    public event Action<bool>? Folded;

    /// <summary>Gives a toy the software that it lacks, where its progress can be watched.</summary>
    internal void Repair(HubToy toy) => drawer.Open<UpdatePanel>().Repair(toy);

    protected override void Late()
    {
        bluetooth.SetSilently(box.IsBluetoothOn); // the app can ask for it too
        if (isBesideDevice && Window.IsOpen) FollowWindow();
        more.Active = toys.Hidden.Y > 1 && toys.Position.Y > 0.01f;
    }

    /// <summary>A button that shows that there are cards further down, and scrolls on to the next.</summary>
    private static SceneObject PutMore(ScrollView toys, SceneObject drawer)
    {
        var more = drawer.Put<Shape>("More", shape => (shape.Corners, shape.Tint, shape.Shadow) = (Corners.Pill, ColorLibrary.Blue, 3));
        more.Rect.Pin(new(0.5f, 1), new(0, 16), new(48, 20)); // in the gap, where it hides no button
        more.Object.PutIcon(LineIcon.Down).Rect.Pin(new(0.5f), default, new(16));
        more.Object.FindBelow<LineIcon>()!.Tint = ColorLibrary.White;
        more.Object.Add<Button>().Clicked += () =>
            toys.Position = new(0, MathF.Max(0, toys.Position.Y - 0.8f * toys.Viewport.Rect.Height / toys.Hidden.Y));
        return more.Object;
    }

    /// <summary>Folds the panel as soon as the window becomes narrow. The user may still unfold it there.</summary>
    private void FollowWindow()
    {
        if (Window.Width < NarrowWindow == isWindowNarrow) return;
        isWindowNarrow = !isWindowNarrow;
        Fold(isWindowNarrow || isFoldedByUser);
    }

    private void Fold(bool isFolded)
    {
        if (tools.Active != isFolded) return;
        (tools.Active, folded.Active) = (!isFolded, isFolded);
        Folded?.Invoke(isFolded);
    }

    /// <summary>Shows a note above the toys for a while. From a folded panel it reaches over the ground around the device.</summary>
    private void Note(string text)
    {
        var note = Object.Put<Shape>("Note", shape => (shape.Corners, shape.Tint) = (12, ColorLibrary.Night));
        note.Rect.Pin(Vector2.One, new(-16, -8), new(Width - 32, 48));
        note.Object.PutText(text).At(12, 12, Width - 56, 24).Tint = ColorLibrary.White;
        Tween.Later(NoteSeconds, () => { if (note.Exists()) note.Object.Destroy(); });
    }

    private void Build()
    {
        Object.Put<Shape>("Ground", shape => shape.Tint = ColorLibrary.AlmostWhite).Rect.Fill();
        tools = new SceneObject("Tools", Object);
        tools.Rect.Fill();
        tools.PutText("Bench", weight: 700, size: 22).At(16, 18, 100, 28);
        tools.PutText("Bluetooth", align: TextAlign.Right).At(200, 18, 90, 28);
        bluetooth = tools.PutSmallToggle("Bluetooth").At(300, 18, 52, 28);
        bluetooth.Changed += on => box.IsBluetoothOn = on;

        var all = new SceneObject("All", tools);
        all.Rect.Fill(16, 16, 16, 60);
        all.Add<Column>(column => (column.Spacing, column.StretchesWidth) = (12, true));
        toys = all.PutScrollView("Toys");
        toys.Object.Add<SizeHints>(hints => hints.FlexibleHeight = 1);
        toys.Content!.Get<Column>()!.Spacing = 12;
        CameraCard.Put(toys.Content); // first, as the app asks for a box before it asks for a toy
        foreach (var toy in box.Toys)
        {
            if (toy is HubToy taker) taker.Trouble = UpdatePanel.None;
            if (toy is Figure figure) FigureCard.Put(toys.Content, figure);
            else if (toy is Hub hub) HubCard.Put(toys.Content, hub);
            else ToyCard.Put(toys.Content, toy);
        }
        FriendsCard.Put(toys.Content, box);
        NetworkCard.Put(toys.Content);
        Host.BrowserFailed += _ =>
        {
            if (this.Exists()) Note("No browser opens. The address is copied.");
        };
        drawer = Drawer.Put(all, box);
        more = PutMore(toys, drawer.Object);
        PutFolded();

        var fold = Object.Put<Shape>("Fold", shape => shape.Tint = Color.Clear);
        fold.Rect.Pin(Vector2.One, new(-8, -8), new(48));
        fold.Object.PutIcon(FoldIcon, width: 4).Rect.Pin(new(0.5f), default, new(32));
        fold.Object.Add<Button>().Clicked += Turn;
    }

    /// <summary>What is left of the panel when it is folded says what is in it. All of it can be pressed.</summary>
    private void PutFolded()
    {
        var strip = Object.Put<Shape>("Folded", shape => shape.Tint = Color.Clear);
        strip.Rect.Fill();
        strip.Object.Add<Button>().Clicked += Turn;
        folded = strip.Object;
        folded.Active = false;
        folded.PutText("Bench", weight: 700, align: TextAlign.Centre).At(2, 52, FoldedWidth - 4, 20);
        foreach (var (place, figure) in box.Toys.OfType<Figure>().Index())
            FigureFace.Put(folded, figure, (FoldedWidth - FigureFace.Size) / 2, 84 + place * (FigureFace.Size + 12));
    }

    private void Turn()
    {
        if (!isWindowNarrow) isFoldedByUser = tools.Active;
        Fold(tools.Active);
    }
}
