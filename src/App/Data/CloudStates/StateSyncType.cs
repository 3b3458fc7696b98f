namespace App.Data.CloudStates;

public enum StateSyncType { Any = 0, Coins = 1, RacingStats = 2, Training = 3, Favorite = 4, DigitalCollection = 5 }
