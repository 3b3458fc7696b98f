using System.Numerics;
using Engine.Devices;
using Engine.Input;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;
using Engine.Time;

namespace Engine.Controls;

/// <summary>
/// A question in front of everything on the device. It stays across scene changes until it is answered. The back key chooses its first
/// answer.
/// </summary>
public static class Dialog
{
    private const int InFront = 10_000;
    private const float Widest = 560, Margin = 16;

    /// <summary>In seconds.</summary>
    private const double Coming = 0.24;

    /// <summary>Whether a question is open.</summary>
    public static bool IsOpen => Scenes.FindObject(nameof(Dialog)) is not null;

    /// <summary>Shows a question, and returns the index of the chosen button.</summary>
    public static Task<int> Ask(string title, string text, params string[] buttons) => Ask(CancellationToken.None, title, text, buttons);

    /// <summary>Shows a question as above, but closes it without an answer when <paramref name="over"/> is cancelled.</summary>
    public static Task<int> Ask(CancellationToken over, string title, string text, params string[] buttons)
    {
        var answer = new TaskCompletionSource<int>();
        var canvas = Lifecycle.Build(() =>
        {
            var canvas = Canvas.New(nameof(Dialog), InFront);
            var screen = new SceneObject("Screen", canvas.Object);
            screen.Rect.Pin(Vector2.Zero, Vector2.Zero, Device.Points);
            screen.Place.LocalScale = new(Device.Density);
            screen.Put<Shape>("Scrim", scrim => scrim.Tint = Look.Now.Scrim).Rect.Fill();

            var card = screen.Put<Shape>("Card", shape => (shape.Corners, shape.Shadow) = (32, 8)).Object;
            card.Rect.ExtraSize = new(MathF.Min(Widest, Device.Points.X - 48), 0);
            card.Add<Column>(column => (column.Padding, column.Spacing, column.StretchesWidth) = (40, 16, true));
            card.Add<FitContent>(fit => fit.Height = Fit.Preferred);
            if (title.Length > 0) card.PutLabel("Title", title, 28, 700).Align = TextAlign.Centre;
            if (text.Length > 0) card.PutLabel("Text", text).Align = TextAlign.Centre;

            var row = card.Put<Row>("Buttons", row => (row.Padding, row.Spacing) = (new(0, 12, 0, 0), 16)).Object;
            for (var i = 0; i < buttons.Length; i++)
            {
                var index = i;
                // The last button is the default answer.
                var button = row.PutButton(buttons[i], buttons[i], i == buttons.Length - 1 ? ButtonLook.Main : ButtonLook.Second);
                button.Object.Add<SizeHints>(hints => (hints.Width, hints.FlexibleWidth) = (0, 1)); // all equally wide
                button.Clicked += () =>
                {
                    canvas.Object.Destroy();
                    answer.TrySetResult(index);
                };
            }
            return canvas;
        });
        Scenes.Keep(canvas.Object);
        canvas.Object.Add<BackKey>();
        // On a small phone a long text is scaled down, so that the buttons stay visible.
        var whole = canvas.Object.Child("Screen/Card")!.Rect;
        whole.LayoutNow();
        var scale = MathF.Min(1, (Device.Points.Y - 2 * Margin) / whole.Height);
        whole.LocalScale = new(scale);
        foreach (var button in whole.Object.AllBelow<Button>()) button.WidenTouch(button.Rect.Size, scale);
        canvas.Opacity = 0;
        Tween.To(() => canvas.Opacity, value => canvas.Opacity = value, 1, Coming).InRealTime().On(canvas);
        over.Register(() =>
        {
            if (Loop.IsMainThread) Withdraw();
            else Loop.Post(Withdraw);
        });
        return answer.Task;

        void Withdraw()
        {
            canvas.Object.Destroy();
            answer.TrySetCanceled(over);
        }
    }

    private sealed class BackKey : Component
    {
        protected override void EachFrame()
        {
            if (Keys.TakeStroke(Key.Escape)) Object.FindBelow<Button>()?.Click();
        }
    }
}
