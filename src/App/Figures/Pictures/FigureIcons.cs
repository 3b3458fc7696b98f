namespace App.Figures.Pictures;

/// <summary>Line icons for figures, as paths on a grid of 48.</summary>
internal static class FigureIcons
{
    public const string Connect =
        "M12 24 H18 A6 6 0 0 1 24 30 V36 A6 6 0 0 1 18 42 H12 A6 6 0 0 1 6 36 V30 A6 6 0 0 1 12 24 Z M16 15 A17 17 0 0 1 33 32 "
        + "M16 6 A26 26 0 0 1 42 32",
        Friends = "M25 16 A7 7 0 1 1 24.9 15.9 M6 39 C6 31 10 28 18 28 C26 28 30 31 30 39 M31 9.5 A7 7 0 0 1 31 22.5 "
            + "M36 28.5 C40 30 42 33 42 39";
}
