using System.Globalization;
using System.Text.RegularExpressions;
using AssetPacks;

namespace App.Figures;

/// <summary>What the app knows of a kind of figure without asking one.</summary>
/// <param name="AssetPackPath">The packaged file with all that was ever put on figures of this kind.</param>
/// <param name="ByteId">Marks what is meant for this kind in an asset pack.</param>
/// <param name="SystemDeviceNumber">By which the device is known; also the number of its <see cref="FigureType"/>.</param>
public sealed partial record FigureConstants(int SystemDeviceNumber, byte ByteId, string AssetPackPath, FigureLabels FigureLabels)
{
    /// <summary>An older pack cannot be brought up to date piece by piece.</summary>
    public static readonly VersionModel FullAssetPackUpgradeCutoff = new(6, 0, 0, 1);

    public static readonly FigureConstants
        Pelto = Of(FigureType.Pelto, 0x11, "AssetPack/Pelto/Pelto_AssetPack-10-0-3-220.bin"),
        Varno = Of(FigureType.Varno, 0x13, "AssetPack/Varno/Varno_AssetPack-10-0-3-233.bin"),
        Lirra = Of(FigureType.Lirra, 0x14, "AssetPack/Lirra/Lirra_AssetPack-10-0-3-18.bin");

    public static readonly IReadOnlyList<FigureConstants> FigureConstantsCollection = [Pelto, Varno, Lirra];

    /// <summary>Of the packaged file.</summary>
    public VersionModel AssetPackVersion { get; } = GetVersionFromAssetPackPath(AssetPackPath);

    public static FigureConstants GetFigureConstants(int systemDeviceNumber) =>
        FigureConstantsCollection.First(kind => kind.SystemDeviceNumber == systemDeviceNumber);

    public static bool IsSystemDeviceNumberSupported(int systemDeviceNumber) =>
        FigureConstantsCollection.Any(kind => kind.SystemDeviceNumber == systemDeviceNumber);

    public static VersionModel GetVersionFromAssetPackPath(string path)
    {
        var found = VersionInName().Match(path);
        if (!found.Success) throw new InvalidOperationException("Version number not found in the asset pack path.");
        int[] parts = [.. found.Value.Split('-').Select(static part => int.Parse(part, CultureInfo.InvariantCulture))];
        return new(parts[0], parts[1], parts[2], parts[3]);
    }

    private static FigureConstants Of(FigureType type, byte byteId, string assetPackPath) =>
        new((int)type, byteId, assetPackPath, FigureLabelGetter.GetFigureLabels(type));

    [GeneratedRegex(@"(\d+-\d+-\d+-\d+)(?=\.bin$)", RegexOptions.CultureInvariant)]
    private static partial Regex VersionInName();
}
