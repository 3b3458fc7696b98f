using System.Numerics;
using Engine.Input;
using Engine.Layout;
using Engine.Machine;
using Engine.Objects;
using Engine.Time;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.PartsPanel;
using InstructionsPlatform.StepChanges;
using InstructionsPlatform.StepView;
using InstructionsPlatform.TimelineView;
using ModelToolkit.Model;
using ModelToolkit.Utilities;

namespace ProductGlue.Tests;

/// <summary>What is seen while one step gives way to the next.</summary>
public sealed class BetweenStepsTests : BuildingVisit
{
    [Theory]
    [InlineData(32)] // into the next storey of a house
    [InlineData(40)] // into the next house
    public void After_a_bag_that_the_slider_had_skipped_the_model_stands_beside_its_parts(int before)
    {
        var visit = Begin("81501", "North Quay");
        Go(before);
        GoOn(visit);
        var (step, stands) = (StepOf(visit), Eye().Place.Position);
        Go(before);
        Go(before + 1);
        Assert.Equal(step.Name, StepOf(visit).Name);
        Assert.Equal(Eye().Place.Position, stands);
        Leave(visit, () => Hand.Strike((int)Key.Escape));

        void Go(int index)
        {
            visit.HandleDebugRequest(new DebugRequestControlSendEventArgument
            {
                Type = typeof(StepNavigationControl),
                EventArgument = new SliderDragEventArgument { SliderIndex = index },
            });
            HandClock.Advance(1);
        }
    }

    [Fact]
    public void The_bricks_of_an_open_bag_leave_the_picture_before_the_model_comes_back()
    {
        var visit = Begin("81301", "Hill Mill");
        var (inBag, inPicture) = (0, 0);
        using (Loop.Every(Engine.Time.Phase.BeforeDraw, () =>
        {
            var bricks = Scenes.FindAll<SceneBrick>().FindAll(static brick => brick.Object.Parent?.Name == "Bag");
            if (bricks.Count > 0) (inBag, inPicture) = (bricks.Count, bricks.Count(IsInPicture));
        })) GoOn(visit);
        Assert.True(inBag > 10);
        Assert.Equal(0, inPicture);
        Leave(visit, () => Hand.Strike((int)Key.Escape));
    }

    [Fact]
    public void The_list_of_parts_is_never_empty_and_keeps_none_of_the_last_step()
    {
        Window.Open("Tests", offscreen: true);
        var visit = Begin("81301", "Hill Mill");
        for (var steps = 0; steps < 3; steps++) GoOn(visit);
        var palest = 1f;
        using (Loop.Every(Engine.Time.Phase.BeforeDraw, () => palest = MathF.Min(palest, Cards().Max(static card => card.Opacity))))
            foreach (var seconds in (double[])[0.1, 0.3, 0.05, 3])
            {
                Hand.Strike((int)Key.Right);
                HandClock.Advance(seconds);
            }
        Assert.InRange(palest, 0.3f, 1);
        Assert.All(Cards(), static card => Assert.Equal(1, card.Opacity));
        Assert.Equal(StepOf(visit).EopBricks.DistinctBy(SceneBrickExtensions.GetGroupKey).Count(), Cards().Count());
        Leave(visit, () => Hand.Strike((int)Key.Escape));

        static IEnumerable<UiGroup> Cards() => Scenes.FindAll<EopElement>().Select(static card => card.Get<UiGroup>()!);
    }

    [Fact]
    public void A_set_that_is_gone_on_with_shows_its_model_at_once()
    {
        var visit = Begin("81301", "Hill Mill");
        GoOn(visit);
        Assert.Equal(1, StepOf(visit).IndexInCurrentTimeline);
        Leave(visit, () => Hand.Strike((int)Key.Escape));

        var empty = 0;
        using (Loop.Every(Engine.Time.Phase.BeforeDraw, () =>
        {
            if (Scenes.FindAny<TimelineViewPresentation>() is null) return;
            if (!Scenes.FindAll<SceneBrick>().Exists(static brick => brick.IsVisible)) empty++;
        })) visit = Begin("81301", "Hill Mill");
        Assert.Equal(1, StepOf(visit).IndexInCurrentTimeline);
        Assert.Equal(0, empty);
        Leave(visit, () => Hand.Strike((int)Key.Escape));
    }

    private static CameraPositioningBehaviour Eye() => Scenes.FindAny<CameraPositioningBehaviour>()!;

    /// <summary>Goes to the next step, and opens its bag on the way.</summary>
    private static void GoOn(QelZorvManager visit)
    {
        var before = StepOf(visit);
        do
        {
            Hand.Strike((int)Key.Right);
            HandClock.Advance(8);
        }
        while (StepOf(visit) == before || Answer<ITransition>(visit, new DebugRequestCurrentTransition()) is not { IsCompleted: true });
    }

    private static bool IsInPicture(SceneBrick brick)
    {
        Vector3[] corners = [.. brick.Renderers.SelectMany(static part => Utils.GetBoundsCorners(part.WorldBounds))
            .Select(static corner => Eye().Camera.WorldToViewport(corner))];
        return corners.Max(static corner => corner.Y) > 0 && corners.Min(static corner => corner.Y) < 1
            && corners.Max(static corner => corner.X) > 0 && corners.Min(static corner => corner.X) < 1;
    }
}
