using DeviceSdk.Devices;
using DeviceSdk.Figures;

namespace FigureSimulator.Figures;

/// <summary>What the figures of one kind have in common.</summary>
/// <param name="TovanId">Marks the asset packs that are made for this kind.</param>
/// <param name="AssetPack">The version that it leaves the factory with.</param>
public sealed record FigureKind(string Name, DeviceType Type, byte TovanId, OutfitValue Everyday, TagId StartPortal, uint AssetPack)
{
    public static readonly FigureKind Pelto = new("Pelto", DeviceType.Hub67, 0x11, OutfitValue.NormalOutfit, TagId.StartPortalPelto,
        Packed(10, 0, 3, 220));
    public static readonly FigureKind Varno = new("Varno", DeviceType.Hub68, 0x13, OutfitValue.VarnoOutfit, TagId.StartPortalVarno,
        Packed(10, 0, 3, 233));
    public static readonly FigureKind Lirra = new("Lirra", DeviceType.Hub69, 0x14, OutfitValue.LirraOutfit, TagId.StartPortalLirra,
        Packed(10, 0, 3, 18));

    private static uint Packed(uint major, uint minor, uint fix, uint build) => major << 28 | minor << 24 | fix << 16 | build;
}

public static class Costumes
{
    public static string Word(this OutfitValue costume) => costume.ToString().Replace("Outfit", "", StringComparison.Ordinal);
}
