using DeviceSdk.Figures;
using DeviceSdk.Messages;
using Engine.Time;
using FigureSimulator.Figures;

namespace FigureSimulator.Tests;

public sealed class FigureTests : IDisposable
{
    private const byte GameEngine = 50, Friendship = 55;

    private readonly Phone phone = new();
    private readonly Figure pelto;

    public FigureTests() => pelto = phone.Box.Pelto;

    public void Dispose() => phone.Dispose();

    /// <summary>Connects and listens to the figure's events.</summary>
    private void Listen(Figure figure)
    {
        phone.Connect(figure);
        phone.Ask(figure, new MessagePortInputFormatSetupSingle(0, GameEngine, mode: 2, deltaInterval: 1, notificationEnabled: true),
            new MessagePortInputFormatSetupSingle(0, Friendship, mode: 0, deltaInterval: 1, notificationEnabled: true));
    }

    private static MessagePortOutputCommand Write(byte port, string payload) =>
        new(0, port, 0x11, PortOutputCommandSubCommandTypeEnum.DIRECT_MODE_WRITE, Convert.FromHexString(payload));

    /// <summary>The values that a port reported, as hex.</summary>
    private string[] Values(Figure figure, byte port, params ZekoMessage[] questions)
    {
        foreach (var question in questions) phone.Send(figure, question);
        if (questions.Length > 0) HandClock.Advance(HandClock.FrameTime);
        return [.. phone.Taken(figure).Where(text => text.Substring(4, 4) == $"45{port:X2}").Select(text => text[8..])];
    }

    [Fact]
    public void A_level_is_told_from_its_portal_to_its_final_score()
    {
        Listen(pelto);
        pelto.StartLevel();
        pelto.CollectCoin();
        pelto.CollectCoins(0x52, 4);
        pelto.CollectCoin();
        HandClock.Advance(3);
        Assert.Equal(["1301B800", "03180100", "30200100", "52200400", "30200200"], Values(pelto, GameEngine));
        pelto.Finish();
        HandClock.Advance(6);
        Assert.Equal(["04301E00", "03180200", "6B380600", "6B380600", "03180500", "03180000"], Values(pelto, GameEngine));
        pelto.CollectCoin(); // there are no coins outside a level
        Assert.Equal(6, pelto.Coins);

        pelto.StartLevel();
        HandClock.Advance(61);
        Assert.Equal(["1301B800", "03180100", "03180400", "04305802", "03180300", "6B380000"], Values(pelto, GameEngine));
    }

    [Fact]
    public void A_race_begins_with_a_count_down()
    {
        Listen(pelto);
        pelto.StartLevel();
        pelto.StartRace();
        pelto.CollectCoin(); // its level is over, and the race has not begun yet
        HandClock.Advance(4.05);
        pelto.CollectCoin();
        pelto.Finish();
        HandClock.Advance(1);
        Assert.Equal(["1301B800", "03180100", "04320100", "04320200", "30200100", "04320000", "04300A00", "03180200", "6B380100"],
            Values(pelto, GameEngine));
    }

    [Fact]
    public void Events_that_happened_without_the_app_are_reported_on_request()
    {
        pelto.SwitchOn();
        pelto.Costume = OutfitValue.FoxOutfit;
        pelto.StartLevel();
        pelto.CollectCoins(0x52, 3);
        pelto.StartLevel(); // breaks off the last one
        pelto.CollectCoins(0x52, 4);
        pelto.Finish();
        HandClock.Advance(10);
        Listen(pelto);
        var all = Write(GameEngine, "0201F0");
        Assert.Equal(["15010300", "1301B800", "03180000", "01190700", "11190000"], Values(pelto, GameEngine, all));
        Assert.Contains("01190700", Values(pelto, GameEngine, all));
        phone.Devices[pelto.Id].Disconnect();
        HandClock.Advance(1);
        Listen(pelto);
        Assert.DoesNotContain("01190700", Values(pelto, GameEngine, all));
    }

    [Fact]
    public void Game_modes_are_accepted_or_refused_and_played_in_levels()
    {
        Listen(pelto);
        pelto.RefusesGameModes = true;
        Assert.Equal(["0130FFFF"], Values(pelto, GameEngine, Write(GameEngine, "0201C00200")));
        pelto.RefusesGameModes = false;
        Assert.Equal(["01300002"], Values(pelto, GameEngine, Write(GameEngine, "0201C00200")));
        pelto.StartLevel();
        HandClock.Advance(13);
        Assert.Equal(["1301B800", "03180100", "02310000", "02310100", "02310300", "02310200", "02310400", "05300A00"],
            Values(pelto, GameEngine));
        Assert.Equal(["02300000"], Values(pelto, GameEngine, Write(GameEngine, "0202C00000")));
    }

