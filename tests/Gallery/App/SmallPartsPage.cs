/*
 * Shows a few small parts of the app together: a swirl on the page's ground, and a card with a
 * striped bar, a sentence around a picture and a text field. BuildContent copies or puts together
 * the parts and keeps the bar and the swirl in fields. The actions in OwnStates work on those
 * fields, so they can run only once the content has been built.
 */
using App.Field.Scanning;
using App.UI.Decorations;
using App.UI.Progress;
using App.UI.Texts;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;

namespace Gallery.App;

public sealed class SmallPartsPage : LocalizedPage
{
    private ProgressBar bar = null!;
    private Swirl swirl = null!;
    private float progress;

    public override string Title => "A striped bar, a swirl, a field that grows and a sentence around a picture";

    /// <summary>
    /// "Further" goes on in quarters and starts over once the bar is full: 0.5, 0.75, 1, 0, 0.25.
    /// Quarters are exact as floats, so the sum reaches 1 without a rounding error.
    /// </summary>
    protected override IEnumerable<PageState> OwnStates =>
    [
        new("Further", () => bar.SetProgress(progress = progress >= 1 ? 0 : progress + 0.25f)),
        new("Swirl stands", () => swirl.SetActiveAnimation(false)), new("Swirl turns", () => swirl.SetActiveAnimation(true)),
        new("Night", () => swirl.SetColors(ColorLibrary.DarkBlue.WithOpacity(0.2f))),
    ];

    protected override void BuildContent(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        root.Add<Mask>();
        swirl = Templates.Copy<Swirl>(root);
        swirl.Rect.LocalScale = new(1.6f);
        swirl.SetColors(Color.White.WithOpacity(0.35f));

        var card = root.Put<Shape>("Card", shape => (shape.Corners, shape.Shadow) = (24, 4)).Object;
        card.Add<Column>(column => (column.Padding, column.Spacing, column.Align) = (24, 24, Align.Top));
        card.Add<FitContent>(fit => (fit.Width, fit.Height) = (Fit.Preferred, Fit.Preferred));

        bar = Templates.Copy<ProgressBar>(card);
        // Sets the bar and the field in one go, so that the first "Further" goes on from a half to
        // 0.75.
        bar.SetProgress(progress = 0.5f);
        PutSentence(card);
        PutField(card);
    }

    private static void PutSentence(SceneObject card)
    {
        var row = card.Put<Row>("Sentence", row => (row.Spacing, row.Align) = (8, Align.Middle)).Object;
        // The row stays inactive until the notification has both of its labels, so that it becomes
        // active with its parts in place.
        row.Active = false;
        var first = Part("First");
        var picture = row.Put<Picture>("Mark", picture =>
        {
            picture.Sprite = Packaged.Load<Sprite>("icons/connect");
            picture.Tint = ColorLibrary.Blue;
        });
        picture.Object.Add<SizeHints>(hints => (hints.Width, hints.Height) = (32, 32));
        var second = Part("Second");
        row.Add<ScanToAddNotification>(one => (one.FirstLabel, one.SecondLabel) = (first, second));
        row.Active = true;

        Label Part(string name)
        {
            var label = row.PutLabel(name, "", 18, 700);
            label.Wraps = false;
            return label;
        }
    }

    /// <summary>Adds a text field without a frame of its own; the frame around it grows with its text.</summary>
    private static void PutField(SceneObject card)
    {
        var edge = card.Put<Shape>("Field", shape => (shape.Corners, shape.Tint) = (20, ColorLibrary.AlmostWhite)).Object;
        edge.Add<Row>(row => row.Padding = Padding.Sides(20));
        var field = edge.PutTextInput("Input", "", "Mika");
        field.Face = null;
        field.Get<Shape>()!.Tint = Color.Clear;
        field.Object.Child("View")!.Rect.Fill();
        field.Hint!.Add<Localize>(hint => hint.Term = "MOSK_UI/Help Message");
        field.Object.Add<InputResizeOnInput>();
    }
}
