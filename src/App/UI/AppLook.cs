using App.Utility;
using Engine.Controls;
using Engine.Maths;

namespace App.UI;

/// <summary>Gives all controls the app's colours, also those of the projects below it.</summary>
internal sealed class AppLook : Look
{
    public AppLook()
    {
        Ink = ColorLibrary.AlmostBlack;
        Faint = ColorLibrary.Grey;
        Off = ColorLibrary.MidGrey;
        Line = ColorLibrary.LightGrey;
        Track = ColorLibrary.Silver;
        Inset = ColorLibrary.AlmostWhite;
        (Accent, AccentLip) = (ColorLibrary.Blue, ColorLibrary.DarkBlue);
        (Main, MainLip) = (ColorLibrary.Yellow, ColorLibrary.YellowLip);
        (Danger, DangerLip) = (ColorLibrary.Red, ColorLibrary.DarkRed);
        (Good, GoodLip) = (ColorLibrary.Green, ColorLibrary.DarkGreen);
        (WhiteLip, Focus, Choice) = (ColorLibrary.WhiteLip, ColorLibrary.BrightBlue, ColorLibrary.PaleBlue);
        (Night, Shadow, Scrim) = (ColorLibrary.Night, ColorLibrary.Shadow, ColorLibrary.Scrim);
        Names = new Dictionary<string, Color>(StringComparer.OrdinalIgnoreCase)
        {
            ["white"] = ColorLibrary.White,
            ["black"] = ColorLibrary.Black,
            ["red"] = ColorLibrary.Red,
            ["green"] = ColorLibrary.Green,
            ["blue"] = ColorLibrary.Blue,
            ["yellow"] = ColorLibrary.Yellow,
            ["orange"] = ColorLibrary.Orange,
            ["purple"] = ColorLibrary.Purple,
            ["grey"] = ColorLibrary.Grey,
            ["gray"] = ColorLibrary.Grey,
        };
    }
}
