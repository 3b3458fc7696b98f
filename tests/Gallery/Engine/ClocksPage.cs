/*
 * Shows app time and real time as two bars that fill over and over, so that a change of speed or
 * frame rate can be seen. Build lays out one card, and Bar adds a label and a track whose Ticker
 * reads a clock function in each frame and resizes the bar from it. The states write to the static
 * Clock and Loop, not to the page, and the bars follow at their next tick.
 */
using App.Utility;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Time;

namespace Gallery.Engine;

public sealed class ClocksPage : GalleryPage
{
    public override string Title => "Bars that move with the clocks";
    public override double BestAfter => 3;

    public override IEnumerable<PageState> States =>
    [
        new("Half the speed", () => Clock.Speed = 0.5f), new("Normal speed", () => Clock.Speed = 1),
        new("Stand still", () => Clock.Speed = 0),
        new("20 frames a second", () => Loop.FrameRate = 20), new("60 frames a second", () => Loop.FrameRate = 60),
    ];

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        var card = root.Put<Shape>("Card", shape => (shape.Corners, shape.Shadow) = (24, 4)).Object;
        card.Rect.Pin(new(0.5f), default, new(560, 214));
        card.Add<Column>(column => (column.Padding, column.Spacing, column.StretchesWidth) = (24, 16, true));
        Bar(card, "App time", ColorLibrary.Blue, () => Clock.Now);
        Bar(card, "Real time", ColorLibrary.Green, () => Clock.RealNow);
        var frames = card.PutLabel("Frames", "", 18);
        card.Add<Ticker>().Tick = () => frames.Text = $"Frame {Clock.Frame}, {Clock.UtcNow:HH:mm:ss} UTC";
    }

    private static void Bar(SceneObject card, string name, Color color, Func<double> time)
    {
        var label = card.PutLabel(name, name, 18, 700);
        var track = card.Put<Shape>("Track", shape => (shape.Corners, shape.Tint) = (Corners.Pill, ColorLibrary.Silver)).Object;
        track.Add<SizeHints>(hints => hints.Height = 24);
        track.Add<Mask>();
        var bar = track.Put<Shape>("Bar", shape => (shape.Corners, shape.Tint) = (Corners.Pill, color));
        track.Add<Ticker>().Tick = () =>
        {
            // The remainder makes the bar fill once in four seconds: at 10 s, 10 / 4 % 1 is 0.5,
            // so it is half full.
            var part = (float)(time() / 4 % 1);
            // The anchors alone give the width, so the extra size and the offset must both be
            // zero.
            bar.Rect.AnchorLow = new(0, 0);
            bar.Rect.AnchorHigh = new(part, 1);
            bar.Rect.ExtraSize = default;
            bar.Rect.Position2 = default;
            label.Text = $"{name}: {time():0.0} s";
        };
    }

    private sealed class Ticker : Component
    {
        /// <summary>
        /// Starts as an empty action because callers set it only after Add has returned.
        /// </summary>
        public Action Tick = () => { };
        protected override void EachFrame() => Tick();
    }
}
