using System.Runtime.CompilerServices;
using Engine.Controls;
using Engine.Input;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;
using InstructionsPlatform.Media;
using Journeys.Walks;

namespace Journeys.Films;

/// <summary>Short ways through the app, frame by frame. tests/Journeys/README.md tells how to film others.</summary>
public sealed class FilmTests
{
    /// <summary>Each way on both devices. They are written as walks are.</summary>
    public static IEnumerable<TheoryDataRow<string, string>> Ways =>
        from file in Directory.GetFiles(Here(), "*.walk").Order()
        from device in (string[])["tablet", "phone"]
        select new TheoryDataRow<string, string>(Path.GetFileNameWithoutExtension(file), device) { Explicit = WalkScript.IsOnDemand(file) };

    [Theory]
    [MemberData(nameof(Ways))]
    public void No_frame_is_black_or_empty_or_flashes(string way, string device)
    {
        var script = Read(Path.Combine(Here(), way + ".walk"));
        using var walk = script.Kind.Begin([device, .. script.Setting]);
        var film = new Film(Path.Combine(AppContext.BaseDirectory, "films", $"{way}-{device}"));
        using (film) Take(walk, script);
        Assert.DoesNotContain(film.Remarks, static remark => remark.What is FilmLook.Black or FilmLook.Empty or FilmLook.Flashed);
    }

    /// <summary>Something lies over the start screen for some frames.</summary>
    [Theory]
    [InlineData(FilmLook.Flashed, 0.3f, 0, 2)]
    [InlineData(FilmLook.Black, 0.5f, 0, 30)]
    [InlineData(FilmLook.Empty, 1, 1, 5)]
    public void A_look_notices_what_no_single_picture_shows(string what, float part, float light, int frames)
    {
        using var journey = new Journey();
        journey.Find("Intro/Start");
        var film = new Film(Path.Combine(AppContext.BaseDirectory, "films", what));
        using (film)
        {
            HandClock.Advance(0.2);
            var cover = Canvas.New("Cover", order: 1000).Object.Put<Shape>("Sheet", shape => shape.Tint = new(light, light, light));
            cover.Rect.Fill();
            cover.Rect.AnchorHigh = new(part, 1);
            HandClock.Advance(HandClock.FrameTime * frames);
            cover.Object.Destroy();
            HandClock.Advance(0.2);
        }
        Assert.Contains(film.Remarks, remark => remark.What == what && remark.To - remark.From == frames - 1);
    }

    [Fact]
    public void A_picture_of_the_story_dissolves_into_the_steps_and_back_while_touches_reach_the_new_one()
    {
        using var journey = new Journey();
        BuildTests.Begin(journey, set: 81304, path: "Meadow Dragon");
        HandClock.Advance(4);
        var (story, next, previous) = (Scenes.FindAny<ImagePlayerPresentation>()!, journey.Find("Next"), journey.Find("Previous"));
        Assert.True(story.IsShowing());
        var film = new Film(Path.Combine(AppContext.BaseDirectory, "films", "story"));
        using (film)
        {
            Press(next, isStory: false);
            HandClock.Advance(1);
            Press(previous, isStory: true);
            HandClock.Advance(0.05);
            Press(next, isStory: false);
            HandClock.Advance(1);
        }
        Assert.DoesNotContain(film.Remarks, static remark => remark.What == FilmLook.Cut);

        void Press(SceneObject button, bool isStory)
        {
            Hand.Tap(button.Rect);
            Assert.True(HandClock.AdvanceUntil(() => story.IsShowing() == isStory, 0.2));
        }
    }

    /// <summary>Takes the way in the file COMPANION_WALK, to film it.</summary>
    [Fact(Explicit = true)]
    public void One_way()
    {
        var script = Read(Environment.GetEnvironmentVariable("COMPANION_WALK")!);
        using var walk = script.Kind.Begin(script.Setting);
        Take(walk, script);
    }

    /// <summary>Draws a strip of the frames COMPANION_FRAMES, such as 120-160, of the film in the folder COMPANION_FILM.</summary>
    [Fact(Explicit = true)]
    public void Strip()
    {
        var frames = Environment.GetEnvironmentVariable("COMPANION_FRAMES")!;
        var ends = Array.ConvertAll(frames.Split('-'), int.Parse);
        FilmStrip.Draw(Environment.GetEnvironmentVariable("COMPANION_FILM")!, ends[0], ends[^1], frames);
    }

    private static WalkScript Read(string file) => WalkScript.Read(WalkKind.Named("Field"), file);

    private static void Take(Walk walk, WalkScript script)
    {
        foreach (var step in script.Steps) Assert.True(walk.Until(() => walk.Take(step), 20), $"\"{step}\" is not possible.");
    }

    private static string Here([CallerFilePath] string file = "") => Path.GetDirectoryName(file)!;
}
