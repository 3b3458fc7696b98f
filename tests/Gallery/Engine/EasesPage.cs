/*
 * Draws the eases of Ease.All as curves in a grid, with a dot on each that shows the timing. Build
 * gives each card an EaseCurve and a tween that moves its Time to 1; setting Time asks for a
 * redraw, and Draw puts the dot at the eased height. The states steer the tweens together through
 * the list that Build fills.
 */
using System.Numerics;
using App.Utility;
using Engine.Controls;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;
using SkiaSharp;

namespace Gallery.Engine;

/// <summary>Each ease as a curve, with a dot that follows it.</summary>
public sealed class EasesPage : GalleryPage
{
    private readonly List<Tween> tweens = [];

    public override string Title => "Every ease; play, kill, complete, rewind";
    public override double BestAfter => 1.2;

    public override IEnumerable<PageState> States =>
    [
        new("Play from the start", () => tweens.ForEach(tween => tween.Restart())),
        new("Play backwards", () => tweens.ForEach(tween => tween.PlayBackwards())),
        new("Pause", () => tweens.ForEach(tween => tween.Pause())), new("Complete", () => tweens.ForEach(tween => tween.Complete())),
        new("Rewind", () => tweens.ForEach(tween => tween.Rewind())), new("Kill", () => tweens.ForEach(tween => tween.Kill())),
    ];

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        var scroll = root.PutScrollView("Page");
        scroll.Rect.Fill();
        scroll.Content!.Get<Column>()!.Padding = 24;
        // Counts how many cards of at least 144 fit with gaps of 12; the added 12 makes up for the
        // last card, which has no gap after it. A root 800 wide gives 764 / 156, so 4 columns. One
        // column needs a width of at least 192.
        var columns = (int)((root.Rect.Width - 48 + 12) / 156);
        var grid = scroll.Content!.Put<Grid>("Eases", grid =>
        {
            // Widens the cells to use up the rest: 764 / 4 - 12 is 179, and four cells with three
            // gaps fill the 752 inside the padding.
            grid.Cell = new((root.Rect.Width - 48 + 12) / columns - 12, 138);
            grid.Spacing = new(12);
        }).Object;
        foreach (var ease in Ease.All)
        {
            var card = grid.Put<Shape>(ease.Name, shape => (shape.Corners, shape.Shadow) = (16, 4)).Object;
            var name = card.PutLabel("Name", ease.Name, 14, 700);
            name.Align = TextAlign.Centre;
            name.Rect.Pin(new(0.5f, 1), new(0, -8), new(140, 20));
            var curve = card.Put<EaseCurve>("Curve", curve => curve.Ease = ease);
            curve.Rect.Fill(20, 34, 20, 52);
            // The tween is linear because Draw applies the ease itself; an eased tween would apply
            // it twice.
            tweens.Add(Tween.To(() => curve.Time, time => curve.Time = time, 1, 2).With(Ease.Linear).Keep().On(curve));
        }
    }

    private sealed class EaseCurve : Element
    {
        private static readonly SKPaint line = new()
        {
            IsAntialias = true,
            IsStroke = true,
            StrokeWidth = 3,
            StrokeCap = SKStrokeCap.Round,
            Color = Paints.ToSkia(ColorLibrary.Blue),
        };
        private float time;

        public Ease Ease { get; set; } = Ease.Linear;

        public float Time
        {
            get => time;
            set
            {
                time = value;
                Redraw.Ask();
            }
        }

        protected override void Draw(SKCanvas canvas, Vector2 size, float opacity)
        {
            var last = At(0);
            // Joins 60 short lines into the curve; the last one ends exactly at 1.
            for (var step = 1; step <= 60; step++)
            {
                var next = At(step / 60f);
                canvas.DrawLine(last, next, line);
                last = next;
            }
            var dot = At(time);
            canvas.DrawCircle(dot.X, dot.Y, 7, Paints.Fill(ColorLibrary.Orange, opacity));

            // Skia's y grows downwards, so the value is turned over: in an area 52 high, 0 lies at
            // 52, 0.5 at 26 and 1 at 0. An ease that goes above 1 leaves the area at the top.
            SKPoint At(float part) => new(part * size.X, (1 - Ease.At(part)) * size.Y);
        }
    }
}
