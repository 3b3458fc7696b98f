using System.Numerics;
using App.UI.Decorations;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;

namespace Gallery.App;

public sealed class DecorationsPage : GalleryPage
{
    private BurstAnimation? burst;
    private SprinklesAnimation? sprinkles;
    private Label? said;

    public override string Title => "Burst, sprinkles, cogwheels and dots";
    public override double BestAfter => 0.9;

    public override IEnumerable<PageState> States =>
    [
        new("Burst", Celebrate), new("Sprinkles", () => sprinkles!.Play()),
        new("Stop", () => sprinkles!.Object.Active = false), new("Again", () => sprinkles!.Object.Active = true),
    ];

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        var grid = root.Put<Grid>("Cards", grid =>
        {
            grid.Cell = root.Rect.Size * 0.5f - new Vector2(32);
            grid.Spacing = new(16);
            grid.Align = Align.Middle;
        }).Object;
        grid.Rect.Fill();

        var done = Card(grid, "An update is done", ColorLibrary.Blue, ColorLibrary.White);
        var check = done.Put<Shape>("Done", shape => (shape.Corners, shape.Tint, shape.Ring) = (Corners.Pill, ColorLibrary.Green, 8));
        var side = MathF.Min(96, done.Rect.Height * 0.4f);
        check.Rect.Pin(new(0.5f), Vector2.Zero, new(side));
        check.Object.Put<Picture>("Check", picture => picture.Sprite = Packaged.Load<Sprite>("icons/check")).Rect.Fill(side / 5, side / 5,
            side / 5, side / 5);
        burst = done.PutBurst("Burst", check.Rect, side * 1.35f);
        said = Caption(done, "", ColorLibrary.White);
        said.Rect.Pin(new(0.5f, 0), new(0, 12), new(300, 28));

        var shower = Card(grid, "Sprinkles alone", ColorLibrary.White, ColorLibrary.DarkBlue);
        sprinkles = shower.PutSprinkles("Sprinkles", side * 1.35f);

        var busy = Card(grid, "Busy", ColorLibrary.White, ColorLibrary.DarkBlue);
        var large = busy.PutCogwheel("Large", ColorLibrary.Blue);
        large.Rect.Pin(new(0.5f), new(-side * 0.34f, -side * 0.05f), new(side));
        var small = busy.PutCogwheel("Small", ColorLibrary.Orange);
        (small.RotateClockwise, small.Duration) = (false, 0.05f * 0.75f);
        small.StartAnimation();
        small.Rect.Pin(new(0.5f), new(side * 0.36f, side * 0.18f), new(side * 0.75f));

        var loading = Card(grid, "Loading", ColorLibrary.White, ColorLibrary.DarkBlue);
        var line = loading.Put<Row>("Line", row => row.Align = Align.Middle).Object;
        line.Rect.Fill();
        line.PutLabel("Text", "Looking for figures", 28, 700).Wraps = false;
        line.PutDots("Dots", 28, 700);

        Celebrate();
        Tween.Later(0.6, sprinkles.Play);
    }

    private void Celebrate()
    {
        said!.Text = "";
        burst!.PlayOnce(() => said.Text = "The last sprinkle has gone");
    }

    private static SceneObject Card(SceneObject grid, string title, Color ground, Color ink)
    {
        var card = grid.Put<Shape>(title, shape => (shape.Corners, shape.Shadow, shape.Tint) = (24, 4, ground)).Object;
        card.Rect.ExtraSize = grid.Get<Grid>()!.Cell;
        Caption(card, title, ink).Rect.Pin(new(0.5f, 1), new(0, -16), new(300, 28));
        return card;
    }

    private static Label Caption(SceneObject card, string text, Color ink)
    {
        var label = card.PutLabel("Caption", text, 20, 700);
        (label.Align, label.Tint) = (TextAlign.Centre, ink);
        return label;
    }
}
