using App.Utility;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Storage;
using Engine.Time;

namespace Gallery.Engine;

public sealed class ScenesPage : GalleryPage
{
    private const string Visits = "Gallery visits";

    private Label facts = null!;

    public override string Title => "Scenes that come and go, what is kept, and what is remembered";

    public override IEnumerable<PageState> States =>
    [
        new("Load a garden", () => Load("Garden").Unawaited()),
        new("Load a harbour", () => Load("Harbour").Unawaited()),
        new("Unload the last", () => Unload().Unawaited()),
    ];

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        var scroll = root.PutScrollView("Page");
        scroll.Rect.Fill();
        scroll.Content!.Get<Column>()!.Padding = 24;
        var card = scroll.Content!.Put<Shape>("Card", shape => (shape.Corners, shape.Shadow) = (24, 4));
        card.Object.Add<Column>(column => column.Padding = 24);
        facts = card.Object.PutLabel("Facts", "");
        SavedValues.Set(Visits, SavedValues.Number(Visits) + 1);
        card.Own(new Leaving());

        if (!Scenes.Paths.Any())
        {
            Scenes.Add("Scenes/Garden.plovo", () => Fill("Tree", ColorLibrary.Green));
            Scenes.Add("Scenes/Harbour.plovo", () => Fill("Boat", ColorLibrary.Red));
        }
        Show().Unawaited();
    }

    private async Task Show()
    {
        await Load("Garden");
        await Load("Harbour");
    }

    private async Task Load(string name)
    {
        await Scenes.Load(name, SceneMode.Beside);
        Tell();
    }

    private async Task Unload()
    {
        if (Scenes.Loaded.Count < 2) return;
        await Scenes.Unload(Scenes.Loaded[^1]);
        Tell();
    }

    private void Tell()
    {
        if (facts.IsGone) return;
        var scenes = Scenes.Loaded.Select(scene => $"{scene.Name}: {string.Join(", ", scene.Roots.Select(root => root.Name))}");
        facts.Text =
            $"{string.Join("\n", scenes)}\n\nActive: {Scenes.Active.Name}\n" +
                $"Found by type: {Scenes.FindAll<Plant>().Count}\nVisits so far: {SavedValues.Number(Visits)}";
    }

    private static void Fill(string name, Color color)
    {
        for (var i = 1; i <= 3; i++) new SceneObject($"{name} {i}").Add<Plant>(plant => plant.Color = color);
    }

    private sealed class Plant : Component
    {
        [Designed] public Color Color;
    }

    private sealed class Leaving : IDisposable
    {
        public void Dispose()
        {
            foreach (var scene in Scenes.Loaded.Skip(1).ToArray()) Scenes.Unload(scene).Unawaited();
        }
    }
}
