using System.Collections;
using DeviceSdk.Figures;
using Engine.Time;
using FigureSimulator.Toys;

namespace FigureSimulator.Figures;

/// <summary>
/// A figure's own game: the level with its clock, its coins and its end. It goes on without the app; what is earned
/// then is told when the app is back.
/// </summary>
internal sealed class Play(Action<FigureEgressEventWrapper> tell)
{
    private const double LevelSeconds = 60;
    private const double HurryUpSeconds = 10;
    private const double CountDownSeconds = 3;

    /// <summary>After a race the winner is celebrated longer.</summary>
    private const double RaceCeremonySeconds = 10;

    private readonly SortedDictionary<byte, int> coins = []; // by kind, since the level began
    private int gameModeCoins;
    private int levelGameMode; // in which this level has begun
    private int coinsUnheard; // in this level, since the app last heard everything
    private int coinsAway; // from levels that ended without the app
    private bool isRace;

    /// <summary>Whether the app has asked for all events since it connected, and so hears every further one.</summary>
    private bool isHeard;
    private Routine? course;
    private Routine? gameModeCourse;

    public GamePlayStateValue State { get; private set; }
    public int GameMode { get; private set; }
    public TagId LastTag { get; private set; } = TagId.NOT_A_TAG;
    public int Score => coins.Values.Sum() + gameModeCoins;
    public bool IsInLevel => State is GamePlayStateValue.LevelPlay or GamePlayStateValue.LevelPlayHurryUp;
    public bool IsInRace => isRace;
    public bool CanBeCaught => IsInLevel && GameModes.HasGuard(levelGameMode);

    /// <summary>The time at which the last level began.</summary>
    public double Began { get; private set; }

    public void Scan(TagId tag)
    {
        LastTag = tag;
        tell(FigureEvent.TagScanned(tag));
    }

    public void StartLevel()
    {
        Stop();
        Begin();
    }

    public void StartRace()
    {
        Stop();
        (isRace, State) = (true, GamePlayStateValue.FreePlay); // a level is over when its figure is called to a race
        tell(FigureEvent.Races(RaceStateValue.CountdownStarted));
        course = Later.In(CountDownSeconds, () =>
        {
            tell(FigureEvent.Races(RaceStateValue.RaceStarted));
            Begin();
        });
    }

    public void Earn(byte kind, int number)
    {
        if (!IsInLevel) return;
        coins[kind] = coins.GetValueOrDefault(kind) + number;
        if (!isHeard) coinsUnheard += number;
        tell(FigureEvent.Coins(kind, coins[kind]));
    }

    /// <summary>Ends the level; during the countdown of a race, the figure gives up.</summary>
    public void Finish()
    {
        if (IsInLevel) End(GamePlayStateValue.LevelPlayFinish);
        else if (isRace) Stop();
    }

    /// <summary>Called when the guard of a game mode has seen the figure move.</summary>
    public void GetCaught()
    {
        if (CanBeCaught) RunGameMode(isCaught: true);
    }

    /// <summary>Repeats every event that the app may have missed; the last one says that all have been sent.</summary>
    public void TellAll(OutfitValue costume)
    {
        tell(FigureEvent.Wears(costume));
        if (LastTag != TagId.NOT_A_TAG) tell(FigureEvent.TagScanned(LastTag));
        if (GameMode != 0) tell(FigureEvent.GameModeReady((short)GameMode));
        tell(FigureEvent.Plays(State));
        if (IsInLevel)
        {
            foreach (var (kind, total) in coins) tell(FigureEvent.Coins(kind, total));
            if (gameModeCoins > 0) tell(FigureEvent.GameModeCoins(gameModeCoins));
        }
        if (coinsAway > 0) tell(FigureEvent.CoinsWhileAway(coinsAway));
        coinsUnheard = 0;
        isHeard = true;
        tell(FigureEvent.MinutesAway(0));
    }

    public void LinkDown()
    {
        if (isHeard) coinsAway = 0;
        isHeard = false;
    }

    public void SetGameMode(int code)
    {
        GameMode = code;
        tell(code == 0 ? FigureEvent.GameModeEnded() : FigureEvent.GameModeReady((short)code));
        if (code == levelGameMode) return;
        levelGameMode = 0; // the level goes on without
        gameModeCourse?.Stop();
    }

    /// <summary>Back to free play, as after a restart. What the app has not heard of this level is lost.</summary>
    public void Forget()
    {
        coinsUnheard = 0;
        Stop();
        (State, GameMode, LastTag) = (GamePlayStateValue.FreePlay, 0, TagId.NOT_A_TAG);
    }

    private void Begin()
    {
        coins.Clear();
        (gameModeCoins, Began) = (0, Clock.Now);
        State = GamePlayStateValue.LevelPlay;
        if (!isRace) tell(FigureEvent.Plays(State)); // a race has told of its start already
        course = Routine.Start(Level());
        levelGameMode = GameMode;
        if (levelGameMode != 0) RunGameMode(isCaught: false);
    }

    private void RunGameMode(bool isCaught)
    {
        gameModeCourse?.Stop(); // a figure can be caught during the countdown to a race
        gameModeCourse = Routine.Start(GameModes.Run(levelGameMode, isCaught, tell, EarnInGameMode));
    }

    private IEnumerator Level()
    {
        yield return Wait.Seconds(LevelSeconds - HurryUpSeconds);
        Enter(GamePlayStateValue.LevelPlayHurryUp);
        yield return Wait.Seconds(HurryUpSeconds);
        End(GamePlayStateValue.LevelPlayTimedOut);
    }

    private void End(GamePlayStateValue how)
    {
        var wasRace = isRace;
        Stop();
        tell(FigureEvent.LevelTime(Clock.Now - Began));
        Enter(how);
        course = Routine.Start(Ceremony(how, wasRace ? RaceCeremonySeconds : 1));
    }

    /// <summary>The score is told twice: the second time it has not changed, and so is final.</summary>
    private IEnumerator Ceremony(GamePlayStateValue how, double seconds)
    {
        tell(FigureEvent.LevelScore(Score));
        yield return Wait.Seconds(2);
        tell(FigureEvent.LevelScore(Score));
        yield return Wait.Seconds(seconds);
        if (how == GamePlayStateValue.LevelPlayFinish) Enter(GamePlayStateValue.LevelPlayShowCoins);
        yield return Wait.Seconds(2);
        Enter(GamePlayStateValue.FreePlay);
    }

    private void Stop()
    {
        course?.Stop();
        gameModeCourse?.Stop();
        coinsAway += coinsUnheard;
        coinsUnheard = 0;
        if (isRace) tell(FigureEvent.Races(RaceStateValue.RaceEnded));
        isRace = false;
    }

    private void Enter(GamePlayStateValue state)
    {
        State = state;
        tell(FigureEvent.Plays(state));
    }

    private void EarnInGameMode(int number)
    {
        gameModeCoins += number;
        if (!isHeard) coinsUnheard += number;
        tell(FigureEvent.GameModeCoins(gameModeCoins));
    }
}
