using Foundation.Logging;
using Foundation.Settings;

namespace AssetPacks;

/// <summary>The fixed parts of an image.</summary>
public static class OadUtils
{
    /// <summary>Time stamp, signer and signature.</summary>
    public const int SignatureLength = 4 + 8 + 64;

    private static readonly ILog log = LogManager.GetLogger(typeof(OadUtils));

    /// <summary>
    /// Real figures accept only what their owner has entered in the settings as "assetPackSignature", in hexadecimal
    /// digits; simulated ones take it empty.
    /// </summary>
    public static byte[] SecuritySegment => [0x03, 0xFE, 0xFF, 0xFF, 0x55, 0x00, 0x00, 0x00, 0x01, .. Signature()];

    /// <summary>Its length is filled in later.</summary>
    public static ReadOnlySpan<byte> ContiguousSegmentHeader => [0x01, 0xFE, 0xFF, 0xFF, 0, 0, 0, 0, 0, 0, 0, 0];

    public static uint ComputeCRC(byte[] buffer, int startIndex) => new Crc32().Get(buffer, startIndex, -1);

    private static byte[] Signature()
    {
        if (OwnerSettings.Text("assetPackSignature") is not { } entered) return new byte[SignatureLength];
        try
        {
            if (Convert.FromHexString(entered) is { Length: SignatureLength } signature) return signature;
        }
        catch (FormatException) { }
        log.Error($"The asset packs' signature in the settings is not made of {SignatureLength} bytes"); // never what it is
        return new byte[SignatureLength];
    }

    public static class MainHeader
    {
        public static ReadOnlySpan<byte> OadImageIdBytes => "CC26x2R1"u8;

        /// <summary>From the checksum on; checksum, kind of figure, length and end address are filled in later.</summary>
        internal static ReadOnlySpan<byte> Rest =>
        [
            0, 0, 0, 0, // checksum
            0x03, 0x01, // versions of the boot manager and of this header
            0xFE, 0xFF, // for Bluetooth LE only
            0xFF, 0xFF, 0x00, 0x00, // copy status, checksum status, kind of figure, number
            0xFF, 0xFF, 0xFF, 0xFF,
            0, 0, 0, 0, // length
            0x90, 0x00, 0x00, 0x00, // program entry
            (byte)'0', (byte)'0', (byte)'0', (byte)'1',
            0, 0, 0, 0, // end address
            0x2C, 0x00, // length of this header
            0xFF, 0xFF,
        ];
    }
}
