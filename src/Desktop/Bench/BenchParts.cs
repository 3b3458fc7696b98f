using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;

namespace Desktop.Bench;

/// <summary>The bench's cards, and small controls with words in the user's language.</summary>
internal static class BenchParts
{
    public static Shape PutCard(this SceneObject parent, string name, float height) => Lifecycle.Build(() =>
    {
        var card = parent.Put<Shape>(name, shape => shape.Corners = 16);
        card.Object.Add<SizeHints>(hints => hints.Height = height);
        return card;
    });

    /// <summary>One line in the user's language.</summary>
    public static Label PutText(this SceneObject parent, string text, int weight = 500, float size = SmallBuilding.TextSize,
        TextAlign align = TextAlign.Left) =>
        parent.PutLine(text, text.Local(), weight, size, align);

    public static LineIcon PutIcon(this SceneObject parent, string path, float width = 5) =>
        parent.Put<LineIcon>("Icon", icon => (icon.Path, icon.Width) = (path, width));

    public static Picture PutPicture(this SceneObject parent, string resource) =>
        parent.Put<Picture>(resource, picture => (picture.Sprite, picture.KeepsAspect) = (Packaged.Load<Sprite>(resource), true));

    public static Button PutSmallButton(this SceneObject parent, string text, string? icon = null) =>
        parent.PutSmallButton(text, text.Local(), icon);
    public static TextInput PutSmallTextInput(this SceneObject parent, string name, string hint) =>
        SmallBuilding.PutSmallTextInput(parent, name, hint.Local());

    public static DropDown PutSmallDropDown(this SceneObject parent, string name, IReadOnlyList<string> options) =>
        SmallBuilding.PutSmallDropDown(parent, name, [.. options.Select(Words.Local)]);
}