    [Fact]
    public void Every_game_mode_can_be_played_and_is_logged_in_words()
    {
        var words = new List<string>();
        phone.Box.Remarked += remark => words.Add(remark.Words);
        Listen(pelto);
        var codes = typeof(GameModeCodes).GetFields().Select(static code => (int)code.GetRawConstantValue()!)
            .Where(static code => code != GameModeCodes.None);
        foreach (var code in codes)
        {
            pelto.EnterGameMode(code);
            pelto.StartLevel();
            HandClock.Advance(13);
            Assert.Contains(Values(pelto, GameEngine), happened => happened.StartsWith($"{code >> 8:X2}31", StringComparison.Ordinal));
            pelto.Finish();
            HandClock.Advance(10);
        }
        Assert.Contains("treasure by the water", words);
        Assert.Contains("somebody looks", words);
        Assert.DoesNotContain(words, static word => word.StartsWith("state ", StringComparison.Ordinal) && word.Contains("game mode"));
    }

    [Fact]
    public void A_figure_keeps_its_name_and_outfit_when_the_program_starts_again()
    {
        phone.Connect(pelto);
        phone.Ask(pelto, new MessageHubProperty(0, HubProperty.NAME, HubPropertyOperation.SET, "Pelto Ab3x_a_r"u8.ToArray()));
        phone.Ask(pelto, Write(Friendship, "000A000102"));
        pelto.Costume = OutfitValue.FoxOutfit;
        using var box = new ToyBox();
        Assert.Equal(("Pelto Ab3x_a_r", OutfitValue.FoxOutfit, -1), (box.Pelto.Name, box.Pelto.Costume, box.Pelto.FriendshipCode));
        Assert.Equal(phone.Box.Varno.FriendshipCode, box.Varno.FriendshipCode);
    }

    [Fact]
    public void Versions_are_one_record_of_five()
    {
        phone.Connect(pelto);
        var record = Values(pelto, GameEngine,
            new MessagePortInputFormatSetupSingle(0, GameEngine, mode: 1, deltaInterval: 1, notificationEnabled: true));
        Assert.Equal(["DC0003A0DC0003A0DC0003A007000700"], record);
    }

    [Fact]
    public void Friends_advertise_one_code_and_find_each_other_when_told_to()
    {
        var (varno, lirra) = (phone.Box.Varno, phone.Box.Lirra);
        var code = phone.Find(varno).ManufacturerData![3..5];
        Assert.Equal(code, phone.Find(lirra).ManufacturerData![3..5]);
        phone.Box.Companions.BefriendAbsent(phone.Box.Nuri);
        Assert.NotEqual(code, phone.Find(phone.Box.Nuri).ManufacturerData![3..5]);
        Assert.Equal(0, phone.Find(pelto).ManufacturerData![3]);

        Listen(varno);
        Listen(lirra);
        Assert.Equal(["0100FE00"], Values(varno, Friendship, Write(Friendship, "000500FE00")));
        Assert.Equal([$"0B00{Convert.ToHexString(code)}"], Values(varno, Friendship, Write(Friendship, "0009000000")));
        Assert.Empty(Values(varno, Friendship, Write(Friendship, "0003000000")));
        phone.Send(lirra, Write(Friendship, "0003000000"));
        HandClock.Advance(0.1);
        Assert.Equal([("0100" + "4500"), ("0100" + "4400")], phone.Heard.Where(heard => heard.Data is [_, _, 0x45, Friendship, ..])
            .OrderBy(heard => heard.From).Select(heard => Convert.ToHexString(heard.Data)[8..]));
    }

    [Fact]
    public void A_code_of_the_app_that_no_other_figure_shares_ends_with_the_connection()
    {
        Listen(pelto);
        Assert.Equal(["0B000102"], Values(pelto, Friendship, Write(Friendship, "000A000102")));
        Assert.Equal((0x0201, false), (pelto.FriendshipCode, pelto.HasFriend));
        phone.Devices[pelto.Id].Disconnect();
        HandClock.Advance(0.1);
        Assert.Equal(-1, pelto.FriendshipCode);
    }

    [Fact]
    public void The_figure_with_more_coins_gets_the_crown()
    {
        var varno = phone.Box.Varno;
        Listen(pelto);
        Listen(varno);
        pelto.StartLevel();
        varno.StartLevel();
        pelto.CollectCoin();
        HandClock.Advance(0.1);
        varno.CollectCoin();
        HandClock.Advance(0.1);
        Assert.True(pelto.HasCrown);
        varno.CollectCoin();
        HandClock.Advance(0.1);
        Assert.Equal((false, true), (pelto.HasCrown, varno.HasCrown));
        Assert.Equal(["03320100", "03320000"], Values(pelto, GameEngine).Where(value => value.StartsWith("0332")));
    }
}
