using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;
using Engine.Tests.Layout;
using Engine.Time;
using SkiaSharp;

namespace Engine.Tests.Pictures;

public sealed class PictureTests : IDisposable
{
    private const string RedBesideBlue = """
        <svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 20 10">
          <rect width="10" height="10" fill="#FF0000"/><rect x="10" width="10" height="10" fill="#0000FF"/>
        </svg>
        """;

    private readonly EngineRun run = EngineRun.StartByHand();
    public void Dispose() => run.Dispose();

    [Fact]
    public void A_drawing_is_stretched_while_it_moves_and_sharp_when_it_rests()
    {
        var drawing = SvgSource.Read(RedBesideBlue)!;
        var first = drawing.ImageFor(10);
        for (var round = 0; round < 3; round++)
            for (var scale = 11f; scale > 10; scale -= 0.05f) Assert.Same(first, Next(scale));

        SKImage? rested = null;
        for (var frame = 0; frame < 8; frame++) rested = Next(12);
        Assert.Equal((int)drawing.Size.X * 12, rested!.Width);
        Assert.Same(first, Next(10));

        var painted = drawing.PaintLater(20);
        Assert.True(HandClock.AdvanceUntil(() => painted.IsCompletedSuccessfully));
        Assert.Equal((int)drawing.Size.X * 20, Next(20)!.Width);
        Assert.Same(first, Next(10.5f)); // the size drawn before stays, as switching to the largest would flicker

        SKImage? Next(float scale)
        {
            HandClock.Advance(HandClock.FrameTime);
            return drawing.ImageFor(scale);
        }
    }

    [Fact]
    public void A_drawing_that_pops_up_is_no_flat_patch()
    {
        run.Dispose();
        using var played = EngineRun.Start(); // by hand, every size is painted at once
        var drawing = SvgSource.Read(RedBesideBlue)!;
        drawing.ImageFor(0.001f);
        Assert.Equal((int)drawing.Size.X, drawing.ImageFor(1)!.Width);
    }

    [Fact]
    public void A_texture_counts_from_the_bottom_and_survives_a_file()
    {
        var made = new Texture(2, 3);
        made[0, 0] = new(1, 0, 0);
        made[1, 2] = new(0, 1, 0, 0.2f);
        var read = new Texture(1, 1);
        Assert.True(read.Load(made.ToPng()));
        Assert.Equal((2, 3), (read.Width, read.Height));
        Assert.Equal(made.Pixels().ToArray(), read.Pixels().ToArray());
        Assert.Equal(new(0, 255, 0, 51), read.Pixels()[5]);
    }

    [Fact]
    public void Data_that_is_no_picture_leaves_the_texture_unchanged()
    {
        var texture = new Texture(2, 1);
        texture[1, 0] = Color.White;
        Assert.False(texture.Load([]));
        Assert.False(texture.Load("no picture"u8));
        Assert.False(texture.Load(TooWidePng()));
        Assert.Equal(Color.White, texture[1, 0]);
        Assert.Null(Texture.FromFile("no picture"u8));
    }

    [Fact]
    public void Samples_blend_neighbours_and_repeat_only_where_asked()
    {
        var texture = new Texture(2, 1);
        texture[1, 0] = Color.White;
        Assert.Equal(0.5f, texture.Sample(0.5f, 0.5f).R, 0.001f);
        Assert.Equal(0, texture.Sample(0, 0.5f).R, 0.001f);
        texture.WrapX = Wrap.Repeat;
        Assert.Equal(0.5f, texture.Sample(0, 0.5f).R, 0.001f);
    }

    [Fact]
    public void Levels_halve_the_picture_down_to_one_pixel()
    {
        var texture = new Texture(4, 2, hasLevels: true);
        texture.Edit(pixels => pixels[0] = pixels[1] = pixels[4] = pixels[5] = new(200, 100, 0));
        Assert.Equal(3, texture.LevelCount);
        Assert.Equal([new Pixel(200, 100, 0), default], texture.Pixels(1).ToArray());
        Assert.Equal([new Pixel(100, 50, 0, 128)], texture.Pixels(2).ToArray());
    }

