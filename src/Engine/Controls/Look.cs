using Engine.Maths;

namespace Engine.Controls;

/// <summary>The house colours and measures that controls start with.</summary>
public static class Look
{
    public static readonly Color Blue = Color.Hex("0070B4"), BrightBlue = Color.Hex("1E5AAB"), DarkBlue = Color.Hex("004D7E"),
        TovanBlue = Color.Hex("00A2D9"), PaleBlue = Color.Hex("B9DDF4"), Green = Color.Hex("009344"), DarkGreen = Color.Hex("00682E"),
        PaleGreen = Color.Hex("BFDEC4"), Red = Color.Hex("EA3021"), DarkRed = Color.Hex("9E110D"), Orange = Color.Hex("F27524"),
        Yellow = Color.Hex("FFD237"), DarkYellow = Color.Hex("F0B730"), YellowLip = Color.Hex("E09A1A"), WhiteLip = Color.Hex("7FB2D3"),
        Purple = Color.Hex("471D95"), Progress = Color.Hex("EF9F00"), Night = Color.Hex("00273F"),
        Text = Color.Hex("333333"), Idle = Color.Hex("7C7C7C"), Divider = Color.Hex("D3D3D3"), Track = Color.Hex("E4E4E4"),
        Inset = Color.Hex("F5F5F5"), White = Color.White;

    public static readonly Color Shadow = DarkBlue.WithOpacity(0.16f), Scrim = Night.WithOpacity(0.6f);
}
