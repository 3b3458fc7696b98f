using System.Numerics;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;
using Engine.Time;
using SkiaSharp;

namespace Engine.Tests.Layout;

public sealed class CanvasTests : IDisposable
{
    private const string Red = "FF0000FF", Blue = "0000FFFF", Nothing = "00000000";
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly Sheet sheet = new(100, 60);

    public void Dispose()
    {
        sheet.Dispose();
        run.Dispose();
    }

    private static Shape Box(string name, SceneObject parent, string colour, float x, float y, float width, float height)
    {
        var box = new SceneObject(name, parent).Add<Shape>();
        box.Tint = Color.Hex(colour);
        box.Rect.Pin(Vector2.Zero, new(x, y), new(width, height));
        return box;
    }

    [Fact]
    public void Elements_stand_at_device_pixels_in_the_order_of_their_objects()
    {
        var canvas = Canvas.New("screen");
        var red = Box("red", canvas.Object, Red, 10, 10, 40, 20);
        var blue = Box("blue", canvas.Object, Blue, 30, 10, 40, 20);
        sheet.Draw();
        Assert.Equal((Red, Blue, Blue, Nothing), (sheet[10, 10], sheet[30, 29], sheet[69, 10], sheet[70, 30]));
        Assert.Equal(new Vector3(30, 10, 0), blue.Place.Position);
        Assert.Same(blue, Canvases.At(new(40, 15)));

        red.Object.ChildIndex = 1;
        sheet.Draw();
        Assert.Equal(Red, sheet[49, 15]);

        red.Rect.Position2 += new Vector2(0, 25);
        sheet.Draw();
        Assert.Equal((Blue, Red), (sheet[49, 15], sheet[49, 40]));

        blue.Place.LocalScale = Vector3.Zero; // a canvas scaled to zero cannot be touched
        Assert.Null(Canvases.At(new(45, 15)));

        blue.Object.Active = false;
        sheet.Draw();
        Assert.Equal(Nothing, sheet[49, 15]);

        red.Object.Destroy();
        sheet.Draw();
        Assert.Equal(Nothing, sheet[49, 40]);
    }

    [Fact]
    public void What_moves_below_a_clear_group_asks_for_no_frame_until_the_group_can_be_seen()
    {
        var group = Canvas.New("screen").Object.Add<UiGroup>();
        var box = Box("red", new SceneObject("page", group.Object), Red, 0, 0, 50, 50);
        Assert.True(Asks());
        group.Opacity = 0;
        Assert.False(Asks());
        group.On = false;
        Assert.True(Asks());
        group.On = true;
        Assert.False(Asks());
        group.Opacity = 0.1f;
        Assert.True(Asks());
        group.Get<Canvas>()!.Opacity = 0;
        Assert.False(Asks());

        bool Asks()
        {
            Redraw.Done();
            box.Rect.Position2 += Vector2.One;
            return Redraw.IsAsked;
        }
    }

    [Fact]
    public void A_canvas_fades_as_one_picture_without_showing_what_its_elements_hide()
    {
        var canvas = Canvas.New("screen");
        Box("red", canvas.Object, Red, 0, 0, 50, 50);
        Box("blue", canvas.Object, Blue, 0, 0, 50, 50);
        canvas.Opacity = 0.5f;
        sheet.Draw();
        Assert.Matches("^0000(FF|80|7F|FE)(7F|80)$", sheet[10, 10]);
        canvas.Opacity = 0;
        sheet.Draw();
        Assert.Equal(Nothing, sheet[10, 10]);
    }

    [Fact]
    public void A_whole_canvas_that_is_destroyed_is_drawn_no_more()
    {
        var canvas = Canvas.New("screen");
        var box = Box("red", canvas.Object, Red, 0, 0, 50, 50);
        box.Corners = Corners.Top(4);
        box.Object.Add<Mask>();
        sheet.Draw();
        canvas.Object.Destroy();
        sheet.Draw();
        Assert.Equal((Nothing, null), (sheet[5, 5], Canvases.At(new(5, 5))));
        HandClock.Advance(HandClock.FrameTime); // the brushes of the canvas are released now
        sheet.Draw();
        Assert.Equal(Nothing, sheet[5, 5]);
    }

    [Fact]
    public void An_order_number_lifts_a_canvas_out_of_its_place()
    {
        var low = Canvas.New("low");
        Box("red", low.Object, Red, 0, 0, 50, 50);
        var inner = new SceneObject("inner", low.Object);
        inner.Rect.Fill();
        var own = inner.Add<Canvas>();
        Box("green", inner, "00FF00FF", 0, 0, 20, 20);
        Box("last", low.Object, Red, 0, 0, 50, 50);
        var high = Canvas.New("high");
        Box("blue", high.Object, Blue, 10, 0, 50, 50);
        sheet.Draw();
        Assert.Equal((Red, Blue), (sheet[5, 5], sheet[15, 5]));

        own.Order = 1;
        sheet.Draw();
        Assert.Equal(("00FF00FF", "00FF00FF"), (sheet[5, 5], sheet[15, 5]));

        high.Order = 2;
        sheet.Draw();
        Assert.Equal(("00FF00FF", Blue), (sheet[5, 5], sheet[15, 5]));

        high.CatchesTouches = false;
        Assert.Equal("green", Canvases.At(new(15, 5))?.Name);

        // Destroyed canvases disappear at once, and are not drawn again when their destruction is carried out.
        low.Object.Destroy();
        sheet.Draw();
        Assert.Equal((Nothing, Blue), (sheet[5, 5], sheet[15, 5]));
        high.Object.Destroy();
        HandClock.Advance(HandClock.FrameTime);
        sheet.Draw();
        Assert.Equal(Nothing, sheet[15, 5]);
    }

