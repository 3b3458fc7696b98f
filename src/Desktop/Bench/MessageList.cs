using Engine.Controls;
using Engine.Layout;
using Engine.Objects;
using FigureSimulator;

namespace Desktop.Bench;

/// <summary>What toys and app say to each other, the newest at the bottom; only while it is open does anybody listen.</summary>
internal sealed class MessageList : Component
{
    private const int Rows = 7;
    private const float OpenHeight = 216, ClosedHeight = 40, RowHeight = 24;
    private const string ToApp = "M20 11 L7 24 L20 37 M7 24 H41", FromApp = "M28 11 L41 24 L28 37 M41 24 H7";

    private readonly Queue<Remark> remarks = [];
    private readonly List<Row> rows = [];
    private ToyBox box = null!;
    private SceneObject list = null!;
    private LineIcon arrow = null!;
    private bool isOld;

    public static MessageList Put(SceneObject parent, ToyBox box) => Lifecycle.Build(() =>
    {
        var card = parent.PutCard("Messages", OpenHeight).Object.Add<MessageList>();
        card.box = box;
        card.Build();
        return card;
    });

    protected override void Enabled() => Listen(true);
    protected override void Disabled() => Listen(false);

    protected override void Late()
    {
        if (!isOld) return;
        isOld = false;
        foreach (var (row, remark) in rows.Zip(remarks)) row.Show(remark);
    }

    private void Build()
    {
        var header = Object.Put<Shape>("Header", shape => shape.Tint = Engine.Maths.Color.Clear).At(0, 0, 392, ClosedHeight);
        header.Object.Add<Button>().Clicked += () => Open(!list.Active);
        arrow = header.Object.PutIcon(LineIcon.Down).At(8, 8, 24, 24);
        header.Object.PutText("Messages", weight: 700, size: 16).At(36, 8, 200, 24);
        list = new SceneObject("List", Object);
        list.Rect.Fill();
        for (var i = 0; i < Rows; i++) rows.Add(new Row(list, ClosedHeight + RowHeight * i));
    }

    private void Open(bool open)
    {
        list.Active = open;
        arrow.Path = open ? LineIcon.Down : "M18 12 L30 24 L18 36";
        Get<SizeHints>()!.Height = open ? OpenHeight : ClosedHeight;
        Rect.MarkLayout();
        Listen(open);
    }

    private void Listen(bool on)
    {
        box.Remarked -= Add;
        if (on) box.Remarked += Add;
    }

    private void Add(Remark remark)
    {
        remarks.Enqueue(remark);
        if (remarks.Count > Rows) remarks.Dequeue();
        isOld = true;
    }

    private sealed class Row(SceneObject parent, float y)
    {
        private const float Left = 38, Right = 380, Gap = 10, ByteWidth = 21;

        private readonly LineIcon arrow = parent.PutIcon("", width: 6).At(12, y + 4, 16, 16);
        private readonly Label name = parent.PutText("", weight: 700);
        private readonly Label words = parent.PutText("");
        private readonly Label bytes = parent.PutText("", align: TextAlign.Right);

        public void Show(Remark remark)
        {
            (arrow.Path, arrow.Tint) = remark.FromApp ? (FromApp, Look.Blue) : (ToApp, Look.DarkGreen);
            (name.Text, words.Text) = (ToyCard.FirstName(remark.Toy), remark.Words);
            var at = Left;
            foreach (var label in (Label[])[name, words])
            {
                var width = MathF.Ceiling(label.PreferredSize(label.Text).X);
                label.At(at, y, width, RowHeight);
                at += width + 5;
            }
            // As many bytes as there is room for.
            var all = remark.Bytes.Split(' ');
            var most = (int)((Right - at - Gap) / ByteWidth);
            bytes.Text = all.Length > most ? $"{string.Join(' ', all[..Math.Max(0, most - 1)])} …" : remark.Bytes;
            bytes.At(at, y, Right - at, RowHeight);
        }
    }
}
