using System.Globalization;
using System.Text.RegularExpressions;
using AssetPacks;

namespace App.Toys;

/// <summary>Constant data of one kind of figure.</summary>
/// <param name="AssetPackPath">The packaged file with all assets ever made for this kind of figure.</param>
/// <param name="ByteId">Marks the assets for this kind of figure in an asset pack.</param>
/// <param name="SystemDeviceNumber">The number that identifies the device; it is also the value of its <see cref="FigureType"/>.</param>
public sealed partial record FigureConstants(int SystemDeviceNumber, byte ByteId, string AssetPackPath, FigureLabels FigureLabels)
{
    /// <summary>Asset packs older than this version cannot be updated incrementally.</summary>
    public static readonly VersionModel FullAssetPackUpgradeCutoff = new(6, 0, 0, 1);

    public static readonly FigureConstants
        Pelto = Of(FigureType.Pelto, 0x11, "AssetPack/Pelto/Pelto_AssetPack-10-0-3-220.bin"),
        Varno = Of(FigureType.Varno, 0x13, "AssetPack/Varno/Varno_AssetPack-10-0-3-233.bin"),
        Lirra = Of(FigureType.Lirra, 0x14, "AssetPack/Lirra/Lirra_AssetPack-10-0-3-18.bin");

    public static readonly IReadOnlyList<FigureConstants> FigureConstantsCollection = [Pelto, Varno, Lirra];

    /// <summary>The version of the packaged file.</summary>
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
