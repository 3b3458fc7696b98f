namespace InstructionsPlatform.Settings;

/// <summary>The states of the parts panel.</summary>
public enum ElementOverviewState { Collapsed, Open, Fullscreen, Hidden }
