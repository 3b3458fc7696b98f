namespace InstructionsPlatform.Agents;

/// <summary>How much of the full frame rate the screen gets.</summary>
public enum ScreenRefreshRate { Full, Half, Third }
