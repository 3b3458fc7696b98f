using App.Utility;
using Engine.Controls;
using Engine.Objects;
using FigureSimulator;
using FigureSimulator.Remarks;

namespace Desktop.Bench;

/// <summary>
/// What toys and app say to each other, the newest at the bottom. The list only listens while it is open. All texts between
/// the app and its Bluetooth module can be recorded in a file.
/// </summary>
internal sealed class MessageList : Component
{
    private const int Rows = 9;
    private const float RowHeight = 24;
    private const string ToApp = "M20 11 L7 24 L20 37 M7 24 H41", FromApp = "M28 11 L41 24 L28 37 M41 24 H7";

    private readonly Queue<Remark> remarks = [];
    private readonly List<Row> rows = [];
    private Label record = null!, file = null!;
    private TextRecorder? recorder;
    private bool isOld;

    public ToyBox Box { get; set; } = null!;

    protected override void Created()
    {
        for (var i = 0; i < Rows; i++) rows.Add(new Row(Object, RowHeight * i));
        file = Object.PutText("").At(12, RowHeight * (Rows - 1), 368, RowHeight);
        file.Tint = ColorLibrary.Grey;
        var button = Object.PutSmallButton("Record").At(296, -34, 84, 28);
        button.Clicked += ToggleRecording;
        record = button.Content!.FindBelow<Label>(Inactive.Include)!;
    }

    protected override void Enabled() => Box.Remarked += Add;
    protected override void Disabled() => Box.Remarked -= Add;
    protected override void Destroyed() => recorder?.Dispose();

    protected override void Late()
    {
        if (!isOld) return;
        isOld = false;
        // The last line tells where the recording is.
        var free = file.Text == "" ? Rows : Rows - 1;
        foreach (var (row, remark) in rows.Zip(remarks.Skip(remarks.Count - free))) row.Show(remark);
        rows[^1].Object.Active = free == Rows;
    }

    private void ToggleRecording()
    {
        recorder?.Dispose();
        recorder = recorder is null ? new(Box) : null;
        record.Text = (recorder is null ? "Record" : "Stop").Local();
        file.Text = $"{(recorder is null ? "Recorded in" : "Recording in").Local()} {TextRecorder.File}";
        isOld = true;
    }

    private void Add(Remark remark)
    {
        remarks.Enqueue(remark);
        if (remarks.Count > Rows) remarks.Dequeue();
        isOld = true;
    }

    private sealed class Row
    {
        private const float Left = 38, Right = 380, Gap = 10, ByteWidth = 21;

        private readonly LineIcon arrow;
        private readonly Label name, words, bytes;

        public Row(SceneObject parent, float y)
        {
            Object = new SceneObject("Message", parent);
            Object.Rect.Fill(0, 0, 0, y);
            arrow = Object.PutIcon("", width: 6).At(12, 4, 16, 16);
            (name, words, bytes) = (Object.PutText("", weight: 700), Object.PutText(""), Object.PutText("", align: TextAlign.Right));
        }

        public SceneObject Object { get; }

        public void Show(Remark remark)
        {
            (arrow.Path, arrow.Tint) = remark.FromApp ? (FromApp, ColorLibrary.Blue) : (ToApp, ColorLibrary.DarkGreen);
            (name.Text, words.Text) = (ToyCard.NameOf(remark.Toy), remark.Words);
            var at = Left;
            foreach (var label in (Label[])[name, words])
            {
                var width = MathF.Ceiling(label.PreferredSize(label.Text).X);
                label.At(at, 0, width, RowHeight);
                at += width + 5;
            }
            // As many bytes as there is room for.
            var all = remark.Bytes.Split(' ');
            var most = (int)((Right - at - Gap) / ByteWidth);
            bytes.Text = all.Length > most ? $"{string.Join(' ', all[..Math.Max(0, most - 1)])} …" : remark.Bytes;
            bytes.At(at, 0, Right - at, RowHeight);
        }
    }
}
