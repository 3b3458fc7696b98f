using Engine.Objects;
using Engine.Time;

namespace Engine.Tests.Objects;

public sealed class SceneTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    public void Dispose() => run.Dispose();

    private sealed class Marker : Component;

    private static void Play() => HandClock.Advance(HandClock.FrameTime);

    [Fact]
    public void Scenes_load_alone_or_beside_and_kept_objects_outlive_them()
    {
        Scenes.Add("Scenes/Entry.plovo", () => new SceneObject("entry").Add<Marker>());
        Scenes.Add("Scenes/UI.plovo", () => new SceneObject("ui").Add<Marker>());
        var heard = new List<string>();
        Scenes.HasLoaded += (scene, mode) => heard.Add($"{scene.Name} {mode} {scene.Roots.Count}");

        var load = Scenes.Load("Entry");
        Assert.Equal(0, load.Progress);
        Play();
        Assert.Equal((1f, "Entry"), (load.Progress, Scenes.Active.Name));
        Scenes.Keep(new SceneObject("runner"));

        Scenes.Load("Scenes/UI.plovo", SceneMode.Beside);
        Play();
        Assert.Equal(["Entry", "UI"], Scenes.Loaded.Select(scene => scene.Name));
        Assert.Equal("Entry", Scenes.Active.Name);
        Assert.Equal(2, Scenes.FindAll<Marker>().Count);

        Scenes.Load("UI");
        Play();
        Assert.Equal("UI", Assert.Single(Scenes.Loaded).Name);
        Assert.Null(Scenes.FindObject("entry"));
        Assert.NotNull(Scenes.FindObject("runner"));
        Assert.Equal(["Entry Alone 1", "UI Beside 1", "UI Alone 1"], heard);

        var gone = Scenes.Unload(Scenes.Active);
        Play();
        Assert.True(gone.IsCompletedSuccessfully);
        Assert.False(Scenes.IsLoaded("UI"));
        Assert.Null(Scenes.FindAny<Marker>());
    }

    [Fact]
    public void A_scene_that_cannot_be_made_leaves_nothing_behind()
    {
        Scenes.Add("Bad.plovo", () =>
        {
            _ = new SceneObject("half");
            throw new FormatException("broken");
        });
        var load = Scenes.Load("Bad", SceneMode.Beside);
        Play();
        Assert.True(load.Task.IsFaulted);
        Assert.Equal("[Bad] FormatException: broken", Assert.Single(LoggedErrors.Take()).Text);
        Assert.Null(Scenes.FindObject("half"));
        Assert.Equal("Start", Assert.Single(Scenes.Loaded).Name);
    }

    [Fact]
    public void The_end_of_a_run_ends_everything_in_it()
    {
        var (loose, held) = (new SceneObject("loose").Add<Marker>(), new SceneObject("kept"));
        Scenes.Keep(held);
        var late = held.Add<Marker>();
        run.Dispose();
        Assert.False(loose.Exists() || late.Exists() || held.Exists());
    }

    private sealed class Undying : Component
    {
        protected override void Destroyed() => new SceneObject("again").Add<Undying>();
    }

    [Fact]
    public void A_scene_ends_although_its_objects_call_each_other_back()
    {
        Scenes.Add("Next.plovo", static () => { });
        new SceneObject("first").Add<Undying>();
        Scenes.Load("Next");
        HandClock.Advance(0.1);
        Assert.Null(Scenes.FindObject("again", Inactive.Include));
    }
}
