namespace UiTools.Display;

/// <summary>In pixels, and in pictures a second.</summary>
public readonly record struct Resolution(int Width, int Height, float RefreshRate);
