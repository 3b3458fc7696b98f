namespace FigureSimulator.Radio;

/// <summary>One text between the app and the Bluetooth module.</summary>
public readonly record struct ModuleText(bool FromApp, string Text);
