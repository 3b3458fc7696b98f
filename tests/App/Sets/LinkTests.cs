using App.Configuration;
using App.Field.Scanning;
using App.Sets;
using App.Sets.Links;
using Engine;
using Engine.Pictures;
using Engine.Time;
using SkiaSharp;

namespace App.Tests.Sets;

public sealed class LinkTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly UrlParser parser;

    public LinkTests()
    {
        var contents = new ContentIndex();
        parser = new(contents, new(contents), new());
    }

    public void Dispose() => run.Dispose();

    [Theory]
    [InlineData("https://DOMAIN/go/1/81201/build", "BuildingInstructions 81201 ")]
    [InlineData("HTTPS://DOMAIN/GO/1/00081201/Anything/POND/more", "BuildingInstructions 81201 pond")]
    [InlineData("https://DOMAIN/go/371/81101/update", "FigureUpdate 81101 ")]
    [InlineData("https://DOMAIN/go/371/81101/update?from=box", "BuildingInstructions 81101 ")]
    [InlineData("https://DOMAIN/go/1/812/build", "BuildingInstructions 812 ")] // the set is looked up only when the link is opened
    [InlineData("  ", "Nothing to parse")]
    [InlineData(null, "Nothing to parse")]
    [InlineData("http://DOMAIN/go/1/81201/build", "Url does not contain scheme and/or domain")]
    [InlineData("https://elsewhere.example/go/1/81201/build", "Url does not contain scheme and/or domain")]
    [InlineData("https://DOMAIN/go", "Url does not contain Go number")]
    [InlineData("https://DOMAIN/go/371", "Url does not contain SKU number")]
    [InlineData("https://DOMAIN/go/371/81101", "Url does not contain content type")]
    [InlineData("https://DOMAIN/go/1/99999/build", "Content Identifier is not valid")]
    [InlineData("https://DOMAIN/go/370/81101/update", "Invalid Go Url number")]
    [InlineData("https://DOMAIN/go/371/99999/update", "Content Identifier is not valid")]
    [InlineData("https://DOMAIN/go/371/81201/update", "Content is not a Starter Course")]
    [InlineData("https://DOMAIN/go/371/811/update", "Unknown error when parsing Url")]
    public void Links_are_read_or_refused_with_a_reason(string? url, string expected)
    {
        var result = parser.ParseUrl(url?.Replace("DOMAIN", new BuildConfiguration().WebDomain));
        Assert.Equal(expected, result is InvalidUrlParseResult
            ? $"{result}"
            : $"{result.ContentType} {result.ContentIdentifier} {result.DeepLinkingId}");
        Assert.Equal(result is not InvalidUrlParseResult, result.IsValid);
    }

    [Theory]
    [InlineData(0, 1, 0, false, true)]
    [InlineData(90, 1, 0, false, true)]
    [InlineData(12, 1, 0, false, true)]
    [InlineData(180, 0.3f, 0, false, true)]
    [InlineData(0, 1, 3, false, true)]
    [InlineData(0, 1, 0, true, true)]
    [InlineData(0, 0.02f, 0, false, false)]
    public void Codes_are_read_as_a_camera_sees_them(float turned, float size, float blurred, bool isInverted, bool isFound)
    {
        var url = parser.MakeUrl("81201", UrlContentType.BuildingInstructions, "pond");
        var decoder = new QrDecoder();
        var texts = new List<string>();
        decoder.OnDecoded += texts.Add;
        var picture = Photo(url, turned, size, blurred, isInverted);
        decoder.Decode(() => throw new InvalidOperationException("It is too early."));
        HandClock.Advance(0.2);
        decoder.Decode(() => picture);
        decoder.Decode(() => throw new InvalidOperationException("It still reads the last one."));
        HandClock.Advance(0.2);
        Assert.Equal(isFound ? [url] : [], texts);
    }

    [Fact]
    public void The_centre_of_a_texture_is_cut_out_in_any_size()
    {
        var source = new Texture(5, 4);
        source.Edit(pixels =>
        {
            for (var i = 0; i < pixels.Length; i++) pixels[i] = new((byte)i, 0, 0);
        });
        var cutter = new TextureCutter();
        var cut = cutter.Cut(source, 2, 2);
        Assert.Equal([6, 7, 11, 12], cut.Pixels().ToArray().Select(pixel => (int)pixel.R));
        Assert.Same(cut, cutter.Cut(source, 2, 2));
        Assert.Equal(3, cutter.Cut(source, 3, 1).Width);
        foreach (var wrong in new[] { cutter.Cut(source, 6, 1), cutter.Cut(null, 1, 1) })
            Assert.Equal(new Pixel(255, 255, 255), wrong.Pixels()[0]);
    }

    /// <summary>A photo of the code on a grey table, 640 × 480 pixels.</summary>
    private static Texture Photo(string text, float turned, float size, float blurred, bool isInverted)
    {
        using var code = SKImage.FromEncodedData(QrPicture.Draw(text, 300).ToPng());
        using var surface = SKSurface.Create(new SKImageInfo(640, 480, SKColorType.Rgba8888));
        using var paint = new SKPaint { ImageFilter = blurred > 0 ? SKImageFilter.CreateBlur(blurred, blurred) : null };
        if (isInverted)
            paint.ColorFilter = SKColorFilter.CreateColorMatrix([-1, 0, 0, 0, 1, 0, -1, 0, 0, 1, 0, 0, -1, 0, 1, 0, 0, 0, 1, 0]);
        surface.Canvas.Clear(SKColors.Gray);
        surface.Canvas.Translate(320, 240);
        surface.Canvas.RotateDegrees(turned);
        surface.Canvas.Scale(size);
        surface.Canvas.DrawImage(code, -150, -150, new SKSamplingOptions(SKFilterMode.Linear), paint);
        using var photo = surface.Snapshot();
        using var png = photo.Encode();
        return Texture.FromFile(png.AsSpan())!;
    }
}
