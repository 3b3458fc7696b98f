using System.Numerics;
using App.Utility;
using Engine.Controls;
using Engine.Layout;
using Engine.Machine;
using Engine.Maths;
using Engine.Objects;

namespace Gallery;

/// <summary>
/// The grey area beside the device, with a heading and a column that scrolls. It can be folded away; then only the
/// button that brings it back is left.
/// </summary>
public sealed class SidePanel
{
    public const float Width = 424, FoldedWidth = 64;

    private const string FoldIcon = "M12 9 H36 A6 6 0 0 1 42 15 V33 A6 6 0 0 1 36 39 H12 A6 6 0 0 1 6 33 V15 A6 6 0 0 1 12 9 Z M29 9 V39";
    internal static readonly ButtonLook Grey = new(ColorLibrary.Silver, Color.Clear, ColorLibrary.AlmostBlack);

    private readonly SceneObject inside;

    public SidePanel(string heading)
    {
        var canvas = Canvas.New(heading);
        canvas.PictureSize = new(Width, 900);
        Scenes.Keep(canvas.Object);
        var ground = canvas.Object.Put<Shape>("Ground", shape => shape.Tint = ColorLibrary.AlmostWhite);
        ground.Rect.Fill();

        inside = new SceneObject("Inside", canvas.Object);
        inside.Rect.Fill();
        var title = inside.PutLabel("Heading", heading, 22, 700);
        title.Wraps = false;
        title.Rect.Pin(new(0, 1), new(16, -18), new(300, 28));
        var view = inside.PutScrollView("Scroll");
        view.Rect.Fill(0, 0, 0, 60);
        Content = view.Content!;
        Content.Get<Column>()!.Spacing = 12;
        Content.Get<Column>()!.Padding = new(16, 0, 16, 16);

        var fold = new SceneObject("Fold", canvas.Object);
        fold.Rect.Pin(Vector2.One, new(-8, -8), new(48));
        fold.Add<Shape>(shape => (shape.Tint, shape.Corners) = (ColorLibrary.AlmostWhite, 12));
        fold.Put<LineIcon>("Icon", icon => icon.Path = FoldIcon).Rect.Pin(new(0.5f), Vector2.Zero, new(32));
        fold.Add<Button>().Clicked += () => IsFolded = !IsFolded;

        Window.Beside = canvas;
        Window.BesideWidth = Width;
    }

    /// <summary>A column for cards.</summary>
    public SceneObject Content { get; }

    public bool IsFolded
    {
        get => !inside.Active;
        set
        {
            inside.Active = !value;
            Window.BesideWidth = value ? FoldedWidth : Width;
        }
    }

    /// <summary>A white card in the column.</summary>
    public SceneObject PutCard(string name)
    {
        var card = Content.Put<Shape>(name, shape => shape.Corners = 16);
        card.Object.Add<Column>(column => (column.Padding, column.Spacing, column.StretchesWidth) = (12, 8, true));
        return card.Object;
    }

    /// <summary>A small grey button, 36 high.</summary>
    public static Button PutButton(SceneObject parent, string text, Action click, string? icon = null) => Lifecycle.Build(() =>
    {
        var button = parent.PutButton(text, text, Grey, icon);
        button.Face!.Corners = 12;
        button.Content!.Get<Row>()!.Padding = Padding.Sides(12);
        foreach (var label in button.Content.AllBelow<Label>(Inactive.Include)) (label.Size, label.SmallestSize) = (14, 12);
        foreach (var line in button.Content.AllBelow<LineIcon>(Inactive.Include)) (line.Size, line.Width) = (20, 5);
        button.Object.Add<SizeHints>(hints => hints.Height = 36);
        button.Rect.SetHeight(36);
        button.Clicked += click;
        return button;
    });
}
