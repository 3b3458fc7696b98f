using Engine.Controls;
using Engine.Objects;

namespace App.UI.Texts;

public static class TextBuilding
{
    /// <summary>A label that shows a term in the user's language, whatever language that becomes.</summary>
    public static Label PutText(this SceneObject parent, string name, string term, float size = 20, int weight = 500) => Lifecycle.Build(() =>
    {
        var label = parent.PutLabel(name, "", size, weight);
        label.Object.Add<Localize>(text => text.Term = term);
        return label;
    });
}
