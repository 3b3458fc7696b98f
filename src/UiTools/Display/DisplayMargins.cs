namespace UiTools.Display;

/// <summary>Distances from the four edges of the display.</summary>
public readonly record struct DisplayMargins(float Top, float Left, float Right, float Bottom)
{
    public static DisplayMargins operator +(DisplayMargins a, DisplayMargins b) =>
        new(a.Top + b.Top, a.Left + b.Left, a.Right + b.Right, a.Bottom + b.Bottom);
    public static DisplayMargins operator -(DisplayMargins a, DisplayMargins b) =>
        new(a.Top - b.Top, a.Left - b.Left, a.Right - b.Right, a.Bottom - b.Bottom);
    public static DisplayMargins operator *(DisplayMargins a, float factor) =>
        new(a.Top * factor, a.Left * factor, a.Right * factor, a.Bottom * factor);
    public static DisplayMargins operator /(DisplayMargins a, float factor) =>
        new(a.Top / factor, a.Left / factor, a.Right / factor, a.Bottom / factor);

    public override string ToString() => $"(top:{Top}, left:{Left}, right:{Right}, bottom:{Bottom})";
}
