using System.Collections.Concurrent;
using Engine.Storage;
using LocalServices.Hosting;
using LocalServices.Pages;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;
using SkiaSharp;
using Svg.Skia;

namespace LocalServices.Identity;

/// <summary>The pictures of which each account has one: the figures, on several colours.</summary>
internal sealed class AvatarPictures
{
    private static readonly (string Name, string Figure, uint Color)[] pictures =
    [
        ("pelto", "pelto", 0xFFB9DDF4), ("varno", "varno", 0xFFFFD237), ("lirra", "lirra", 0xFFBFDEC4),
        ("pelto-night", "pelto", 0xFF004D7E), ("varno-sun", "varno", 0xFFF27524), ("lirra-sky", "lirra", 0xFF00A2D9),
    ];

    /// <summary>How much of the drawing each kind shows, and how large.</summary>
    private static readonly IReadOnlyDictionary<string, (SKRect Part, int Pixels)> kinds = new Dictionary<string, (SKRect, int)>
    {
        ["Head"] = (new(48, 48, 464, 464), 256),
        ["BigHead"] = (new(48, 48, 464, 464), 512),
        ["Large"] = (new(0, 0, 512, 512), 1024),
    };

    private readonly ConcurrentDictionary<(string Name, string Kind), byte[]> drawn = [];
    private string address = "";

    public static string[] Names { get; } = [.. pictures.Select(picture => picture.Name)];

    public void Map(IEndpointRouteBuilder routes, ServiceContext context)
    {
        address = context.Address;
        routes.MapGet("/pictures/{name}", (string name) => Picture(name, "Head"));
    }

    public string AddressOf(string picture) => $"{address}/pictures/{picture}";

    /// <summary>A form's button that picks the account.</summary>
    public Markup ButtonFor(Account account, PageTexts texts) =>
        Markup.Of($"""<button class="person" name="account" value="{account.Id}">{Describe(account, texts)}</button>""");

    /// <summary>A form's field in which one of the accounts is picked, before other buttons.</summary>
    /// <param name="picked">The id of the one that was picked before, if any.</param>
    public Markup ChoiceOf(IReadOnlyCollection<Account> people, string picked, PageTexts texts) => Markup.Of($"""
        <fieldset><legend>{texts["WhoAnswers"]}</legend>{Markup.Join(people.Select(account => Markup.Of($"""
            <label class="person"><input type="radio" name="account" value="{account.Id}"
                required{(people.Count == 1 || account.Id == picked ? new Markup(" checked") : default)}>{Describe(account, texts)}</label>
            """)))}</fieldset>
        """);

    public IResult Picture(string name, string kind) => Names.Contains(name) && kinds.ContainsKey(kind)
        ? Results.Bytes(drawn.GetOrAdd((name, kind), static wanted => Draw(wanted.Name, wanted.Kind)), "image/png") : Results.NotFound();

    private Markup Describe(Account account, PageTexts texts) => Markup.Of($"""
        <img src="{AddressOf(account.Avatar)}" alt="">
        <span>{account.Nickname}<small>{texts[account.IsAdult ? "GrownUp" : "Child"]}</small></span>
        """);

    private static byte[] Draw(string name, string kind)
    {
        var (_, figure, color) = pictures.First(picture => picture.Name == name);
        var (part, pixels) = kinds[kind];
        using var svg = new SKSvg();
        var drawing = svg.Load(Path.Combine(Folders.Packaged, "figures", figure + ".svg"))
            ?? throw new IOException($"The figure {figure} cannot be drawn.");
        using var surface = SKSurface.Create(new SKImageInfo(pixels, pixels));
        surface.Canvas.Clear(new SKColor(color));
        surface.Canvas.Scale(pixels / part.Width);
        surface.Canvas.Translate(-part.Left, -part.Top);
        surface.Canvas.DrawPicture(drawing);
        using var image = surface.Snapshot();
        using var file = image.Encode(SKEncodedImageFormat.Png, 100);
        return file.ToArray();
    }
}