    [Fact]
    public void A_drawing_is_sharp_at_every_size_and_keeps_its_corners_in_slices()
    {
        Assert.Null(Sprite.FromSvg("<p>no picture"));
        var plain = Draw(Sprite.FromSvg(RedBesideBlue)!, (sprite, canvas) => sprite.Draw(canvas, new(0, 0, 200, 100), null));
        Assert.Equal((SKColors.Red, SKColors.Blue), (plain.GetPixel(99, 50), plain.GetPixel(100, 50)));

        var slices = Draw(Sprite.FromSvg(RedBesideBlue, new Insets(4, 0, 10, 0))!,
            (sprite, canvas) => sprite.DrawSliced(canvas, new(0, 0, 200, 100), 2, null));
        Assert.Equal((SKColors.Red, SKColors.Blue), (slices.GetPixel(160, 50), slices.GetPixel(181, 50)));
    }

    [Fact]
    public void A_part_of_a_texture_is_found_from_the_bottom()
    {
        var texture = new Texture(2, 2) { IsSmooth = false };
        texture[1, 0] = Color.White;
        var drawn = Draw(new Sprite(texture, new(1, 0), new(1, 1)), (sprite, canvas) => sprite.Draw(canvas, new(0, 0, 200, 100), null));
        Assert.Equal((SKColors.White, SKColors.White), (drawn.GetPixel(1, 1), drawn.GetPixel(198, 98)));
    }

    [Fact]
    public void A_photo_covers_its_area_from_the_middle_and_has_round_corners()
    {
        using var sheet = new Sheet(60, 40);
        var texture = new Texture(8, 4) { IsSmooth = false };
        // Only the upper half belongs to the photo, of which the four columns in the middle fit into the area.
        for (var x = 0; x < 8; x++)
            for (var y = 0; y < 4; y++)
                texture[x, y] = y < 2 ? new(0, 1, 0) : x is < 2 or > 5 ? new(1, 0, 0) : x < 4 ? new(0, 0, 1) : Color.White;
        var photo = Canvas.New("screen").Object.Put<Picture>("photo");
        (photo.Style, photo.Rounding) = (PictureStyle.Photo, 10);
        photo.Rect.Pin(Vector2.Zero, new(10, 10), new(40, 20));
        const string nothing = "00000000", white = "FFFFFFFF", blue = "0000FFFF";
        sheet.Draw();
        Assert.Equal((nothing, white), (sheet[11, 11], sheet[30, 20])); // while its picture is missing

        photo.Sprite = new(texture, new(0, 2), new(8, 2));
        sheet.Draw();
        Assert.Equal((blue, blue, white, white), (sheet[11, 20], sheet[29, 11], sheet[30, 28], sheet[48, 20]));
        Assert.All([(11, 11), (48, 28), (9, 20), (51, 20), (30, 31)], at => Assert.Equal(nothing, sheet[at.Item1, at.Item2]));

        photo.Tint = new(1, 0, 0, 0.5f);
        sheet.Draw();
        Assert.Matches("^FF0000(7F|80)$", sheet[40, 20]);
        Assert.Matches("^000000(7F|80)$", sheet[20, 20]);
    }

    [Fact]
    public void A_material_is_shared_until_an_element_asks_for_its_own()
    {
        var drawn = new List<string>();
        UiMaterial.Register("Test/Glow", (_, _, material, _, _) => drawn.Add($"{material} {material.Float("strength")}"));
        var shared = new UiMaterial("Test/Glow", "Glow");
        shared.Set("strength", 1);
        var canvas = Canvas.New("Canvas");
        foreach (var name in (string[])["one", "two"]) new SceneObject(name, canvas.Object).Add<Shape>(shape => shape.Material = shared);
        var second = canvas.Object.Child("two")!.Get<Shape>()!;
        second.OwnMaterial!.Set("strength", 2);
        Assert.Same(second.Material, second.OwnMaterial);

        using var surface = SKSurface.Create(new SKImageInfo(10, 10));
        Canvases.DrawAll(surface.Canvas);
        Assert.Equal(["Glow 1", "Glow(Clone) 2"], drawn);
    }

