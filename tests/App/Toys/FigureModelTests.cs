using App.Toys;
using App.Toys.Levels;
using AssetPacks;
using DeviceSdk.Devices;
using DeviceSdk.Figures;
using DeviceSdk.Manager;
using Engine;
using Engine.Time;
using FigureSimulator;
using FigureSimulator.Figures;

namespace App.Tests.Toys;

/// <summary>What a simulated figure sends by radio arrives at the listeners of <see cref="FigureModelManager"/>.</summary>
public sealed class FigureModelTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly ToyBox box = new();
    private readonly IZEKODeviceManager manager = ZEKODeviceManager.Initialize();
    private readonly FigureModelManager figures = new(GamePlayEventDataCollection.Load());
    private readonly List<string> heard = [];

    public FigureModelTests()
    {
        HandClock.Advance(0.1);
        manager.Scan();
        figures.OnDisconnectedCoinInLevelPlayCollectionEvent += (_, coins) => heard.Add($"{coins} alone");
        figures.OnGamePlayCoinEvent += (_, kind, total) => heard.Add($"{kind} {total}");
        figures.OnLevelPlayCoinsEarnedEvent += (_, score) => heard.Add($"score {score}");
        figures.ConnectedSubscription.Subscribe((_, state) => heard.Add($"{state.FigureType} {state}"));
        figures.OutfitSubscription.Subscribe((_, costume) => heard.Add($"{costume}"));
    }

    public void Dispose()
    {
        box.Dispose();
        run.Dispose();
    }

    private static T End<T>(Promise<T> promise)
    {
        Assert.True(HandClock.AdvanceUntil(() => !promise.IsPending, atMost: 8));
        return promise.Value;
    }

    private static void End(Promise promise)
    {
        Assert.True(HandClock.AdvanceUntil(() => !promise.IsPending, atMost: 8));
        Assert.Null(promise.Error);
    }

    /// <summary>Connects the toy as the app does (versions, events, friendship) and adds it to the connected figures.</summary>
    private FigureModel Connect(Figure toy)
    {
        toy.SwitchOn();
        Assert.True(HandClock.AdvanceUntil(() => manager.FindZekoDevice(toy.Id) is { State: DeviceState.DisconnectedAdvertising },
            atMost: 5));
        var device = manager.FindZekoDevice(toy.Id)!;
        var model = new FigureModel(device, FigureConstants.GetFigureConstants(device.SystemDeviceNumber));
        manager.ConnectToDevice(device);
        Assert.True(HandClock.AdvanceUntil(() => device.State == DeviceState.InterrogationFinished, atMost: 12));
        End(model.TryActivateGameEngineService());
        End(model.ActivateEventModeOnGameEngine());
        End(model.TryActivateFriendshipService());
        model.OnDisconnect += gone =>
        {
            if (figures.IsDeviceConnected(gone.DeviceID)) figures.Remove(gone.DeviceID);
        };
        figures.Add(model);
        HandClock.Advance(0.5);
        return model;
    }

    [Fact]
    public void A_figure_is_announced_after_its_state_and_late_subscribers_receive_that_state()
    {
        box.Varno.Costume = OutfitValue.FoxOutfit;
        var varno = Connect(box.Varno);
        Assert.Equal(["FoxOutfit", "Varno Connected"], heard);
        Assert.Equal(varno.FigureConstants.AssetPackVersion, varno.AssetPackVersion);

        var late = new List<string>();
        figures.OutfitSubscription.Subscribe((id, costume) => late.Add($"{id == varno.Device.DeviceID} {costume}"));
        figures.BatterySubscription.Subscribe((_, level) => late.Add($"{level.BatteryPercentage}"));
        figures.VolumeSubscription.Subscribe((_, level) => late.Add($"volume {level.Volume}"));
        figures.OnCrownChangedSubscription.Subscribe((_, _) => late.Add("crown"));
        Assert.Equal(["True FoxOutfit", "100", $"volume {box.Varno.Volume}"], late);

        varno.Set(TagId.StartPortalVarno);
        NavigationEventBus.OnResetProgress.Publish();
        Assert.Equal((false, true), (varno.TryGet<TagId>(out _), varno.TryGet<OutfitValue>(out _)));

        heard.Clear();
        box.Varno.SwitchOff();
        HandClock.Advance(3);
        Assert.Equal(["Varno Disconnected"], heard);
        Assert.False(figures.IsFigureConnected);
    }

    [Fact]
    public void Coins_earned_while_disconnected_are_reported_once_even_if_the_figure_repeats_them()
    {
        var pelto = Connect(box.Pelto);
        box.Pelto.StartLevel();
        HandClock.Advance(0.2);
        manager.DisconnectDevice(pelto.Device);
        HandClock.Advance(3);
        box.Pelto.CollectCoin();
        box.Pelto.Finish();
        HandClock.Advance(6);
        heard.Clear();

        Connect(box.Pelto);
        for (var i = 0; i < 5; i++) End(figures.RequestOnConnectEvents());
        Assert.Single(heard, static told => told.EndsWith("alone", StringComparison.Ordinal));
    }

    [Fact]
    public void Coins_earned_alone_that_come_twice_in_the_first_report_count_once()
    {
        var pelto = new SampleFigure(FigureType.Pelto, "Pelto");
        figures.Watch(pelto);
        for (var i = 0; i < 2; i++) pelto.Tell(EventSystemType.DisconnectedData, (int)DisconnectedDataDescriptor.LevelPlay, 5);
        pelto.Tell(EventSystemType.DisconnectedData, (int)DisconnectedDataDescriptor.MinutesStartedInOfflineSession, 0);
        Assert.Equal(["5 alone"], heard);
    }

    [Fact]
    public void Invalid_events_and_throwing_listeners_do_not_stop_later_events()
    {
        using var log = new HeardLog();
        var pelto = new SampleFigure(FigureType.Pelto, "Pelto");
        figures.Add(pelto);
        heard.Clear();
        figures.TagIdSubscription.Subscribe(static (_, _) => throw new ArgumentOutOfRangeException(null, "listener"));
        pelto.Tell((EventSystemType)33, 1, 1);
        pelto.Tell(EventSystemType.Commands, 19, 184);
        pelto.Tell(EventSystemType.ConnectedCoinCollection, 0xEE, 4); // a game event that is not in the table
        pelto.Tell(EventSystemType.System, 1, 1);
        pelto.Tell(EventSystemType.FriendshipMoment, (int)GameEvent.ItemsCoinTag, 3);
        pelto.Tell(EventSystemType.LevelPlay, 107, 12);
        Assert.Equal(["ItemsCoinTag 3", "score 12"], heard);
        Assert.Equal(2, log.Texts.Count(static text => text.Contains("event went wrong")));
        Assert.EndsWith("ArgumentOutOfRangeException: listener", Assert.Single(LoggedErrors.Take()).Text);
        Assert.True(pelto.TryGet<TagId>(out var tag) && tag == TagId.StartPortalPelto);
    }

    [Fact]
    public void A_game_mode_begins_when_the_figure_accepts_it()
    {
        var modes = GameModeEventDataCollection.Load();
        var treasure = modes.GetGameModeEventDataFromActiveHex(GameModeCodes.TreasureHunt)!;
        Assert.False(End(figures.TryStartGameMode(treasure))); // no figure is connected
        Connect(box.Pelto);
        var codes = new List<int>();
        figures.GameModeSubscription.Subscribe((_, code) => codes.Add(code));
        Assert.True(End(figures.TryStartGameMode(treasure)));
        figures.EndCurrentGameMode();
        HandClock.Advance(0.3);
        box.Pelto.RefusesGameModes = true;
        Assert.False(End(figures.TryStartGameMode(treasure)));
        Assert.Equal([GameModeCodes.TreasureHunt, 0, -1], codes);
        Assert.Null(modes.GetGameModeEventDataFromRequestHex(-1));
    }

    [Fact]
    public void Versions_are_read_from_old_and_new_figures()
    {
        VersionModel invalid = FigureVersionComposite.InvalidVersion, pack = new(1, 0, 0, 5);
        var old = GameEngineServiceAccess.ParseVersions(Convert.FromHexString("0500001005000010"), new(1, 1, 0, 0));
        Assert.Equal(new(pack, pack, invalid, invalid, invalid), old);
        Assert.Equal((true, false), (old.IsAssetPackCorrupted, old.GameExpectsNewerGameEngine));
        Assert.Throws<ArgumentOutOfRangeException>(() => GameEngineServiceAccess.ParseVersions(new byte[8], new(1, 1, 0, 1)));
        var now = GameEngineServiceAccess.ParseVersions(Convert.FromHexString("05000010050000100500001004000300"), new(1, 1, 0, 1));
        Assert.Equal((false, true), (now.IsAssetPackCorrupted, now.GameExpectsNewerGameEngine));
        Assert.True((now with { LastAttemptedAssetVersionNumber = new(1, 0, 0, 6) }).IsAssetPackCorrupted);
        Assert.True((now with { AssetVersionNumber = new(15, 15, 255, 65535) }).AssetVersionCorrupt);
    }

    [Fact]
    public void A_figure_keeps_the_friendship_code_that_it_is_given()
    {
        var pelto = Connect(box.Pelto);
        End(pelto.SetFriendshipCode(0x1234));
        Assert.Equal(0x1234, End(pelto.GetFriendshipCode()));
        Assert.Equal(0x1234, box.Pelto.FriendshipCode);
        Assert.Equal(("0xFFFF", "0x0101"),
            (FriendshipServiceAccess.FormatFriendshipCode(-1), FriendshipServiceAccess.FormatFriendshipCode(257)));
    }
}