    [Fact]
    public void Groups_fade_together_and_can_let_touches_through()
    {
        var canvas = Canvas.New("screen");
        var outer = canvas.Object.Add<UiGroup>();
        var box = Box("box", canvas.Object, Red, 0, 0, 50, 50);
        var inner = box.Object.Add<UiGroup>();
        (outer.Opacity, inner.Opacity) = (0.5f, 0.5f);
        sheet.Draw();
        Assert.Equal("40", sheet[5, 5][6..]);

        Assert.Same(box, Canvases.At(new(5, 5)));
        outer.CatchesTouches = false;
        Assert.Null(Canvases.At(new(5, 5)));
        outer.CatchesTouches = true;
        var part = box.Object.Add<Canvas>();
        Assert.Same(box, Canvases.At(new(5, 5)));
        part.CatchesTouches = false;
        Assert.Null(Canvases.At(new(5, 5)));
    }

    [Fact]
    public void A_mask_cuts_its_children_to_its_shape()
    {
        var canvas = Canvas.New("screen");
        var window = Box("window", canvas.Object, Blue, 0, 0, 40, 40);
        window.Corners = Corners.Pill;
        var mask = window.Object.Add<Mask>();
        Box("inside", window.Object, Red, 0, 0, 90, 60);
        var beside = Box("beside", canvas.Object, Blue, 60, 0, 40, 40);
        sheet.Draw();
        Assert.Equal((Red, Nothing, Nothing, Blue), (sheet[20, 20], sheet[1, 1], sheet[45, 20], sheet[61, 1]));
        Assert.Equal(("inside", null), (Canvases.At(new(20, 20))?.Name, Canvases.At(new(45, 20))));

        (mask.Softness, mask.ShowsPicture) = (10, false);
        sheet.Draw();
        Assert.Equal((Red, Nothing), (sheet[20, 20], sheet[45, 20]));
        var edge = Convert.ToInt32(sheet[5, 20][6..], 16);
        Assert.InRange(edge, 60, 200);

        mask.On = false;
        sheet.Draw();
        Assert.Equal(Red, sheet[45, 20]);
    }

    [Theory]
    [InlineData(PictureStyle.Plain, false)]
    [InlineData(PictureStyle.Filled, false)]
    [InlineData(PictureStyle.Plain, true)]
    public void A_picture_cuts_as_far_as_it_can_be_seen_through(PictureStyle style, bool keepsAspect)
    {
        var canvas = Canvas.New("screen");
        Box("behind", canvas.Object, Blue, 0, 0, 100, 60);
        var window = new SceneObject("window", canvas.Object);
        window.Rect.Pin(Vector2.Zero, new(10, 10), new(40, 40));
        var picture = window.Add<Picture>();
        (picture.Style, picture.KeepsAspect) = (style, keepsAspect);
        window.Add<Mask>().ShowsPicture = false;
        Box("inside", window, Red, -10, -10, 90, 60);
        sheet.Draw();
        Assert.Equal((Red, Red, Blue), (sheet[11, 30], sheet[49, 30], sheet[51, 30])); // without a sprite, the mask is the rectangle

        picture.Sprite = Sprite.FromSvg(
            """<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 40 40"><rect width="20" height="40" fill-opacity="0.5"/></svg>""");
        sheet.Draw();
        Assert.Matches("^(7F|80)00(7F|80)FF$", sheet[15, 30]);
        Assert.Equal((Blue, Blue, Blue), (sheet[45, 30], sheet[5, 30], sheet[15, 51]));
    }

    [Fact]
    public void A_canvas_for_a_picture_is_not_on_the_screen()
    {
        var canvas = Canvas.New("photo");
        canvas.PictureSize = new(20, 10);
        Box("red", canvas.Object, Red, 0, 0, 20, 10);
        sheet.Draw();
        Assert.Equal(Nothing, sheet[1, 1]);

        using var photo = SKSurface.Create(new SKImageInfo(20, 10));
        canvas.DrawOn(photo.Canvas);
        using var pixels = photo.PeekPixels();
        Assert.Equal(SKColors.Red, pixels.GetPixelColor(19, 0));
    }

    [Fact]
    public void Drawing_again_allocates_nothing()
    {
        var canvas = Canvas.New("screen");
        var boxes = Enumerable.Range(0, 50).Select(i => Box($"{i}", canvas.Object, Red, i, 0, 10, 10)).ToArray();
        boxes[0].Corners = 4;
        boxes[1].Corners = Corners.Top(4);
        for (var i = 0; i < 3; i++) Frame(i);

        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 10; i++) Frame(i);
        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());

        void Frame(int at)
        {
            foreach (var box in boxes) box.Rect.Position2 = new(at, at);
            Canvases.DrawAll(sheet.Canvas);
        }
    }
}
