/*
 * Converts bit masks into bit numbers and hex text into bytes, without any state.
 */
namespace DeviceSdk.Messages;

public static class ProtocolUtils
{
    /// <summary>The numbers of the set bits, lowest first.</summary>
    public static List<int> IntegerListFromBitSet(uint bitSet) => [.. Enumerable.Range(0, 32).Where(bit => (bitSet >> bit & 1) != 0)];
    /// <summary>
    /// 0b1010 gives 1 and 3; 0 gives an empty array.
    /// </summary>
    public static int[] IntegerArrayFromBitSet(uint bitSet) => [.. IntegerListFromBitSet(bitSet)];

    /// <summary>Two digits a byte, with zero bytes before and behind.</summary>
    public static byte[] HexstringToByteArray(string hex, int prepad = 0, int postpad = 0)
    {
        if (hex.Length % 2 != 0) throw new ArgumentException("The hexstring must have an even number of digits");
        var bytes = new byte[prepad + hex.Length / 2 + postpad];
        // "0A1F" with prepad 1 and postpad 2 gives 00 0A 1F 00 00; empty text leaves just the
        // padding.
        for (var i = 0; i < hex.Length; i += 2) bytes[prepad + i / 2] = (byte)(GetHexVal(hex[i]) << 4 | GetHexVal(hex[i + 1]));
        return bytes;
    }

    /// <summary>
    /// Takes both cases of letters. Checking first makes a bad digit an ArgumentException, as an
    /// odd length is.
    /// </summary>
    public static int GetHexVal(char digit) =>
        char.IsAsciiHexDigit(digit) ? Convert.ToInt32(digit.ToString(), 16) : throw new ArgumentException($"Bad hex character: '{digit}'");
}
