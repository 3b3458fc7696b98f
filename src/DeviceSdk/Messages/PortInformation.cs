using System.Buffers.Binary;

namespace DeviceSdk.Messages;

public enum PortInformationType
{
    VALUE = 0,
    MODE_INFO = 1,
    ALLOWED_MODE_COMBINATIONS = 2,
}

[Flags]
public enum ServiceCapabilities
{
    Output = 1,
    Input = 2,
    Combinable = 4,
    Synchronizable = 8,
}

/// <summary>Asks what a port offers as a whole. A request for its value is answered with a port value.</summary>
public sealed class MessagePortInformationRequest(uint hubID, uint portID, PortInformationType information)
    : MessagePortMetadataRelated(hubID, ZekoMessageType.PORT_INFORMATION_REQUEST, portID)
{
    public readonly PortInformationType information = information;

    public static MessagePortInformationRequest parse(ref PacketReader reader, byte hubID, byte portID) =>
        new(hubID, portID, (PortInformationType)reader.Byte());

    protected override void unparse(ref PacketWriter writer, int totalLength)
    {
        base.unparse(ref writer, totalLength);
        writer.Byte((int)information);
    }

    public override void visitWith<T>(MessagePortMetadataRelated_Visitor<T> visitor, T arg) =>
        visitor.handle_MessagePortInformationRequest(this, arg);
}

public abstract class MessagePortInformation(uint hubID, uint portID, PortInformationType informationType)
    : MessagePortMetadataRelated(hubID, ZekoMessageType.PORT_INFORMATION, portID)
{
    public readonly PortInformationType informationType = informationType;

    public static MessagePortInformation parse(ref PacketReader reader, byte hubID, byte portID) =>
        (PortInformationType)reader.Byte() switch
        {
            PortInformationType.MODE_INFO => MessagePortInformationModeInfo.parse(ref reader, hubID, portID),
            PortInformationType.ALLOWED_MODE_COMBINATIONS => MessagePortInformationAllowedCombinations.parse(ref reader, hubID, portID),
            var other => throw new ArgumentException($"Invalid value of informationType: {other}"),
        };

    protected override void unparse(ref PacketWriter writer, int totalLength)
    {
        base.unparse(ref writer, totalLength);
        writer.Byte((int)informationType);
    }

    public override void visitWith<T>(MessagePortMetadataRelated_Visitor<T> visitor, T arg) =>
        visitor.handle_MessagePortInformation(this, arg);
    public abstract void visitWith<T>(MessagePortInformation_Visitor<T> visitor, T arg);
}

/// <summary>The port's capabilities (<see cref="ServiceCapabilities"/>) and its modes; bit n of a mask is mode n.</summary>
public sealed class MessagePortInformationModeInfo(
    uint hubID, uint portID, uint capabilities, uint modeCount, uint inputModes, uint outputModes)
    : MessagePortInformation(hubID, portID, PortInformationType.MODE_INFO)
{
    public readonly byte capabilities = (byte)capabilities;
    public readonly byte modeCount = (byte)modeCount;
    public readonly ushort inputModes = (ushort)inputModes;
    public readonly ushort outputModes = (ushort)outputModes;

    public static new MessagePortInformationModeInfo parse(ref PacketReader reader, byte hubID, byte portID) =>
        new(hubID, portID, reader.Byte(), reader.Byte(), reader.UInt16(), reader.UInt16());

    protected override void unparse(ref PacketWriter writer, int totalLength)
    {
        base.unparse(ref writer, totalLength);
        writer.Byte(capabilities);
        writer.Byte(modeCount);
        writer.UInt16(inputModes);
        writer.UInt16(outputModes);
    }

    public override void visitWith<T>(MessagePortInformation_Visitor<T> visitor, T arg) =>
        visitor.handle_MessagePortInformationModeInfo(this, arg);
}

/// <summary>Which modes can be reported together: one 16-bit mask of modes after the other.</summary>
public sealed class MessagePortInformationAllowedCombinations(uint hubID, uint portID, byte[] allowedCombinations)
    : MessagePortInformation(hubID, portID, PortInformationType.ALLOWED_MODE_COMBINATIONS)
{
    public readonly byte[] allowedCombinations = allowedCombinations;

    public static new MessagePortInformationAllowedCombinations parse(ref PacketReader reader, byte hubID, byte portID) =>
        new(hubID, portID, reader.parseRest());

    protected override void unparse(ref PacketWriter writer, int totalLength)
    {
        base.unparse(ref writer, totalLength);
        writer.Bytes(allowedCombinations);
    }

    public override void visitWith<T>(MessagePortInformation_Visitor<T> visitor, T arg) =>
        visitor.handle_MessagePortInformationAllowedCombinations(this, arg);

    public uint[] ParseAllowedCombinationMasks()
    {
        if (allowedCombinations.Length % 2 != 0) throw new ArgumentException("The last mode combination is cut short.");
        var masks = new uint[allowedCombinations.Length / 2];
        for (var i = 0; i < masks.Length; i++) masks[i] = BinaryPrimitives.ReadUInt16LittleEndian(allowedCombinations.AsSpan(2 * i));
        return masks;
    }

    public int[][] ParseAllowedCombinations() => [.. ParseAllowedCombinationMasks().Select(ProtocolUtils.IntegerArrayFromBitSet)];
}
