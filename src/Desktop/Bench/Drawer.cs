using App.Utility;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using FigureSimulator;

namespace Desktop.Bench;

/// <summary>The lowest card of the bench: what passes between toys and app, what the app makes of it, and new software for the
/// toys. It can be shut.</summary>
internal sealed class Drawer : Component
{
    public const float HeaderHeight = 40;

    /// <summary>The same for all contents, so that the tabs do not move under the hand.</summary>
    public const float ContentHeight = 224;
    private const string ShutArrow = "M18 12 L30 24 L18 36";

    private readonly List<(Label Title, SceneObject Content)> leaves = [];
    private LineIcon arrow = null!;
    private int open;

    public static Drawer Put(SceneObject parent, ToyBox box) => Lifecycle.Build(() =>
    {
        var drawer = parent.PutCard("Drawer", HeaderHeight).Object.Add<Drawer>();
        drawer.Build(box);
        return drawer;
    });

    /// <summary>Opens the drawer at the content of this type.</summary>
    public T Open<T>() where T : Component
    {
        Show(leaves.FindIndex(static leaf => leaf.Content.Get<T>() is not null));
        return leaves[open].Content.Get<T>()!;
    }

    private void Build(ToyBox box)
    {
        arrow = PutButton("Fold", 0, 36, () => Show(leaves[open].Content.Active ? -1 : open)).PutIcon(LineIcon.Down).At(8, 8, 24, 24);
        Add("Messages", 36, 86, content => content.Add<MessageList>(list => list.Box = box));
        Add("Devices", 130, 68, content => content.Add<DeviceList>(list => list.Box = box));
        Add("Updates", 210, 76, content => content.Add<UpdatePanel>(panel => panel.Box = box));
        Show(-1);
    }

    private void Add(string title, float x, float width, Action<SceneObject> fill)
    {
        var place = leaves.Count;
        var label = PutButton(title + " tab", x, width, () => Show(place)).PutText(title, weight: 700, size: 16).At(0, 8, width, 24);
        var content = new SceneObject(title, Object) { Active = false };
        content.Rect.Fill(0, 0, 0, HeaderHeight);
        fill(content);
        leaves.Add((label, content));
    }

    private SceneObject PutButton(string name, float x, float width, Action action)
    {
        var ground = Object.Put<Shape>(name, shape => shape.Tint = Color.Clear).At(x, 0, width, HeaderHeight);
        ground.Object.Add<Button>().Clicked += action;
        return ground.Object;
    }

    /// <param name="wanted">−1 shuts the drawer.</param>
    private void Show(int wanted)
    {
        if (wanted >= 0) open = wanted;
        foreach (var (place, (title, content)) in leaves.Index())
        {
            content.Active = place == wanted;
            title.Tint = place == open ? ColorLibrary.AlmostBlack : ColorLibrary.Grey;
        }
        arrow.Path = wanted >= 0 ? LineIcon.Down : ShutArrow;
        Get<SizeHints>()!.Height = HeaderHeight + (wanted >= 0 ? ContentHeight : 0);
        Rect.MarkLayout();
    }
}
