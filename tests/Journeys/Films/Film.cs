using System.Numerics;
using App.UI.Navigation;
using Engine.Controls;
using Engine.Injection;
using Engine.Input;
using Engine.Layout;
using Engine.Machine;
using Engine.Objects;
using Engine.Time;
using SkiaSharp;

namespace Journeys.Films;

/// <summary>
/// Keeps a small picture of every frame that differs from the last, and where each element stood: what lasts only some frames shows in no
/// single picture. Afterwards <see cref="FilmLook"/> tells what a person would have noticed.
/// </summary>
internal sealed class Film : IDisposable
{
    public const int Cell = 10;
    private const int Width = 640;

    private static (string Test, int Count) started;

    private readonly string folder;
    private readonly List<Shot> shots = [];
    private readonly Dictionary<Element, List<Sighting>> courses = [];
    private readonly HashSet<Element> visible = [];
    private string pressed = "the start";
    private SKBitmap? picture, cells;

    /// <param name="folder">Keeps the pictures; those of an earlier film are deleted.</param>
    public Film(string folder)
    {
        this.folder = Directory.CreateDirectory(folder).FullName;
        foreach (var old in Directory.GetFiles(folder, "*.jpg")) File.Delete(old);
        Window.FrameDrawn += Take;
    }

    /// <summary>Films the journey that begins if COMPANION_FILM names a folder for its films.</summary>
    public static Film? OfJourney()
    {
        if (Environment.GetEnvironmentVariable("COMPANION_FILM") is not { Length: > 0 } folder) return null;
        if (double.TryParse(Environment.GetEnvironmentVariable("COMPANION_FILM_WORK"), out var milliseconds))
            HandClock.WorkInFrame = TimeSpan.FromMilliseconds(milliseconds);
        var test = TestContext.Current.Test?.TestDisplayName ?? "";
        started = (test, started.Test == test ? started.Count + 1 : 1); // a test may start the program more than once
        var name = string.Concat(test.Select(static letter => char.IsLetterOrDigit(letter) || letter is '.' or '_' ? letter : '-'));
        return new(Path.Combine(folder, started.Count > 1 ? $"{name}-{started.Count}" : name));
    }

    public IReadOnlyList<Shot> Shots => shots;

    /// <summary>Known when the film has ended.</summary>
    public IReadOnlyList<FilmRemark> Remarks { get; private set; } = [];

    /// <summary>The cells of a shot in each row.</summary>
    public static int Columns => Width / Cell;

    /// <summary>What each element did, without the frames in which it stayed as it was.</summary>
    public IReadOnlyDictionary<Element, List<Sighting>> Courses => courses;

    /// <summary>Ends the film. Beside its pictures stands what is to be noticed, each with a strip of the frames around it.</summary>
    public void Dispose()
    {
        Window.FrameDrawn -= Take;
        picture?.Dispose();
        cells?.Dispose();
        Remarks = FilmLook.At(this);
        File.WriteAllLines(Path.Combine(folder, "noticed.txt"), Remarks.Select(static remark => remark.ToString()));
        foreach (var remark in Remarks) FilmStrip.Draw(folder, remark.From - 3, remark.To + 4, $"{remark.From:00000} {remark.What}");
    }

    private void Take(SKImage screen)
    {
        var height = Width * screen.Height / screen.Width;
        picture ??= new(Width, height);
        cells ??= new(Width / Cell, height / Cell);
        using (var pixels = picture.PeekPixels()) screen.ScalePixels(pixels, new(SKFilterMode.Linear), SKImageCachingHint.Disallow);
        picture.ScalePixels(cells, new(SKFilterMode.Linear, SKMipmapMode.Linear));
        using (var file = File.Create(Path.Combine(folder, $"{Clock.Frame:00000}.jpg")))
            picture.Encode(file, SKEncodedImageFormat.Jpeg, 88);

        if (Pointers.All.FirstOrDefault(static pointer => pointer.IsDown)?.Over?.Object.FindAbove<ITakesClicks>() is Component control)
            pressed = control.Object.Name;
        var page = Services.Current?.Find<INavigationController>()?.CurrentScreenType;
        shots.Add(new((int)Clock.Frame, cells.Pixels, $"on {page}, after {pressed}"));
        visible.Clear();
        foreach (var canvas in Canvases.All)
            if (canvas.Object.Parent?.FindAbove<Canvas>() is null) See(canvas.Object, opacity: 1, scale: (float)Width / screen.Width);
        foreach (var (element, course) in courses)
            if (course[^1].Opacity > 0 && !visible.Contains(element))
                course.Add(course[^1] with { Shot = shots.Count - 1, Opacity = 0 });
    }

    private void See(SceneObject at, float opacity, float scale)
    {
        if (at is not { ActiveInScene: true, IsLeaving: false, Place: UiRect rect }) return;
        if (at.Get<UiGroup>() is { On: true } group) opacity *= group.Opacity;
        foreach (var component in at.Components)
        {
            if (component is not Element { On: true } element) continue;
            if (element is Picture { Sprite: null } or TexturePicture { Texture: null }) continue;
            var (low, high) = (rect.PointToWorld(new(rect.Min, 0)), rect.PointToWorld(new(rect.Max, 0)));
            var sighting = new Sighting(shots.Count - 1, new Vector2(low.X + high.X, low.Y + high.Y) / 2 * scale,
                Vector2.Abs(new(high.X - low.X, high.Y - low.Y)) * scale, opacity * element.Tint.A);
            if (sighting.Opacity < 0.03f || sighting.Size.X < 1 || sighting.Size.Y < 1) continue;
            visible.Add(element);
            if (!courses.TryGetValue(element, out var course)) courses[element] = course = [];
            if (course.Count == 0 || course[^1] with { Shot = sighting.Shot } != sighting) course.Add(sighting);
        }
        foreach (var child in at.Children) See(child, opacity, scale);
    }

    /// <param name="Frame">Counted from the start of the program. The shot is what was seen until the next one.</param>
    /// <param name="Cells">The picture's mean colours, in rows from the top.</param>
    public sealed record Shot(int Frame, SKColor[] Cells, string Moment);

    /// <summary>Where an element stood from a shot on, in pixels of the film from the bottom left; without opacity it was gone.</summary>
    public readonly record struct Sighting(int Shot, Vector2 Middle, Vector2 Size, float Opacity);
}
