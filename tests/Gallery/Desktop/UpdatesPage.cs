using App.Utility;
using Desktop.Bench;
using Engine.Controls;
using Engine.Objects;
using Engine.Time;
using FigureSimulator.Hubs;
using Gallery.FigureSimulator;

namespace Gallery.Desktop;

/// <summary>The drawer of the bench in which toys get new software.</summary>
public sealed class UpdatesPage : GalleryPage
{
    private SceneObject panel = null!;

    public override string Title => "New asset packs and firmware for the toys";
    public override double BestAfter => 8;

    public override IEnumerable<PageState> States =>
    [
        new("Figure's firmware", () => Start("Varno", "Firmware", "All goes well")),
        new("Hub's firmware", () => Start("Hub", "Firmware", "All goes well")),
        new("Broken hub", () => Start("Hub2", "Firmware", "All goes well")),
        new("Link breaks", () => Start("Lirra", "Asset pack", "Link breaks")),
        new("Refuses", () => Start("Varno", "Firmware", "Refuses")),
        new("Bad memory", () => Start("Hub", "Firmware", "Bad memory")),
        new("Stop", () => Press("Stop")),
        new("Troubles", () => Find<DropDown>("Trouble").Open()),
    ];

    public override void Build(SceneObject root)
    {
        var box = SharedToys.Box;
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.Silver);
        panel = new SceneObject("Bench", root);
        panel.Rect.Pin(new(0.5f), default, new(BenchPanel.Width, root.Rect.Height));
        BenchPanel.Put(panel, box).Rect.Fill();
        foreach (var toy in box.Toys.OfType<HubToy>()) toy.SwitchOn();
        Begin().Unawaited();
    }

    private async Task Begin()
    {
        await Frames.Delay(0.1);
        Press("Updates tab");
        Press("Make old");
        await Frames.Delay(0.1);
        Start("Pelto", "Asset pack", "All goes well");
    }

    private void Start(string toy, string image, string trouble)
    {
        Choose("Toy", toy);
        Choose("Trouble", trouble);
        Loop.Next(Phase.EndOfFrame, () => Press(image));
    }

    private void Choose(string list, string option)
    {
        var choice = Find<DropDown>(list);
        choice.Value = choice.Options.ToList().IndexOf(option);
    }

    private void Press(string button) => Find<Button>(button).Click();

    private T Find<T>(string name) where T : Control => panel.AllBelow<T>().First(found => found.Object.Name == name);
}
