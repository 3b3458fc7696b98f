namespace App.Play;

/// <summary>The start tag with which a level began.</summary>
public enum PlayPortalType { RodivEvev = 0, YellowPortal = 1, SpeedRun = 2, Cannon = 3, Duskhall = 4, LirraFort = 5 }
