using App.UI.Buttons;
using Engine.Controls;
using Engine.Objects;

namespace App.UI.Texts;

public static class TextBuilding
{
    /// <summary>A label that shows a term in the user's language, and follows changes of the language.</summary>
    public static Label PutText(this SceneObject parent, string name, string term, float size = 20, int weight = 500) =>
        Lifecycle.Build(() =>
        {
            var label = parent.PutLabel(name, "", size, weight);
            label.Object.Add<Localize>(text => text.Term = term);
            return label;
        });

    /// <summary>A button with a localised text and a sound. It is created as wide as its text.</summary>
    public static Button PutTextButton(this SceneObject parent, string name, string term, ButtonLook? look = null, string? icon = null) =>
        Lifecycle.Build(() =>
        {
            var button = parent.PutButton(name, " ", look, icon);
            button.Label().Object.Add<Localize>(text => text.Term = term);
            button.Object.Add<ButtonAudio>();
            return button;
        });

    public static Label Label(this Button button) => button.Content!.AllBelow<Label>(Inactive.Include).First();
}
