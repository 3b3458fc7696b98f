using System.Buffers.Binary;
using AssetPacks;

namespace FigureSimulator.Figures;

/// <summary>How a figure reads what an asset-pack image tells it to do.</summary>
internal static class PackOrders
{
    private const int SignatureOffset = 53, Offset = 141, HeaderLength = 12, LengthOffset = 8;

    /// <summary>Simulated figures trust only packs without a signature.</summary>
    public static bool IsTrusted(ReadOnlySpan<byte> image) =>
        image.Length >= Offset && image.Slice(SignatureOffset, OadUtils.SignatureLength).IndexOfAnyExcept((byte)0) < 0;

    /// <summary>The version that the orders lead to; null when they cannot be carried out.</summary>
    public static uint? VersionOf(ReadOnlySpan<byte> image)
    {
        uint? version = null;
        for (var rest = image[Offset..]; !rest.IsEmpty;)
        {
            if (!TryRead(rest, out var command, out var data)) return null;
            if (command == AssetUpdateCommand.Version && data.Length == sizeof(uint))
                version = BinaryPrimitives.ReadUInt32LittleEndian(data);
            else if (command is not (AssetUpdateCommand.Add or AssetUpdateCommand.Delete or AssetUpdateCommand.Format)) return null;
            rest = rest[(HeaderLength + data.Length)..];
        }
        return version;
    }

    /// <summary>The same as far as the first block tells it.</summary>
    public static uint? VersionIn(ReadOnlySpan<byte> firstBlock)
    {
        if (firstBlock.Length < Offset) return null;
        var orders = firstBlock[Offset..];
        if (TryRead(orders, out var command, out var data) && command == AssetUpdateCommand.Format
            && !TryRead(orders[HeaderLength..], out command, out data)) return null;
        return command == AssetUpdateCommand.Version && data.Length == sizeof(uint) ? BinaryPrimitives.ReadUInt32LittleEndian(data) : null;
    }

    private static bool TryRead(ReadOnlySpan<byte> orders, out AssetUpdateCommand command, out ReadOnlySpan<byte> data)
    {
        command = AssetUpdateCommand.Invalid;
        data = default;
        if (orders.Length < HeaderLength) return false;
        command = (AssetUpdateCommand)BinaryPrimitives.ReadUInt16LittleEndian(orders);
        var length = BinaryPrimitives.ReadUInt32LittleEndian(orders[LengthOffset..]);
        if (length > orders.Length - HeaderLength) return false;
        data = orders.Slice(HeaderLength, (int)length);
        return true;
    }
}
