/*
 * Shows how a click handler with a time limit behaves. The button's handler counts videos and
 * rewrites the line above it; WithTimeLimit holds it to one click in three seconds, and a slider
 * that the user can't move shows how much of the wait is left.
 */
using App.Utility;
using Engine.Controls;
using Engine.Input;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;

namespace Gallery.App;

public sealed class TapsPage : LocalizedPage
{
    private const float Limit = 3;
    private Button? button;

    public override string Title => "A button that takes one tap in three seconds";

    protected override IEnumerable<PageState> OwnStates => [new("Tap five times", () =>
    {
        // The taps follow each other without a pause, so that they fall within one time limit.
        for (var tap = 0; tap < 5; tap++) Hand.Tap(button!.Rect);
    })];

    protected override void BuildContent(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        var card = root.Put<Shape>("Card", shape => (shape.Corners, shape.Shadow) = (32, 8)).Object;
        card.Rect.Pin(new(0.5f), default, new(560, 300));
        card.Add<Column>(column => (column.Padding, column.Spacing, column.Align) = (32, 24, Align.Middle));
        var line = card.PutLabel("Line", "", 28, 700);
        button = card.PutButton("Fetch", "+ 12 MB", ButtonLook.Main);
        var wait = card.PutSlider("Wait", high: Limit);
        wait.Usable = false;

        var videos = 0;
        void Count() => line.Text = "MOSK_TRAINING/Videos Size".LocalizeAndReplacePlaceholders($"{videos}", $"{videos * 12}");
        Count();
        var taps = button.OnClick(() =>
        {
            videos++;
            Count();
        });
        taps.WithTimeLimit(Limit);
        // What is left is the last click plus 3 minus now: a click at 10 s leaves 2 at 11 s. After
        // 13 s the value is negative and is held at 0.
        card.Add<Watch>().EachFrameDo = () => wait.SetSilently((float)Math.Clamp(taps.TimeOfLastClick + Limit - Clock.RealNow, 0, Limit));
    }

    private sealed class Watch : Component
    {
        public Action? EachFrameDo { get; set; }
        protected override void EachFrame() => EachFrameDo?.Invoke();
    }
}
