using System.Numerics;
using Engine.Time;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.Steps;
using ModelToolkit.Model;
using static ModelToolkit.Model.SceneBrickVisibility;

namespace InstructionsPlatform.Tests.StepView;

public sealed class BrickFadeTests : StepViewTest
{
    private readonly List<string> over = [];

    public static TheoryData<string, SceneBrickVisibility, SceneBrickVisibility, SceneBrickVisibility> Interruptions => new()
    {
        { "nothing", Hidden, Hidden, Visible },
        { "show all at once", Visible, Visible, Visible },
        { "hide all at once", Hidden, Hidden, Hidden },
        { "show one at once", Visible, Hidden, Visible },
        { "another fade", Hidden, Ghosted, Visible },
        { "the same fade", Hidden, Hidden, Visible },
        { "silhouettes", Silhouette, Hidden, Visible },
    };

    [Theory, MemberData(nameof(Interruptions))]
    public void A_fade_that_is_cut_short_ends_right(string how, SceneBrickVisibility first, SceneBrickVisibility second,
        SceneBrickVisibility third)
    {
        View.HideBricks([Bricks[0], Bricks[1]], 1, () => over.Add("hidden"));
        HandClock.Advance(0.5);
        Assert.All(Bricks[..2], static brick => Assert.True(brick.IsGhosted));
        switch (how)
        {
            case "show all at once": View.ShowBricks(Bricks, 0); break;
            case "hide all at once": View.HideBricks(0); break;
            case "show one at once": View.ShowBricks([Bricks[0]], 0); break;
            case "another fade": View.GhostBricks([Bricks[1]], 1, () => over.Add("ghosted")); break;
            case "the same fade": View.HideBricks([Bricks[0], Bricks[1]], 1, () => over.Add("hidden again")); break;
            case "silhouettes": View.ApplySilhouette([Bricks[0]], 0.5f, 0); break;
        }
        HandClock.Advance(3);
        Assert.Equal([first, second, third], Bricks.Select(static brick => brick.Visibility));
        Assert.Single(over, "hidden");
        Assert.Equal(over.Distinct(), over);
        Assert.Equal((0.25f, false), (View.GetStepCamera()!.GhostAlpha, View.GetStepCamera()!.AreGhostsFading));
        AssertRest();
    }

    [Fact]
    public void Bricks_that_turn_back_on_their_way_go_on_from_where_they_are()
    {
        View.HideBricks([Bricks[0]], 1);
        HandClock.Advance(0.5);
        var alpha = View.GetStepCamera()!.GhostAlpha;
        Assert.InRange(alpha, 0.4f, 0.6f);
        View.ShowBricks([Bricks[0]], 1);
        Assert.Equal((alpha, true), (View.GetStepCamera()!.GhostAlpha, View.GetStepCamera()!.AreGhostsFading));
        HandClock.Advance(2);
        Assert.True(Bricks[0].IsVisible);
    }

    [Fact]
    public void New_bricks_fly_in_one_after_another_and_land_at_once_when_that_is_cut_short()
    {
        var homes = Bricks.Select(static brick => brick.Place.Position).ToArray();
        SceneBrickAnimationData[] flights = [new(Bricks[0], BrickAnimationDirection.Down, 3),
            new(Bricks[1], BrickAnimationDirection.Left, 3), new(Bricks[2], BrickAnimationDirection.None, 0)];
        View.SetBrickAnimations(flights);
        View.PlayBrickAnimations();
        HandClock.Advance(HandClock.FrameTime);
        Assert.InRange(Bricks[0].Place.LocalScale.X, 0.01f, 0.3f); // it does not pop up within the view
        HandClock.Advance(0.3);
        Assert.Equal([Visible, Hidden, Visible], Bricks.Select(static brick => brick.Visibility));
        Assert.InRange(Bricks[0].Place.Position.Y, -2.9f, -0.1f);
        View.HideBricks([Bricks[1]], 0); // hides the brick before its flight has begun
        HandClock.Advance(1.5);
        Assert.Equal([Visible, Hidden, Visible], Bricks.Select(static brick => brick.Visibility));
        AssertRest();

        Assert.StartsWith("BrickLands-", Assert.Single(Sounds), StringComparison.Ordinal); // hidden bricks land silently
        Sounds.Clear();

        View.ShowBricks(Bricks, 0);
        foreach (var again in (Action[])[View.PlayBrickAnimations, View.ReplayBrickAnimations])
        {
            again();
            HandClock.Advance(0.05);
            // A picture of the step's parts that is taken meanwhile shows them whole.
            using (var places = new BrickTransformBackup())
            {
                places.BackupAndLand(Bricks);
                Assert.All(Bricks, static brick => Assert.Equal(Vector3.One, brick.Place.LocalScale));
            }
            View.StopBrickAnimations();
            Assert.Equal(homes, Bricks.Select(static brick => brick.Place.Position));
            Assert.All(Bricks, static brick => Assert.Equal((true, Vector3.One), (brick.IsVisible, brick.Place.LocalScale)));
            AssertRest();
        }
        Assert.Empty(Sounds);
    }

    [Fact]
    public void Light_that_is_cut_short_leaves_a_bright_day_and_no_request_open()
    {
        View.DoDarkenSceneAnimation([Bricks[0]], () => over.Add("dark"));
        HandClock.Advance(1);
        View.DoLightenSceneAnimation(() => over.Add("light"), 1);
        HandClock.Advance(0.5);
        View.ResetDarkenAnimation();
        Assert.Equal(["dark", "light"], over);
        View.DoLightenSceneAnimation(() => over.Add("day"), 1);
        HandClock.Advance(3);
        Assert.Equal(["dark", "light", "day"], over);
        View.EnableShadows(true);
        HandClock.Advance(0.5);
        View.EnableShadows(false);
        HandClock.Advance(3);
        Assert.Equal(1, Engine.ThreeD.Light.AmbientStrength);
        Assert.True(View.GetStepCamera()!.EnableOutline);
        AssertRest();
    }

    private void AssertRest()
    {
        Assert.Equal(HighRefreshRateType.None, Presentation.GetHighRefreshRateType());
        HandClock.Advance(6);
        Assert.False(Presentation.OdrController.IsODRActive);
    }
}
