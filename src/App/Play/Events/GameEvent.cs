namespace App.Play.Events;

/// <summary>What a figure can meet while it plays. Saved creations hold the numbers; those without a name here are as good.</summary>
public enum GameEvent
{
    Invalid = -1,
    ColorBlue = 3,
    ColorGreen = 4,
    ColorYellow = 5,
    ColorNone = 6,
    ItemsCoinTag = 48,
    AppGameModeCoins = 59,
    ColorPurple = 60,
    ItemsCustomizableBlock1 = 74,
    ItemsCustomizableBlock2 = 75,
    ItemsCustomizableTimeBlock = 78,
    PlatformRotateKey = 82,
    PlatformGearCloud = 83,
    PlatformBalancePlatform = 84,
    PlatformCloudSpinner = 87,
    PlatformCaptainsWheel = 90,
    ColorTan = 106,
    ColorRed = 156,
    CoinRewardsLevelScore = 180,
}