    /// <summary>A page may show many. In full, a few would fill the memory.</summary>
    [Fact]
    public void Only_large_pictures_of_others_are_made_smaller()
    {
        using var wide = new SKBitmap(5120, 8);
        wide.Erase(SKColors.Red);
        wide.Erase(SKColors.Blue, new(0, 4, wide.Width, 8));
        var file = wide.Encode(SKEncodedImageFormat.Png, 100).ToArray();
        var small = Read(file)!;
        Assert.Equal((2560, 4, new Color(0, 0, 1), new Color(1, 0, 0)), (small.Width, small.Height, small[9, 0], small[9, 3]));

        var usual = new Texture(1280, 720);
        usual.Edit(static pixels => Random.Shared.NextBytes(MemoryMarshal.AsBytes(pixels.AsSpan())));
        Assert.Equal(usual.Pixels(), Read(usual.ToPng())!.Pixels());
        Assert.All([TooWidePng(), [.. file, .. new byte[Texture.LargestFile]], [1, 2, 3], []], static file => Assert.Null(Read(file)));

        static Texture? Read(byte[] file)
        {
            var texture = Texture.FromFileLater(file);
            HandClock.AdvanceUntil(() => texture.IsCompleted, 1);
            return texture.Result;
        }
    }

    [Fact]
    public async Task An_atlas_answers_by_name_when_it_has_loaded()
    {
        var folder = Directory.CreateTempSubdirectory().FullName;
        try
        {
            File.WriteAllText(Path.Combine(folder, "pair.svg"), RedBesideBlue);
            File.WriteAllBytes(Path.Combine(folder, "dot.png"), new Texture(3, 3).ToPng());
            File.WriteAllText(Path.Combine(folder, "broken.svg"), "<svg");
            var atlas = Atlas.LoadLater(folder);
            var found = atlas.Find("pair");
            Assert.Null(atlas["pair"]);
            HandClock.AdvanceUntil(() => found.IsCompleted, 1);
            Assert.Equal(new Vector2(20, 10), (await found)!.Size);
            Assert.Equal(1, atlas.Progress);
            Assert.Equal(["dot", "pair"], atlas.Names.Order());
            Assert.Contains("broken.svg", Assert.Single(LoggedErrors.Take()).Text);
            atlas.Release();
            Assert.Null(atlas["dot"]);
        }
        finally { Directory.Delete(folder, recursive: true); }
    }

    private static SKBitmap Draw(Sprite sprite, Action<Sprite, SKCanvas> draw)
    {
        var bitmap = new SKBitmap(200, 100);
        using var canvas = new SKCanvas(bitmap);
        draw(sprite, canvas);
        return bitmap;
    }

    private static byte[] TooWidePng()
    {
        using var wide = new SKBitmap(Texture.LongestSide + 1, 1);
        using var data = wide.Encode(SKEncodedImageFormat.Png, 100);
        return data.ToArray();
    }

    [Fact]
    public void A_drawing_opens_no_files_that_it_refers_to()
    {
        var file = Path.GetTempFileName();
        try
        {
            var red = new Texture(1, 1);
            red[0, 0] = new(1, 0, 0);
            File.WriteAllBytes(file, red.ToPng());
            Assert.NotEqual(red[0, 0], Shown($"file://{file}"));
            Assert.Equal(red[0, 0], Shown("data:image/png;base64," + Convert.ToBase64String(red.ToPng())));
            Assert.Null(Sprite.FromSvg($"""
                <!DOCTYPE svg [<!ENTITY x SYSTEM "file://{file}">]>
                <svg xmlns="http://www.w3.org/2000/svg" width="4" height="4"><title>&x;</title></svg>
                """));
        }
        finally { File.Delete(file); }

        static Color Shown(string image) => Sprite.FromSvg($"""
            <svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" width="4" height="4">
              <image width="4" height="4" xlink:href="{image}"/>
            </svg>
            """)!.ToTexture(4, 4)[2, 2];
    }
}
