namespace DeviceSdk.Figures;

// The numbers in the events that figures send. The app and the simulated figures both use them.

/// <summary>What an event of a figure is about.</summary>
public enum EventSystemType : byte
{
    Legacy = 0,
    Commands = 1,
    System = 22,
    States = 24,
    DisconnectedData = 25,
    ConnectedCoinCollection = 32,
    AppGameModeCommonEgress = 48,
    AppGameModeSpecifics = 49,
    RaceModeEgress = 50,
    LevelPlay = 56,
    TagEvents = 64,
    FriendshipMoment = 80,
    AppGameModeCommonIngress = 192,
}

public enum EgressCommandDescriptor : byte { TagId = 19, Outfit = 21, CrashCounter = 128 }

public enum StateDescriptor : byte { GeneralPlayState = 1, SleepState = 2, GamePlayState = 3, Modes = 4 }

/// <summary>What was played while no app was connected. The last one ends everything that a figure repeats on request.</summary>
public enum DisconnectedDataDescriptor : byte { LevelPlay = 1, FreePlay = 2, OfflineSession = 16, MinutesStartedInOfflineSession = 17 }

public enum AppGameModeCommonEgressDescriptors : byte { Ready = 1, Finish = 2, SpecialBonus = 3, ElapsedTimeInLevelPlay = 4, Coins = 5 }

/// <summary>The codes of the game modes that figures can play together with the app.</summary>
public static class GameModeCodes
{
    public const int None = 0, BewareOfVumble = 0x100, TreasureHunt = 0x200, Gnarlok = 0x300;
}

public enum RaceModeEgressDescriptor : byte { ItemBoxOpen = 1, ItemBoxHitByItem = 2, OnCrownChange = 3, RaceState = 4, RaceEnter = 5 }

public enum LevelPlayDescriptors : byte { LevelPlayCoinScore = 107 }

/// <summary>Blocks whose effect the child chooses.</summary>
public enum TagEventDescriptors : byte { CustomizableBlock1 = 1, CustomizableBlock2 = 2, CustomizableBlockTime = 3 }

public enum GamePlayStateValue
{
    FreePlay = 0,
    LevelPlay = 1,
    LevelPlayFinish = 2,
    LevelPlayTimedOut = 3,
    LevelPlayHurryUp = 4,
    LevelPlayShowCoins = 5,
}

public enum RaceStateValue { RaceEnded = 0, CountdownStarted = 1, RaceStarted = 2 }

public enum OnCrownChangedValue { NoCrown = 0, HasCrown = 1 }

/// <summary>What a figure reports to wear.</summary>
public enum OutfitValue
{
    /// <summary>Nothing, or not told yet.</summary>
    NoOutfit = 0,
    NormalOutfit = 1,
    RotorOutfit = 2,
    FoxOutfit = 3,
    EmberOutfit = 4,
    BuilderOutfit = 5,
    PolarOutfit = 6,
    QuovalOutfit = 7,
    VarnoOutfit = 8,
    HoneyOutfit = 9,
    PondOutfit = 10,
    CleanerOutfit = 11,
    UnknownOutfit = 12,
    LirraOutfit = 13,
    LirraFoxOutfit = 14,
    FrostOutfit = 15,
}

/// <summary>A tag that a figure has scanned. Only the portals have names; the others are numbers.</summary>
public enum TagId
{
    NOT_A_TAG = -1,
    SpecialPortalDash30 = 130,
    SpecialPortalSpeedRun = 147,
    SpecialPortalCannon = 151,
    StartPortalVarno = 175,
    StartPortalPelto = 184,
    StartPortalDuskhall = 266,
    StartPortalLirra = 333,
    SpecialPortalLirraFort = 334,
}
