namespace AssetPacks;

/// <summary>The version of an asset pack or a game engine. Figures and files pack it into 32 bits: 4, 4, 8 and 16.</summary>
public sealed record VersionModel(int Major, int Minor, int Fix, int Build) : IComparable<VersionModel>
{
    public static VersionModel FromUInt32(uint v) => new((int)(v >> 28), (int)(v >> 24 & 0xF), (int)(v >> 16 & 0xFF), (int)(v & 0xFFFF));
    public static VersionModel FromUInt16(ushort v) => new(0, 0, 0, v);

    public uint ToUInt32() => (uint)Major << 28 | (uint)Minor << 24 & 0x0FFFFFFF | (uint)Fix << 16 & 0x00FFFFFF | (uint)Build & 0xFFFF;

    /// <summary>The difference of the first part that differs.</summary>
    public int CompareTo(VersionModel? other)
    {
        if (other is null) return 1;
        if (Major != other.Major) return Major - other.Major;
        if (Minor != other.Minor) return Minor - other.Minor;
        return Fix != other.Fix ? Fix - other.Fix : Build - other.Build;
    }

    // A missing version is below every other, and every other below it.
    public static bool operator >(VersionModel? a, VersionModel? b) => a is not null && b is not null && a.CompareTo(b) > 0;
    public static bool operator <(VersionModel? a, VersionModel? b) => a != b && !(a > b);
    public static bool operator >=(VersionModel? a, VersionModel? b) => a > b || a == b;
    public static bool operator <=(VersionModel? a, VersionModel? b) => a < b || a == b;

    public override string ToString() => $"{Major}.{Minor}.{Fix}.{Build}";
    public string ToShortString(bool useDashes) => useDashes ? $"{Major}-{Minor}-{Fix}-{Build}" : ToString();
}
