using DeviceSdk.Figures;

namespace FigureSimulator.Figures;

/// <summary>All events that a simulated figure can send.</summary>
internal static class FigureEvent
{
    public static FigureEgressEventWrapper TagScanned(TagId tag) =>
        new(EventSystemType.Commands, (int)EgressCommandDescriptor.TagId, (int)tag);
    public static FigureEgressEventWrapper Wears(OutfitValue costume) =>
        new(EventSystemType.Commands, (int)EgressCommandDescriptor.Outfit, (int)costume);
    public static FigureEgressEventWrapper Plays(GamePlayStateValue state) =>
        new(EventSystemType.States, (int)StateDescriptor.GamePlayState, (int)state);
    public static FigureEgressEventWrapper CoinsWhileAway(int coins) =>
        new(EventSystemType.DisconnectedData, (int)DisconnectedDataDescriptor.LevelPlay, coins);

    /// <summary>The last of the events that a figure repeats on request.</summary>
    public static FigureEgressEventWrapper MinutesAway(int minutes) =>
        new(EventSystemType.DisconnectedData, (int)DisconnectedDataDescriptor.MinutesStartedInOfflineSession, minutes);

    /// <param name="total">All coins of this kind since the level began.</param>
    public static FigureEgressEventWrapper Coins(byte kind, int total) => new(EventSystemType.ConnectedCoinCollection, kind, total);
    public static FigureEgressEventWrapper GameModeReady(int code) => GameMode(AppGameModeCommonEgressDescriptors.Ready, code);
    public static FigureEgressEventWrapper GameModeEnded() => GameMode(AppGameModeCommonEgressDescriptors.Finish, 0);
    public static FigureEgressEventWrapper LevelTime(double seconds) =>
        GameMode(AppGameModeCommonEgressDescriptors.ElapsedTimeInLevelPlay, (int)(seconds * 10));
    public static FigureEgressEventWrapper GameModeCoins(int total) => GameMode(AppGameModeCommonEgressDescriptors.Coins, total);

    /// <summary>What happens in a game mode. The event has the first byte of the mode's code.</summary>
    public static FigureEgressEventWrapper GameModeState(int gameMode, int state) =>
        new(EventSystemType.AppGameModeSpecifics, gameMode >> 8, state);

    public static FigureEgressEventWrapper Crown(bool has) =>
        new(EventSystemType.RaceModeEgress, (int)RaceModeEgressDescriptor.OnCrownChange, has ? 1 : 0);
    public static FigureEgressEventWrapper Races(RaceStateValue state) =>
        new(EventSystemType.RaceModeEgress, (int)RaceModeEgressDescriptor.RaceState, (int)state);
    public static FigureEgressEventWrapper LevelScore(int coins) =>
        new(EventSystemType.LevelPlay, (int)LevelPlayDescriptors.LevelPlayCoinScore, coins);
    public static FigureEgressEventWrapper BlockChosen(TagEventDescriptors block, int option) =>
        new(EventSystemType.TagEvents, (int)block, option);

    /// <summary>Describes the event in words for people.</summary>
    public static string Describe(this FigureEgressEventWrapper told)
    {
        var value = told.Value;
        return (told.SystemType, told.Descriptor) switch
        {
            (EventSystemType.Commands, (int)EgressCommandDescriptor.TagId) => $"tag {(TagId)value}",
            (EventSystemType.Commands, (int)EgressCommandDescriptor.Outfit) => $"costume {((OutfitValue)value).Word()}",
            (EventSystemType.States, (int)StateDescriptor.GamePlayState) => $"state {(GamePlayStateValue)value}",
            (EventSystemType.DisconnectedData, (int)DisconnectedDataDescriptor.LevelPlay) => $"{value} coins while away",
            (EventSystemType.DisconnectedData, _) => "has told all",
            (EventSystemType.ConnectedCoinCollection, _) => $"coins, {value} of kind {told.Descriptor}",
            (EventSystemType.AppGameModeCommonEgress, (int)AppGameModeCommonEgressDescriptors.Ready) =>
                value == -1 ? "refuses the game mode" : $"game mode {value:X4}",
            (EventSystemType.AppGameModeCommonEgress, (int)AppGameModeCommonEgressDescriptors.Finish) => "game mode ended",
            (EventSystemType.AppGameModeCommonEgress, (int)AppGameModeCommonEgressDescriptors.ElapsedTimeInLevelPlay) =>
                $"time {value / 10.0:0.0} s",
            (EventSystemType.AppGameModeCommonEgress, (int)AppGameModeCommonEgressDescriptors.Coins) => $"{value} coins in the game mode",
            (EventSystemType.AppGameModeSpecifics, _) => GameModes.Describe(told.Descriptor << 8, value),
            (EventSystemType.RaceModeEgress, (int)RaceModeEgressDescriptor.OnCrownChange) =>
                value != 0 ? "gets the crown" : "loses the crown",
            (EventSystemType.RaceModeEgress, (int)RaceModeEgressDescriptor.RaceState) => $"race {(RaceStateValue)value}",
            (EventSystemType.LevelPlay, (int)LevelPlayDescriptors.LevelPlayCoinScore) => $"score {value}",
            _ => $"{told.SystemType} {told.Descriptor}: {value}",
        };
    }

    private static FigureEgressEventWrapper GameMode(AppGameModeCommonEgressDescriptors descriptor, int value) =>
        new(EventSystemType.AppGameModeCommonEgress, (int)descriptor, value);
}
