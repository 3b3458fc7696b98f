/*
 * Models a four-part revision that comes from text, from numbers or from four packed decimal
 * bytes, and goes back to text or bytes. All constructors fill both the text and the numbers, and
 * the two serve different purposes: equality and hash code use the text, while ordering uses the
 * numbers. Compare is the core of the ordering; CompareTo stops at the bug fix, and the operators
 * go down to the build number.
 */
using System.Buffers.Binary;
using System.Globalization;
using Foundation.Logging;

namespace DeviceSdk.Messages;

/// <summary>How deep a comparison of revisions goes.</summary>
public enum ZEKORevisionLevel
{
    /// <summary>
    /// Compare tests these with &gt;=, so they must stay in order from coarse to fine.
    /// </summary>
    Major,
    Minor,
    BugFix,
    BuildNumber,
}

/// <summary>
/// A four-part revision of firmware, hardware or software. Two revisions are equal when their texts are, so that
/// "1.2.3.4" and "1.2.03.0004" differ although they compare as the same.
/// </summary>
public sealed class ZEKORevision : IComparable<ZEKORevision>, IEquatable<ZEKORevision>
{
    /// <summary>
    /// Stays above Empty: static fields are initialised in textual order, and Empty runs a
    /// constructor that may log.
    /// </summary>
    private static readonly ILog log = LogManager.GetLogger<ZEKORevision>();

    public static readonly ZEKORevision Empty = new(null);

    public ZEKORevision(int major, int minor, int bugFix, int build)
    {
        MajorVersion = major;
        MinorVersion = minor;
        BugFixVersion = bugFix;
        BuildNumber = build;
        // Pads as in 1, 2, 3, 4 to "1.2.03.0004". Four zeros give "0.0.00.0000", which does not
        // equal Empty.
        RevisionString = string.Create(CultureInfo.InvariantCulture, $"{major}.{minor}.{bugFix:D2}.{build:D4}");
    }

    public ZEKORevision(string? text)
    {
        IsEmptyRevision = string.IsNullOrEmpty(text);
        RevisionString = IsEmptyRevision ? "0.0.0.0" : text!;

        var parts = RevisionString.Split('.');
        if (parts.Length != 4) throw new FormatException($"RevisionString '{text}' does not have valid format");
        Span<int> numbers = stackalloc int[4];
        for (var i = 0; i < 4; i++)
        {
            // Stops at the first bad part: "1.2.x.4" keeps 1 and 2, the third number becomes 0 and
            // the 4 is not read. RevisionString keeps the full text.
            if (int.TryParse(parts[i], CultureInfo.InvariantCulture, out numbers[i])) continue;
            log.Error($"RevisionString '{text}' could not be parsed");
            break;
        }
        MajorVersion = numbers[0];
        MinorVersion = numbers[1];
        BugFixVersion = numbers[2];
        BuildNumber = numbers[3];
    }

    public string RevisionString { get; }
    public int MajorVersion { get; }
    public int MinorVersion { get; }
    public int BugFixVersion { get; }
    public int BuildNumber { get; }
    public bool IsEmptyRevision { get; }

    public static bool IsNullOrEmpty(ZEKORevision? revision) => revision is null or { IsEmptyRevision: true };

    /// <summary>Reads build number (two bytes), bug fix, and major and minor in one byte, all in decimal digits. What is cut off
    /// is 0.</summary>
    public static ZEKORevision parse(ReadOnlySpan<byte> bytes)
    {
        var build = bytes.Length < 2 ? 0 : BCDDecode(BinaryPrimitives.ReadUInt16LittleEndian(bytes));
        var bugFix = bytes.Length < 3 ? 0 : BCDDecode(bytes[2]);
        // The bytes 34 12 05 21 give 2.1.05.1234. A hex digit from A to F makes BCDDecode throw,
        // but major and minor do not pass through it.
        return bytes.Length < 4 ? new(0, 0, bugFix, build) : new(bytes[3] >> 4, bytes[3] & 0x0F, bugFix, build);
    }

    /// <summary>
    /// Reverses parse if major and minor have one digit each, the bug fix at most two and the build
    /// number at most four.
    /// </summary>
    public byte[] unparse()
    {
        var bytes = new byte[4];
        BinaryPrimitives.WriteUInt16LittleEndian(bytes, (ushort)BCDEncode(BuildNumber));
        bytes[2] = (byte)BCDEncode(BugFixVersion);
        bytes[3] = (byte)(BCDEncode(MinorVersion) | BCDEncode(MajorVersion) << 4);
        return bytes;
    }

    /// <summary>0x1234 becomes 1234.</summary>
    public static int BCDDecode(int value) => int.Parse(value.ToString("x"), CultureInfo.InvariantCulture);

    /// <summary>1234 becomes 0x1234.</summary>
    public static int BCDEncode(int value) => Convert.ToInt32(value.ToString(CultureInfo.InvariantCulture), 16);

    /// <summary>
    /// A finer part counts only while the coarser ones tie. 1.2.03.0004 and 1.2.03.0009 tie at
    /// BugFix, but at BuildNumber the first is lower. Null sorts before any revision.
    /// </summary>
    public int Compare(ZEKORevisionLevel level, ZEKORevision? other)
    {
        if (other is null) return 1;
        var order = MajorVersion.CompareTo(other.MajorVersion);
        if (order == 0 && level >= ZEKORevisionLevel.Minor) order = MinorVersion.CompareTo(other.MinorVersion);
        if (order == 0 && level >= ZEKORevisionLevel.BugFix) order = BugFixVersion.CompareTo(other.BugFixVersion);
        if (order == 0 && level >= ZEKORevisionLevel.BuildNumber) order = BuildNumber.CompareTo(other.BuildNumber);
        return order;
    }

    /// <summary>The build number does not count here; it does for the operators.</summary>
    public int CompareTo(ZEKORevision? other) => Compare(ZEKORevisionLevel.BugFix, other);

    /// <summary>
    /// Null is the lowest value and equals itself: with a null and b set, the lifted comparison of
    /// null with 0 is false.
    /// </summary>
    public static bool operator >=(ZEKORevision? a, ZEKORevision? b) =>
        b is null || a?.Compare(ZEKORevisionLevel.BuildNumber, b) >= 0;

    public static bool operator <=(ZEKORevision? a, ZEKORevision? b) =>
        a is null || b is not null && a.Compare(ZEKORevisionLevel.BuildNumber, b) <= 0;

    /// <summary>
    /// CompareTo can return 0 for revisions that are unequal here, so a sorted set and a hash set
    /// may keep different entries.
    /// </summary>
    public bool Equals(ZEKORevision? other) => other?.RevisionString == RevisionString;
    public override bool Equals(object? other) => Equals(other as ZEKORevision);
    public override int GetHashCode() => RevisionString.GetHashCode();
    public override string ToString() => RevisionString;
}
