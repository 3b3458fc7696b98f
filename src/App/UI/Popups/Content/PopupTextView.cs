using App.UI.Texts;
using App.Utility;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;

namespace App.UI.Popups.Content;

/// <summary>A text of the popup's content.</summary>
public sealed class PopupTextView : Component
{
    /// <summary>Line spacing of the body, which is smaller on phones as they are less high.</summary>
    private static float BodyLines => Device.IsTablet ? 1.28f : 1.1f;
    private static int GapBelowHeader => Device.IsTablet ? 9 : 8;

    [Designed] private Localize localize = null!;
    [Designed] private Label popupText = null!;

    public static PopupTextView PutHeader(SceneObject parent) => Put(parent, "Header", 28, 700, 1, GapBelowHeader);
    public static PopupTextView PutBody(SceneObject parent) => Put(parent, "Body", 20, 500, BodyLines, gapBelow: 0);

    public static PopupTextView PutRationale(SceneObject parent)
    {
        var view = Put(parent, "Rationale", 18, 500, 1, gapBelow: 0);
        view.popupText.Tint = ColorLibrary.Grey;
        return view;
    }

    public void SetLocalizationTerm(string term) => localize.SetTerm(term);

    /// <summary>The text may contain user input, so it is not parsed as markup.</summary>
    public void SetFreeText(string text) => popupText.Text = text;

    private static PopupTextView Put(SceneObject parent, string name, float size, int weight, float lineSpacing, int gapBelow) =>
        Lifecycle.Build(() =>
        {
            var made = parent.Put<Column>(name, column => (column.Padding, column.StretchesWidth) = (new(0, 0, 0, gapBelow), true)).Object;
            var text = made.PutLabel("Text", "", size, weight);
            (text.Align, text.LineSpacing) = (TextAlign.Centre, lineSpacing);
            var localize = text.Object.Add<Localize>();
            return made.Add<PopupTextView>(view => (view.localize, view.popupText) = (localize, text));
        });
}
