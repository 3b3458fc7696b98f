namespace Sets.Pictures;

/// <summary>
/// Draws the cards from which a builder chooses at the end of a path: one for each way to go on, in front of the set's own scenery.
/// </summary>
internal static class ChoicePictures
{
    private const int Width = 290, Height = 560, Fineness = 2;

    /// <summary>The colours of the upper and lower sky, and of the ground.</summary>
    private static readonly (string Sky, string Horizon, string Ground)[] looks =
        [("#8FCBEF", "#CDE8F8", "#7CC48D"), ("#FFD98A", "#FFF1D2", "#F2B04A"), ("#CDB8F0", "#EFE6FB", "#A98BE0"),
            ("#F7B7CE", "#FDE9F0", "#E5739B")];

    public static string NameOf(SetFolder folder, int option) => $"{folder.Number}_choice_{option + 1}.png";
    public static string BackgroundOf(SetFolder folder) => $"{folder.Number}_choice.png";

    public static void Write(SetFolder folder, BuildingSet set)
    {
        const int wide = 1280, high = 800;
        folder.Write(BackgroundOf(folder), SvgFile.Picture(wide, high, Svg(wide, high, Scenery(folder, wide, high))));
        foreach (var (index, model) in Models(set).Index())
            folder.Write(NameOf(folder, index),
                SvgFile.Picture(Width * Fineness, Height * Fineness, Card(looks[index % looks.Length], model), Fineness));
    }

    /// <summary>Draws everything that can be chosen side by side.</summary>
    public static void WriteTogether(SetFolder folder, BuildingSet set, string name)
    {
        const int wide = 960, high = 540;
        var models = Models(set).ToList();
        var room = (float)wide / models.Count;
        var text = Scenery(folder, wide, high);
        foreach (var (i, model) in models.Index())
        {
            var middle = room * (i + 0.5f);
            text += $"<ellipse cx=\"{Paper.Number(middle)}\" cy=\"430\" rx=\"132\" ry=\"58\" fill=\"#00273F\" opacity=\"0.3\"/>"
                + $"<ellipse cx=\"{Paper.Number(middle)}\" cy=\"418\" rx=\"132\" ry=\"58\" fill=\"#99D1A6\"/>"
                + model.Within(new(middle - 90, 130), new(180, 312));
        }
        folder.Write(name, SvgFile.Picture(wide, high, Svg(wide, high, text)));
    }

    private static string Scenery(SetFolder folder, int wide, int high) =>
        SvgFile.Placed($"Scenery-{folder.Biome}", new(0, high - 120 * wide / 160f), new(wide / 160f, 0), new(0, wide / 160f));

    /// <summary>What each choice adds to the first instruction.</summary>
    private static IEnumerable<Drawing> Models(BuildingSet set)
    {
        var known = set.Instructions[0].Root.AllPieces.ToHashSet();
        return set.Options.Select(option => ModelPicture.Draw(set.Instructions.First(made => made.Id == option).Root.AllPieces
            .Where(piece => !known.Contains(piece)), Width * Fineness));
    }

    private static string Card((string Sky, string Horizon, string Ground) look, Drawing model) => Svg(Width, Height, $"""
        <defs><linearGradient id="sky" x1="0" y1="0" x2="0" y2="1">
          <stop offset="0" stop-color="{look.Sky}"/><stop offset="1" stop-color="{look.Horizon}"/></linearGradient></defs>
        <rect width="{Width}" height="{Height}" fill="url(#sky)"/>
        <g fill="#FFFFFF" opacity="0.9" transform="translate(30 48)">
          <rect y="14" width="84" height="24" rx="12"/><circle cx="32" cy="18" r="16"/><circle cx="54" cy="20" r="12"/></g>
        <path d="M0 300c80-44 200-44 290-6v266H0z" fill="{look.Ground}" opacity="0.45"/>
        <path d="M0 372c90-30 190-20 290 14v174H0z" fill="{look.Ground}"/>
        <ellipse cx="145" cy="424" rx="126" ry="62" fill="#00273F" opacity="0.3"/>
        <ellipse cx="145" cy="410" rx="126" ry="62" fill="{look.Ground}"/>
        <ellipse cx="145" cy="410" rx="126" ry="62" fill="#FFFFFF" opacity="0.25"/>
        {model.Within(new(50, 130), new(190, 312))}
        """);

    private static string Svg(int width, int height,
        string drawing) =>
        $"<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"{width}\" height=\"{height}\" " +
            $"viewBox=\"0 0 {width} {height}\">\n{drawing}</svg>\n";
}
