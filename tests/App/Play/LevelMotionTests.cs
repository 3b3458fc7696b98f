using App.Play.Levels;
using App.Toys;
using DeviceSdk.Figures;
using Engine;
using Engine.Maths;
using Engine.Objects;
using Engine.Time;

namespace App.Tests.Play;

public sealed class LevelMotionTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly SceneObject screen = SceneObject.NewUi("Screen");

    public void Dispose() => run.Dispose();

    [Fact]
    public void The_pattern_never_jumps_when_the_level_ends_or_becomes_hurried()
    {
        var background = LevelPlayBackground.Put(screen, "Background", shape: null);
        background.Move(isRace: false, LevelPlayBackground.Calm);
        HandClock.Advance(1.3);
        var at = background.Pattern.Rect.Position2.X;
        foreach (var speed in (float[])[LevelPlayBackground.Hurried, LevelPlayBackground.Calm, LevelPlayBackground.Calm])
        {
            background.Move(isRace: false, speed);
            for (var frame = 0; frame < 140; frame++)
            {
                HandClock.Advance(HandClock.FrameTime);
                var before = at;
                at = background.Pattern.Rect.Position2.X;
                // The pattern repeats itself after 128 points.
                Assert.InRange(MathF.IEEERemainder(at - before, 128), -0.01, speed * HandClock.FrameTime + 0.01);
            }
        }
    }

    [Fact]
    public void The_flag_swings_to_both_sides_without_a_jerk()
    {
        var flag = LevelPlayFlag.Put(screen);
        flag.ShowFinishedFlagTween(FigureType.Varno, OutfitValue.NoOutfit);
        var angles = new List<float>();
        for (var frame = 0; frame < 480; frame++)
        {
            HandClock.Advance(HandClock.FrameTime);
            angles.Add(MathF.IEEERemainder(Turn.ToAngles(flag.Rect.LocalRotation).Z, 360));
        }
        Assert.Equal(LevelPlayFlag.FullSwing, angles.Max(), 0.1);
        Assert.Equal(-LevelPlayFlag.FullSwing, angles.Min(), 0.1);
        Assert.True(angles.Zip(angles.Skip(1), static (one, next) => MathF.Abs(next - one)).Max() < 0.5f);
    }
}
