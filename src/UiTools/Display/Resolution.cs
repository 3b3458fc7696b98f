namespace UiTools.Display;

/// <summary>A size in pixels and a refresh rate in frames per second.</summary>
public readonly record struct Resolution(int Width, int Height, float RefreshRate);
