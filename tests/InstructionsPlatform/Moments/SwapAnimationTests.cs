/*
 * Follows the waiting animation, in which a green and a blue brick swap sides while a red one
 * keeps its place, through its pauses, a deactivation and several repeats on the hand clock.
 */
using System.Numerics;
using Engine;
using Engine.Layout;
using Engine.Time;
using InstructionsPlatform.Moments.Swap;

namespace InstructionsPlatform.Tests.Moments;

public sealed class SwapAnimationTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();

    public void Dispose() => run.Dispose();

    [Fact]
    public void Two_bricks_change_places_and_go_on_where_they_were_stopped()
    {
        var shown = ClassicSwapAnimation.Make(Canvas.New("Waiting").Object);
        AssertPlaces(1);
        HandClock.Advance(2.5); // during the pause between two movements
        AssertPlaces(-1);
        HandClock.Advance(1);
        var stopped = shown.GreenBrick.Position2;
        shown.Object.Active = false;
        // Time spent inactive does not count, so the movement goes on from 3.5 s and not from 10.5
        // s.
        HandClock.Advance(7);
        shown.Object.Active = true;
        Assert.Equal(stopped, shown.GreenBrick.Position2);
        HandClock.Advance(1.7);
        AssertPlaces(1);
        // One round takes 5.48 s. Three more whole rounds from 5.2 s must end in the same places.
        HandClock.Advance(5.48 * 3);
        AssertPlaces(1);

        void AssertPlaces(float side)
        {
            foreach (var (brick, place) in new[] { (shown.GreenBrick, new Vector2(8.5f * side, 3.333333f)),
                (shown.BlueBrick, new(-8.5f * side, 3.333333f)), (shown.RedBrick, new(0, -3.333333f)) })
            {
                // The sine is near zero for half and whole turns alike, so both count as level.
                Assert.Equal((0, 0), (Vector2.Distance(place, brick.Position2), MathF.Sin(brick.LocalAngles.Z / 57.3f)),
                    static (a, b) => MathF.Abs(a.Item1 - b.Item1) < 0.01f && MathF.Abs(a.Item2 - b.Item2) < 0.01f);
            }
        }
    }
}
