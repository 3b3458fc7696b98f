namespace FigureSimulator.Figures;

/// <summary>What an event of a figure is about.</summary>
internal enum Topic : byte
{
    Command = 1,
    State = 24,
    WhileAway = 25,
    Coins = 32,
    GameMode = 48,
    GameModeState = 49,
    Race = 50,
    Level = 56,
    Block = 64,
}

internal readonly record struct FigureEvent(Topic Topic, byte Descriptor, short Value)
{
    public static FigureEvent TagScanned(Tag tag) => new(Topic.Command, 19, (short)tag);
    public static FigureEvent Wears(Costume costume) => new(Topic.Command, 21, (short)costume);
    public static FigureEvent Plays(PlayState state) => new(Topic.State, 3, (short)state);
    public static FigureEvent CoinsWhileAway(int coins) => new(Topic.WhileAway, 1, (short)coins);

    /// <summary>The last of those that a figure repeats on request.</summary>
    public static FigureEvent MinutesAway(int minutes) => new(Topic.WhileAway, 17, (short)minutes);

    /// <param name="total">Of this kind, since the level began.</param>
    public static FigureEvent Coins(byte kind, int total) => new(Topic.Coins, kind, (short)total);
    public static FigureEvent GameModeReady(short code) => new(Topic.GameMode, 1, code);
    public static FigureEvent GameModeEnded() => new(Topic.GameMode, 2, 0);
    public static FigureEvent LevelTime(double seconds) => new(Topic.GameMode, 4, (short)(seconds * 10));
    public static FigureEvent GameModeCoins(int total) => new(Topic.GameMode, 5, (short)total);
    public static FigureEvent Crown(bool has) => new(Topic.Race, 3, has ? (short)1 : (short)0);
    public static FigureEvent Races(RaceState state) => new(Topic.Race, 4, (short)state);
    public static FigureEvent LevelScore(int coins) => new(Topic.Level, 107, (short)coins);
    public static FigureEvent BlockChosen(ChoiceBlock block, int option) => new(Topic.Block, (byte)block, (short)option);

    public static FigureEvent? Read(ReadOnlySpan<byte> bytes) =>
        bytes is [var descriptor, var topic, var low, var high] ? new((Topic)topic, descriptor, (short)(high << 8 | low)) : null;

    public override string ToString() => (Topic, Descriptor) switch
    {
        (Topic.Command, 19) => $"tag {(Tag)Value}",
        (Topic.Command, 21) => $"costume {(Costume)Value}",
        (Topic.State, 3) => $"state {(PlayState)Value}",
        (Topic.WhileAway, 1) => $"{Value} coins while away",
        (Topic.WhileAway, _) => "has told all",
        (Topic.Coins, _) => $"coins, {Value} of kind {Descriptor}",
        (Topic.GameMode, 1) => Value == -1 ? "refuses the game mode" : $"game mode {Value:X4}",
        (Topic.GameMode, 2) => "game mode ended",
        (Topic.GameMode, 4) => $"time {Value / 10.0:0.0} s",
        (Topic.GameMode, 5) => $"{Value} coins in the game mode",
        (Topic.Race, 3) => Value != 0 ? "gets the crown" : "loses the crown",
        (Topic.Race, 4) => $"race {(RaceState)Value}",
        (Topic.Level, 107) => $"score {Value}",
        _ => $"{Topic} {Descriptor}: {Value}",
    };

    public byte[] ToBytes() => [Descriptor, (byte)Topic, (byte)Value, (byte)(Value >> 8)];
}

public enum PlayState : short
{
    FreePlay = 0,
    Level = 1,
    Finished = 2,
    TimedOut = 3,
    HurryUp = 4,
    ShowCoins = 5,
}

internal enum RaceState : short
{
    Ended = 0,
    CountDown = 1,
    Started = 2,
}
