using Engine;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Machine;
using Engine.Objects;
using Engine.Time;

namespace Gallery;

/// <summary>Shows pages on a virtual device: in a window, or offscreen with the hand-driven clock to take pictures.</summary>
public sealed class GalleryRun : IDisposable
{
    private readonly EngineRun run;
    private SceneObject? shown;
    private SceneObject? states;

    private GalleryRun(EngineRun run, DeviceModel device, int density, bool offscreen)
    {
        this.run = run;
        Device.Choose(device, density);
        Window.Open("Gallery", offscreen);
    }

    /// <summary>Opens a window with a list of all pages beside the device.</summary>
    public static GalleryRun InWindow(DeviceModel device, int density = 1)
    {
        var made = new GalleryRun(EngineRun.Start(), device, density, offscreen: false);
        made.ListPages();
        return made;
    }

    public static GalleryRun Offscreen(DeviceModel device, int density = 1) =>
        new(EngineRun.StartByHand(), device, density, offscreen: true);

    public void Show(GalleryPage page)
    {
        EditedCode.ShowAgain = () => Show(page);
        // Models, cameras and lights that the previous page has created outside its canvas are destroyed with it.
        // It may have loaded scenes of its own.
        foreach (var old in Scenes.Loaded.SelectMany(static scene => scene.Roots).Where(old => old.Id >= shown?.Id).ToArray())
            if (!old.IsGone) old.DestroyNow();
        var canvas = Canvas.New(page.Name);
        shown = canvas.Object;
        shown.Add<CanvasScale>(); // measured in points
        var root = new SceneObject("Page", shown);
        root.Rect.Fill();
        page.Build(root);
        ShowStates(page);
    }

    /// <summary>
    /// Draws the page as PNG after <paramref name="after"/> seconds of its own time, and as many after each of the states.
    /// </summary>
    public byte[] Shoot(GalleryPage page, double after, params IReadOnlyList<string> states)
    {
        Show(page);
        Play(page, after, states);
        return Window.DevicePicture();
    }

    /// <summary>Draws the whole window with the list of pages as PNG.</summary>
    public byte[] ShootWindow(GalleryPage page, double after, params IReadOnlyList<string> states)
    {
        ListPages();
        Show(page);
        Play(page, after, states);
        return Window.Picture();
    }

    public void Play() => run.Play();

    public void Dispose() => run.Dispose();

    private static void Play(GalleryPage page, double after, IReadOnlyList<string> states)
    {
        HandClock.Advance(after);
        foreach (var name in states)
        {
            var state = page.States.FirstOrDefault(state => state.Name.Equals(name, StringComparison.OrdinalIgnoreCase))
                ?? throw new ArgumentException(
                    $"{page.Name} has no state \"{name}\": {string.Join(", ", page.States.Select(state => state.Name))}");
            state.Show();
            HandClock.Advance(after);
        }
    }

    private void ListPages()
    {
        var list = new SidePanel("Gallery");
        states = list.PutCard("States");
        foreach (var project in GalleryPage.All.GroupBy(page => page.Project))
        {
            var card = list.PutCard(project.Key);
            card.PutLabel("Project", project.Key, 18, 700);
            var pages = card.Put<Grid>("Pages", grid => (grid.Cell, grid.Spacing, grid.Columns) = (new(180, 36), new(8, 8), 2)).Object;
            foreach (var page in project) SidePanel.PutButton(pages, page.Name, () => Show(page));
        }
    }

    private void ShowStates(GalleryPage page)
    {
        if (states is null) return;
        foreach (var old in states.Children) old.Destroy();
        states.PutLabel("Page", page.Title, 18, 700);
        foreach (var state in page.States) SidePanel.PutButton(states, state.Name, state.Show);
    }
}
