namespace App.Counts;

public enum LevelPlayCompletionType { Finished = 0, TimedOut = 1, Disconnected = 2 }
