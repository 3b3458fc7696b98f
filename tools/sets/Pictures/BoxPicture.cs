namespace Sets.Pictures;

/// <summary>Draws the box that a set comes in, with its biome on the front.</summary>
internal static class BoxPicture
{
    // On the home field, the lid must stand out from the land behind it, and from the sky on the box's front.
    private static readonly Dictionary<string, (string Lid, string Side)> biomes = new()
    {
        ["Grass"] = ("009344", "009344"),
        ["Ice"] = ("4AA2D3", "6DB9E3"),
        ["Underwater"] = ("005E95", "005E95"),
        ["Jungle"] = ("00682E", "00682E"),
        ["Lava"] = ("6B1210", "2E2326"), ["Sky"] = ("00A2D9", "00A2D9"), ["Haunted"] = ("3A1C82", "1D0B48"),
    };

    public static string Draw(string biome, Drawing model, Drawing? figure)
    {
        var (lid, side) = biomes[biome];
        var front = figure is null ? model.Within(new(20, 36), new(160, 122))
            : model.Within(new(12, 36), new(110, 120)) + figure.Within(new(108, 72), new(80, 84));
        return $"""
            <svg xmlns="http://www.w3.org/2000/svg" width="220" height="168" viewBox="0 0 220 168">
            <path d="M8 28v-2L30 8h184l-22 20z" fill="#{Paper.Mix(lid, 255, 0.35f)}"/>
            <path d="M190 26h2L214 8v138l-22 18h-2z" fill="#{Paper.Mix(side, 0, 0.3f)}"/>
            <clipPath id="front"><rect x="8" y="26" width="184" height="138"/></clipPath>
            <g clip-path="url(#front)">
            {SvgFile.Placed($"Scenery-{biome}", new(8, 26), new(1.15f, 0), new(0, 1.15f))}</g>
            {front}
            </svg>

            """;
    }
}
