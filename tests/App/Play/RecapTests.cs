using App.Play.Recap;
using App.Toys.Levels;
using App.Utility.Texts;
using Engine;

namespace App.Tests.Play;

public sealed class RecapTests
{
    private static IEnumerable<LevelPlayGameEvent> Events(params (GameEvent Kind, int Coins)[] events) =>
        events.Select(static each => new LevelPlayGameEvent(each.Kind, each.Coins, 0, CustomBlockSetting.NotSet));
    private static string Text(IEnumerable<RecapGameEvent> cards) =>
        string.Join(' ', cards.Select(static card => $"{card.GameEvent}:{card.Coins}{(card.IsStacked ? "+" : "")}"));

    [Fact]
    public void Equal_events_in_a_row_share_a_card_and_the_summary_has_one_card_for_each_kind()
    {
        var events = Events((GameEvent.ColorBlue, 1), (GameEvent.ColorBlue, 2), (GameEvent.EnemyCrab, 5), (GameEvent.ColorBlue, 4),
            (GameEvent.ItemsStar, 3));
        Assert.Equal("ColorBlue:3 EnemyCrab:5 ColorBlue:4 ItemsStar:3", Text(RecapEvents.Timeline(events)));
        Assert.Equal("ColorBlue:7+ EnemyCrab:5 ItemsStar:3", Text(RecapEvents.Summary(events)));
    }

    [Fact]
    public void The_time_in_a_rule_is_written_as_in_the_language()
    {
        using var run = EngineRun.StartByHand();
        LocalizationManagerFacade.Use(new(["en_GB", "ja_JP"]));
        var time = StartPortalConfig.Of(PlayPortalType.YellowPortal).RuleCards[0];
        Assert.Equal("30\u00A0s", time.Text);
        LocalizationManagerFacade.ChangeLanguage(new("ja", "JP"));
        Assert.Equal("30秒", time.Text);
    }

    [Fact]
    public void The_top_three_are_ordered_by_coins_and_then_by_time()
    {
        var events = Events((GameEvent.ColorBlue, 2), (GameEvent.ColorRed, 2), (GameEvent.ColorGreen, 9), (GameEvent.ColorTan, 2));
        Assert.Equal([GameEvent.ColorGreen, GameEvent.ColorBlue, GameEvent.ColorRed], RecapEvents.TopThree(events));
    }
}
