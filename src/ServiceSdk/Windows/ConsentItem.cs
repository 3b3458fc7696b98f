using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;

namespace ServiceSdk.Windows;

/// <summary>One thing to consent to: its name, a description that folds away, and room for controls at its side.</summary>
internal sealed class ConsentItem : Component
{
    private Label title = null!, text = null!, more = null!;
    private string moreText = "", lessText = "";

    public SceneObject Side { get; private set; } = null!;

    public bool IsOpen
    {
        get => text.Object.Active;
        set
        {
            text.Object.Active = value;
            more.Text = value ? lessText : moreText;
        }
    }

    public static ConsentItem Put(SceneObject parent, string name) => Lifecycle.Build(() =>
    {
        var card = parent.Put<Shape>(name, shape => (shape.Corners, shape.Tint) = (20, Look.Now.Inset)).Object;
        card.Add<Column>(column => (column.Padding, column.Spacing, column.StretchesWidth) =
            (SdkWindow.Choose<Padding>(new(20, 12, 20, 12), new(16, 6, 16, 8)), Button.Lip, true));
        var head = card.Put<Row>("Head", row => (row.Spacing, row.Align) = (12, Align.Middle)).Object;
        var words = head.Put<Column>("Words", column => (column.StretchesWidth, column.Align) = (true, Align.Left)).Object;
        words.Add<SizeHints>(hints => (hints.Width, hints.FlexibleWidth, hints.MinHeight) = (0, 1, Button.Height + Button.Lip));
        var title = words.PutLabel("Title", "", SdkWindow.Choose(20, 18), 700);
        var more = words.PutLabel("More", "", 16, 700);
        more.Tint = Look.Now.Focus;
        var side = head.Put<Row>("Side", row => (row.Spacing, row.Align) = (12, Align.Middle)).Object;
        var text = card.PutLabel("Text", "", SdkWindow.Choose(18, 16));
        text.Object.Active = false;

        var item = card.Add<ConsentItem>(item =>
        {
            item.title = title;
            item.text = text;
            item.more = more;
            item.Side = side;
        });
        // The whole text folds and unfolds the description: a finger needs more room than its last word.
        words.Add<Shape>().Tint = Color.Clear;
        words.Add<Button>().Clicked += () => item.IsOpen = !item.IsOpen;
        return item;
    });

    public void ShowTexts(string title, string text, string more, string less)
    {
        this.title.Text = title;
        this.text.Text = text;
        moreText = more;
        lessText = less;
        IsOpen = IsOpen;
    }
}
