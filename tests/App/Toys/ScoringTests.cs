using App.Toys;
using App.Toys.Levels;
using DeviceSdk.Figures;
using Engine;
using Engine.Content;
using Engine.Pictures;
using Engine.Time;

namespace App.Tests.Toys;

/// <summary>How the running totals of a figure become the events of a level.</summary>
public sealed class ScoringTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly FigureLevelPlayEventCollection level = new(new SampleFigure(FigureType.Pelto, "Pelto"));

    public void Dispose() => run.Dispose();

    private string Events => string.Join(' ', level.LevelPlayGameEvents.Select(static each => $"{each.GameEvent}:{each.Coins}"));

    [Fact]
    public void Totals_become_single_events_but_a_continuous_source_stays_one_event()
    {
        var gained = new List<int>();
        foreach (var total in (int[])[5, 5, 8, 3]) level.TryAddGameEvent(GameEvent.EnemyCrab, total, gained.Add);
        Assert.Equal(("EnemyCrab:5 EnemyCrab:3", "5 3"), (Events, string.Join(' ', gained)));

        HandClock.Advance(2);
        var began = (float)Clock.Now;
        foreach (var total in (int[])[2, 4, 7])
        {
            level.TryAddGameEvent(GameEvent.ItemsCoinTag, total);
            HandClock.Advance(1);
        }
        Assert.Equal("EnemyCrab:5 EnemyCrab:3 ItemsCoinTag:7", Events);
        Assert.Equal(began, level.LevelPlayGameEvents[^1].Timestamp);
        level.TryAddGameEvent(GameEvent.ColorRed, 1);
        level.TryAddGameEvent(GameEvent.ItemsCoinTag, 8);
        Assert.EndsWith("ItemsCoinTag:7 ColorRed:1 ItemsCoinTag:1", Events);
    }

    /// <summary>Figures report these numbers, so they must not change.</summary>
    [Theory]
    [InlineData(48, "ItemsCoinTag")]
    [InlineData(82, "PlatformRotateKey")]
    [InlineData(83, "PlatformGearCloud")]
    [InlineData(84, "PlatformBalancePlatform")]
    [InlineData(87, "PlatformCloudSpinner")]
    [InlineData(89, "PlatformFerrisWheel")]
    [InlineData(90, "PlatformCaptainsWheel")]
    public void The_continuous_sources_are_known_by_their_numbers(int code, string name)
    {
        var kind = GamePlayEventDataCollection.Load().GetGameEventData(code)!.GameEvent;
        level.TryAddGameEvent(kind, 2);
        level.TryAddGameEvent(kind, 5);
        Assert.Equal($"{name}:5", Events);
    }

    [Fact]
    public void Every_event_that_gives_coins_has_its_own_picture()
    {
        var events = GamePlayEventDataCollection.Load().AllGamePlayEvents;
        Assert.DoesNotContain(events, static data => Packaged.Load<Sprite>(data.Sprite) is null);
        Assert.Equal(events.Count, events.Select(static data => data.Sprite).Distinct().Count());
    }

    [Fact]
    public void Custom_blocks_are_recorded_without_coins_unless_they_give_some()
    {
        level.ApplyCustomBlockSetting(TagEventDescriptors.CustomizableBlock1, CustomBlockSetting.Rivovedo);
        level.ApplyCustomBlockSetting(TagEventDescriptors.CustomizableBlock2, CustomBlockSetting.CoinsFromCustomBlock2);
        level.TryAddGameEvent(GameEvent.ItemsCustomizableBlock1, 0, static _ => Assert.Fail("no coins came"));
        level.TryAddGameEvent(GameEvent.ItemsCustomizableBlock2, 0);
        level.TryAddGameEvent(GameEvent.ItemsCustomizableBlock2, 4);
        Assert.Equal("ItemsCustomizableBlock1:0 ItemsCustomizableBlock2:4", Events);
        Assert.Equal((CustomBlockSetting.Rivovedo, CustomBlockSetting.CoinsFromCustomBlock2),
            (level.LevelPlayGameEvents[0].CustomBlockSettings, level.LevelPlayGameEvents[1].CustomBlockSettings));
    }

    [Theory]
    [InlineData(null, 40)]
    [InlineData(45, 45)]
    [InlineData(35, 40)]
    [InlineData(40, 40)]
    public void The_larger_of_the_counted_and_the_reported_coins_is_kept(int? reported, int kept)
    {
        level.TryAddGameEvent(GameEvent.ColorBlue, 40);
        if (reported is { } score) level.AddLevelPlayEarnedCoins(score);
        level.ReconcileCoinScore();
        Assert.Equal(kept, level.CoinScore);
    }

    [Fact]
    public void The_first_to_finish_is_the_figure_with_the_shortest_recorded_time()
    {
        var pelto = new FigureLevelPlayEventCollection(new SampleFigure(FigureType.Pelto, "p"));
        var varno = new FigureLevelPlayEventCollection(new SampleFigure(FigureType.Varno, "v"));
        var both = new LevelPlayGameEventCollection(0, [pelto, varno]);
        Assert.Null(both.FirstFinishedTovan);
        varno.LevelPlayTime = 12.5f;
        Assert.Equal((FigureType.Varno, 12.5f), (both.FirstFinishedTovan?.FigureType, both.LevelPlayTime));
        pelto.LevelPlayTime = 11;
        Assert.Equal(FigureType.Pelto, both.FirstFinishedTovan?.FigureType);
    }

    [Fact]
    public void The_figure_with_the_most_coins_leads_and_none_after_a_draw()
    {
        var pelto = new FigureLevelPlayEventCollection(new SampleFigure(FigureType.Pelto, "p"));
        var varno = new FigureLevelPlayEventCollection(new SampleFigure(FigureType.Varno, "v"));
        var both = new LevelPlayGameEventCollection(0, [pelto, varno]);
        Assert.Null(both.Leader);
        varno.TryAddGameEvent(GameEvent.EnemyCrab, 5);
        Assert.Equal(varno, both.Leader);
        pelto.TryAddGameEvent(GameEvent.EnemyCrab, 5);
        Assert.Null(both.Leader);
    }
}
