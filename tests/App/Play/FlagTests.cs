using App.Play.Levels;
using App.Toys;
using DeviceSdk.Figures;
using Engine;
using Engine.Objects;
using Engine.Time;

namespace App.Tests.Play;

public sealed class FlagTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly LevelPlayFlag flag = LevelPlayFlag.Put(SceneObject.NewUi("Screen"));

    public void Dispose() => run.Dispose();

    private bool IsRivalsUp =>
        flag.FlagKrastor.Object.Active && flag.FlagKrastor.Rect.Position2.Y == 0 && flag.FlagKrastorGroup.Opacity == 1;
    private bool IsOwnUp => flag.FlagTovan.Object.Active && flag.FlagTovan.Rect.Position2.Y == 0;

    [Fact]
    public void The_rivals_flag_sinks_before_the_own_flag_rises_and_both_are_reset_for_the_next_level()
    {
        flag.SinkAndRaiseFinishedFlagTween(FigureType.Varno, OutfitValue.NoOutfit);
        HandClock.Advance(0.9);
        Assert.True(IsRivalsUp && !IsOwnUp);
        HandClock.Advance(1);
        Assert.Equal(0, flag.FlagKrastorGroup.Opacity);
        Assert.False(IsOwnUp);
        HandClock.Advance(0.8);
        Assert.True(IsOwnUp);
        flag.AnimateFlagMastDownwards(0.5);
        HandClock.Advance(0.6);
        Assert.True(IsRivalsUp && !IsOwnUp);
        flag.ShowKrastorFlagTween();
        HandClock.Advance(2);
        Assert.True(IsRivalsUp && !IsOwnUp);
    }
}
