using DeviceSdk.Devices;

namespace FigureSimulator.Figures;

/// <summary>What the figures of one kind have in common.</summary>
/// <param name="TovanId">Marks the asset packs that are made for this kind.</param>
/// <param name="AssetPack">The version that it leaves the factory with.</param>
public sealed record FigureKind(string Name, DeviceType Type, byte TovanId, Costume Everyday, Tag StartPortal, uint AssetPack)
{
    public static readonly FigureKind Pelto = new("Pelto", DeviceType.Hub67, 0x11, Costume.Normal, Tag.StartPortalPelto, Packed(10, 0, 3, 220));
    public static readonly FigureKind Varno = new("Varno", DeviceType.Hub68, 0x13, Costume.Varno, Tag.StartPortalVarno, Packed(10, 0, 3, 233));
    public static readonly FigureKind Lirra = new("Lirra", DeviceType.Hub69, 0x14, Costume.Lirra, Tag.StartPortalLirra, Packed(10, 0, 3, 18));

    private static uint Packed(uint major, uint minor, uint fix, uint build) => major << 28 | minor << 24 | fix << 16 | build;
}

/// <summary>What a figure can wear, by the number that it reports.</summary>
public enum Costume : short
{
    None = 0,
    Normal = 1,
    Rotor = 2,
    Fox = 3,
    Ember = 4,
    Builder = 5,
    Polar = 6,
    Quoval = 7,
    Varno = 8,
    Honey = 9,
    Pond = 10,
    Cleaner = 11,
    Unknown = 12,
    Lirra = 13,
    LirraFox = 14,
    Frost = 15,
}

/// <summary>Tags that a figure can be held over, by the number that it reports.</summary>
public enum Tag : short
{
    None = -1,
    PortalDash30 = 130,
    PortalSpeedRun = 147,
    PortalCannon = 151,
    StartPortalVarno = 175,
    StartPortalPelto = 184,
    StartPortalDuskhall = 266,
    StartPortalLirra = 333,
    PortalLirraFort = 334,
}

/// <summary>Blocks whose effect the child chooses.</summary>
public enum ChoiceBlock : byte
{
    One = 1,
    Two = 2,
    Time = 3,
}
