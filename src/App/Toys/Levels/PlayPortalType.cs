namespace App.Toys.Levels;

/// <summary>The start tag that was scanned before the level.</summary>
public enum PlayPortalType { RodivEvev = 0, YellowPortal = 1, SpeedRun = 2, Cannon = 3, Duskhall = 4, LirraFort = 5 }
