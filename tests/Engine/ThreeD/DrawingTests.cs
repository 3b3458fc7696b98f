using System.Numerics;
using System.Runtime.CompilerServices;
using Engine.Controls;
using Engine.Devices;
using Engine.Graphics;
using Engine.Layout;
using Engine.Machine;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;
using Engine.ThreeD;
using SkiaSharp;

namespace Engine.Tests.ThreeD;

/// <summary>Draws with a real OpenGL context, which is available offscreen on every machine.</summary>
public sealed class DrawingTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();

    public DrawingTests() => Window.Open("Tests", offscreen: true);

    public void Dispose() => run.Dispose();

    [Fact]
    public void A_camera_draws_into_a_target_that_can_be_read_back_and_shown()
    {
        var camera = new SceneObject("Camera").Add<Camera>(camera => (camera.Target, camera.Background) = (new(40, 40), new(0, 0, 1)));
        var red = new Material(PlainShaders.Unlit);
        red.Set(Material.MainColor, new Color(1, 0, 0));
        var box = new SceneObject("Box");
        box.Place.Position = new(0, 1.5f, 5);
        box.Add<MeshView>(view => (view.Mesh, view.Material) = (Shapes.Box(Vector3.One), red));
        camera.DrawNow();
        var read = camera.Target!.ToTexture();
        Assert.Equal((Color.Hex("FF0000"), Color.Hex("0000FF")), (read[20, 30], read[20, 10]));

        Fill(Canvas.New("Canvas").Object).Add<TexturePicture>(picture => picture.Texture = camera.Target);
        using var shown = SKBitmap.Decode(Window.DevicePicture());
        Assert.Equal((SKColors.Red, SKColors.Blue), (shown.GetPixel(640, 200), shown.GetPixel(640, 600)));

        Canvases.At(new(10))!.Object.Get<TexturePicture>()!.Part = new(0, 1, 1, -1);
        using var turned = SKBitmap.Decode(Window.DevicePicture());
        Assert.Equal((SKColors.Blue, SKColors.Red), (turned.GetPixel(640, 200), turned.GetPixel(640, 600)));
    }

    [Fact]
    public void Unused_resources_are_freed_on_the_graphics_card()
    {
        var camera = new SceneObject("Camera").Add<Camera>(camera => camera.Target = new(8, 8));
        DrawAndForget(camera);
        var before = Count(); // includes the shader program and all else that the next draw uses again
        using (var texture = new Texture(2, 2))
        {
            Assert.NotEqual(0u, texture.GpuName);
            for (var i = 0; i < 5; i++) DrawAndForget(camera);
            Assert.True(Gpu.Count > before + 5);
        }
        Assert.Equal(before, Count());

        Window.Close();
        Assert.Equal(0, Gpu.Count);
        Window.Open("Again", offscreen: true);
        camera.DrawNow();
        Assert.Equal(1, camera.Target!.ToTexture()[4, 4].A);

        int Count()
        {
            GC.Collect();
            GC.WaitForPendingFinalizers();
            camera.DrawNow();
            return Gpu.Count;
        }
    }

    /// <summary>Draws in a stack frame of its own, so that no local variable keeps the objects alive.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    private static void DrawAndForget(Camera camera)
    {
        var target = new RenderTarget(4, 4);
        var kept = camera.Target;
        camera.Target = target;
        var box = new SceneObject("Box");
        box.Place.Position = new(0, 0, 5);
        box.Add<MeshView>(view => (view.Mesh, view.Material) = (Shapes.Box(Vector3.One), new(PlainShaders.Lit)));
        camera.DrawNow();
        _ = target.Image;
        camera.Target = kept;
        box.DestroyNow();
    }

    [Fact]
    public void A_material_says_whether_what_is_nearer_hides_it()
    {
        var camera = new SceneObject("Camera").Add<Camera>(camera => (camera.Target, camera.Background) = (new(20, 20), new(0, 0, 1)));
        Material Put(string color, float distance)
        {
            var material = new Material(PlainShaders.Unlit) { Queue = 2000 + (int)distance };
            material.Set(Material.MainColor, Color.Hex(color));
            var box = new SceneObject("Box");
            box.Place.Position = new(0, 0, distance);
            box.Add<MeshView>(view => (view.Mesh, view.Material) = (Shapes.Box(Vector3.One), material));
            return material;
        }
        Put("FF0000", 3);
        var arrow = Put("00FF00", 5);
        foreach (var (test, seen) in (ReadOnlySpan<(float, string)>)[(0, "FF0000"), (8, "00FF00"), (4, "FF0000")])
        {
            arrow.Set(Material.DepthTestValue, test);
            camera.DrawNow();
            Assert.Equal(Color.Hex(seen), camera.Target!.ToTexture()[10, 10]);
        }
    }

    [Fact]
    public void Canvases_lie_over_what_cameras_draw_on_the_screen()
    {
        new SceneObject("Camera").Add<Camera>(camera => (camera.Background, camera.Viewport) = (new(0, 1, 0), new(0, 0, 0.5f, 1)));
        var note = new SceneObject("Note", Canvas.New("Canvas").Object);
        note.Rect.Pin(Vector2.Zero, Vector2.Zero, new(100, 100));
        note.Add<Shape>();
        using var picture = SKBitmap.Decode(Window.DevicePicture());
        Assert.Equal((SKColors.White, SKColors.Lime, SKColors.Black),
            (picture.GetPixel(50, 750), picture.GetPixel(200, 750), picture.GetPixel(900, 750)));
    }

    [Fact]
    public void A_canvas_can_be_drawn_into_a_cameras_target()
    {
        var camera = new SceneObject("Camera").Add<Camera>(camera => (camera.Target, camera.Background) = (new(20, 20), new(0, 0, 1)));
        var canvas = Canvas.New("Photo");
        var stamp = new SceneObject("Stamp", canvas.Object);
        stamp.Rect.Pin(Vector2.One, Vector2.Zero, new(10));
        stamp.Add<Shape>();
        camera.Take(canvas);
        camera.DrawNow();
        var read = camera.Target!.ToTexture();
        Assert.Equal((Color.White, Color.Hex("0000FF")), (read[15, 15], read[15, 5]));
        Assert.Null(Canvases.At(new(15)));
        camera.GiveBack(canvas);
        Assert.NotNull(Canvases.At(new(1275, 795)));
    }

    [Fact]
    public void A_measured_line_tells_the_real_size_of_things()
    {
        Window.MeasureGlass(100, 2);
        Assert.Equal(50, Window.GlassDpi, 0.01f);
        Window.BesideWidth = 600; // the window shows the device smaller
        Assert.True(Window.GlassDpi > 60);
        Assert.Equal(160, Device.Dpi);
    }

    [Fact]
    public void A_pipeline_takes_the_place_of_the_engines_own_and_uses_two_colours_keywords_and_depth()
    {
        var two = new Shader("Tests/Two", new ShaderPass("Two", "void main() { gl_Position = ToClip(ToWorld(aPosition)); }", """
            layout(location = 0) out vec4 oFirst;
            layout(location = 1) out vec4 oSecond;
            void main()
            {
                oFirst = vec4(1, 0, 0, 1);
            #ifdef BRIGHT
                oSecond = vec4(1);
            #else
                oSecond = vec4(0, 1, 0, 1);
            #endif
            }
            """));
        var material = new Material(two);
        new SceneObject("Box").Add<MeshView>(view => (view.Mesh, view.Material) = (Shapes.Box(new(2)), material));
        var camera = new SceneObject("Camera").Add<Camera>(camera => camera.Target = new(8, 8));
        camera.Place.Position = new(0, 0, -4);
        var pipeline = new TwoColours();
        Pipeline.Current = pipeline;
        camera.DrawNow();
        Assert.Equal((Color.Hex("FF0000"), Color.Hex("00FF00")), (camera.Target!.ToTexture()[4, 4], pipeline.Second.ToTexture()[4, 4]));
        material.Keywords["BRIGHT"] = true;
        camera.DrawNow();
        Assert.Equal(Color.White, pipeline.Second.ToTexture()[4, 4]);
    }

    private static SceneObject Fill(SceneObject canvas)
    {
        var made = new SceneObject("Picture", canvas);
        made.Rect.Fill();
        return made;
    }

    private sealed class TwoColours : Pipeline
    {
        public readonly RenderTarget Second = new(8, 8);
        private readonly DrawList list = new();

        public override void Draw(IReadOnlyList<Camera> cameras)
        {
            var camera = cameras[0];
            Painter.Into(camera.Target, camera.Target!.Depth, Second);
            Painter.Clear(Color.Black);
            Painter.See(camera.View, camera.Projection);
            list.Fill(camera, DrawFilter.Opaque("Two"));
            Painter.Draw(list);
        }
    }
}
