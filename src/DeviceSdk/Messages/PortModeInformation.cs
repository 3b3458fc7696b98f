/*
 * Turns the question about one mode of a port, and the seven kinds of answer to it, from bytes
 * into typed messages and back. When an answer is parsed, the kind byte alone picks the subclass
 * and decides what else is read. When a message is written, each unparse calls its base first, so
 * that mode and kind come before the body. An answer is visited in two steps: the metadata visitor
 * receives it as a general mode information message, and the second visitWith then leads to the
 * method for its concrete kind.
 */
namespace DeviceSdk.Messages;

/// <summary>
/// The numbers are the bytes on the wire and are cast in both directions, so renumbering a name
/// changes the protocol. A new kind also needs an arm in MessagePortModeInformation.parse, or
/// answers of that kind are refused.
/// </summary>
public enum PortModeInformationType
{
    NAME = 0,
    RAW = 1,
    PCT = 2,
    SI = 3,
    SYMBOL = 4,
    MAPPING = 5,
    VALUE_FORMAT = 0x80,
}

/// <summary>
/// Travels as one byte of the value format answer. The cast in parse accepts any byte, so a number
/// above 3 arrives as a value without a name, and a switch over this type needs a default.
/// </summary>
public enum ModeInformationValueFormatType
{
    TYPE_8BIT = 0,
    TYPE_16BIT = 1,
    TYPE_32BIT = 2,
    TYPE_FLOAT = 3,
}

/// <summary>Asks for one fact about one mode of a port.</summary>
public sealed class MessagePortModeInformationRequest(uint hubID, uint portID, uint mode, PortModeInformationType information)
    : MessagePortMetadataRelated(hubID, ZekoMessageType.PORT_MODE_INFORMATION_REQUEST, portID)
{
    /// <summary>
    /// Narrowed to the one byte that unparse writes; in C#'s default unchecked context 0x103
    /// becomes 3. Inside the methods the name means this field and not the constructor parameter.
    /// </summary>
    public readonly byte mode = (byte)mode;
    public readonly PortModeInformationType information = information;

    /// <summary>
    /// Hub and port were read before and are passed in. C# evaluates arguments from left to right,
    /// so the two Byte calls follow the wire order: 02 04 asks for the SYMBOL of mode 2. An unknown
    /// kind is not refused here but kept as its number.
    /// </summary>
    public static MessagePortModeInformationRequest parse(ref PacketReader reader, byte hubID, byte portID) =>
        new(hubID, portID, reader.Byte(), (PortModeInformationType)reader.Byte());

    /// <summary>
    /// Has to write the fields in the order in which parse reads them, after those of the base
    /// classes.
    /// </summary>
    protected override void unparse(ref PacketWriter writer, int totalLength)
    {
        base.unparse(ref writer, totalLength);
        writer.Byte(mode);
        writer.Byte((int)information);
    }

    public override void visitWith<T>(MessagePortMetadataRelated_Visitor<T> visitor, T arg) =>
        visitor.handle_MessagePortModeInformationRequest(this, arg);
}

/// <summary>
/// Common part of the answers. Each subclass here passes its own fixed kind to this constructor, so
/// that information and the concrete class cannot disagree.
/// </summary>
public abstract class MessagePortModeInformation(uint hubID, uint portID, uint mode, PortModeInformationType information)
    : MessagePortMetadataRelated(hubID, ZekoMessageType.PORT_MODE_INFORMATION, portID)
{
    public readonly byte mode = (byte)mode;
    public readonly PortModeInformationType information = information;

    /// <summary>
    /// The reader calls in each arm run from left to right, which makes the argument order the wire
    /// order; swapping two of them would swap a minimum with a maximum. For example, 00 05 10 02
    /// gives mode 0, kind MAPPING, mappingOutput 0x10 and mappingInput 0x02.
    /// </summary>
    public static MessagePortModeInformation parse(ref PacketReader reader, byte hubID, byte portID)
    {
        var mode = reader.Byte();
        var information = (PortModeInformationType)reader.Byte();
        // The layout of the body follows from the kind, so an unknown kind such as 6 cannot be
        // read any further and ends in an ArgumentException.
        return information switch
        {
            PortModeInformationType.NAME => new MessagePortModeInformationName(hubID, portID, mode, reader.Text()),
            PortModeInformationType.RAW => new MessagePortModeInformationRaw(hubID, portID, mode, reader.Single(), reader.Single()),
            PortModeInformationType.PCT => new MessagePortModeInformationPct(hubID, portID, mode, reader.Single(), reader.Single()),
            PortModeInformationType.SI => new MessagePortModeInformationSI(hubID, portID, mode, reader.Single(), reader.Single()),
            PortModeInformationType.SYMBOL => new MessagePortModeInformationSymbol(hubID, portID, mode, reader.Text()),
            PortModeInformationType.MAPPING => new MessagePortModeInformationMapping(hubID, portID, mode, reader.Byte(), reader.Byte()),
            PortModeInformationType.VALUE_FORMAT => new MessagePortModeInformationValueFormat(
                hubID, portID, mode, reader.Byte(), (ModeInformationValueFormatType)reader.Byte(), reader.Byte(), reader.Byte()),
            _ => throw new ArgumentException($"Invalid value of information: {information}"),
        };
    }

    /// <summary>
    /// The subclasses call this before they add their body, because parse needs the kind byte
    /// before it can choose how to read the rest.
    /// </summary>
    protected override void unparse(ref PacketWriter writer, int totalLength)
    {
        base.unparse(ref writer, totalLength);
        writer.Byte(mode);
        writer.Byte((int)information);
    }

    /// <summary>
    /// First step of the dispatch: a metadata visitor gets one method for all kinds of answer.
    /// </summary>
    public override void visitWith<T>(MessagePortMetadataRelated_Visitor<T> visitor, T arg) =>
        visitor.handle_MessagePortModeInformation(this, arg);
    /// <summary>
    /// Second step: a handler that wants the concrete kind calls this overload with a mode
    /// information visitor. It is abstract, so a new subclass does not compile until it names its
    /// own method.
    /// </summary>
    public abstract void visitWith<T>(MessagePortModeInformation_Visitor<T> visitor, T arg);
}

public sealed class MessagePortModeInformationName(uint hubID, uint portID, uint mode, string name)
    : MessagePortModeInformation(hubID, portID, mode, PortModeInformationType.NAME)
{
    public readonly string name = name;

    protected override void unparse(ref PacketWriter writer, int totalLength)
    {
        base.unparse(ref writer, totalLength);
        writer.Text(name);
    }

    public override void visitWith<T>(MessagePortModeInformation_Visitor<T> visitor, T arg) =>
        visitor.handle_MessagePortModeInformationName(this, arg);
}

/// <summary>
/// Has the same body as the Pct and SI answers, two floats with the minimum first. Only the kind
/// byte tells the three apart on the wire.
/// </summary>
public sealed class MessagePortModeInformationRaw(uint hubID, uint portID, uint mode, float minRaw, float maxRaw)
    : MessagePortModeInformation(hubID, portID, mode, PortModeInformationType.RAW)
{
    public readonly float minRaw = minRaw;
    public readonly float maxRaw = maxRaw;

    protected override void unparse(ref PacketWriter writer, int totalLength)
    {
        base.unparse(ref writer, totalLength);
        writer.Single(minRaw);
        writer.Single(maxRaw);
    }

    public override void visitWith<T>(MessagePortModeInformation_Visitor<T> visitor, T arg) =>
        visitor.handle_MessagePortModeInformationRaw(this, arg);
}

public sealed class MessagePortModeInformationPct(uint hubID, uint portID, uint mode, float minPct, float maxPct)
    : MessagePortModeInformation(hubID, portID, mode, PortModeInformationType.PCT)
{
    public readonly float minPct = minPct;
    public readonly float maxPct = maxPct;

    protected override void unparse(ref PacketWriter writer, int totalLength)
    {
        base.unparse(ref writer, totalLength);
        writer.Single(minPct);
        writer.Single(maxPct);
    }

    public override void visitWith<T>(MessagePortModeInformation_Visitor<T> visitor, T arg) =>
        visitor.handle_MessagePortModeInformationPct(this, arg);
}

public sealed class MessagePortModeInformationSI(uint hubID, uint portID, uint mode, float minSI, float maxSI)
    : MessagePortModeInformation(hubID, portID, mode, PortModeInformationType.SI)
{
    public readonly float minSI = minSI;
    public readonly float maxSI = maxSI;

    protected override void unparse(ref PacketWriter writer, int totalLength)
    {
        base.unparse(ref writer, totalLength);
        writer.Single(minSI);
        writer.Single(maxSI);
    }

    public override void visitWith<T>(MessagePortModeInformation_Visitor<T> visitor, T arg) =>
        visitor.handle_MessagePortModeInformationSI(this, arg);
}

/// <summary>
/// Has the same body as the name answer; the kind byte, 4 instead of 0, is the only difference on
/// the wire.
/// </summary>
public sealed class MessagePortModeInformationSymbol(uint hubID, uint portID, uint mode, string symbol)
    : MessagePortModeInformation(hubID, portID, mode, PortModeInformationType.SYMBOL)
{
    public readonly string symbol = symbol;

    protected override void unparse(ref PacketWriter writer, int totalLength)
    {
        base.unparse(ref writer, totalLength);
        writer.Text(symbol);
    }

    public override void visitWith<T>(MessagePortModeInformation_Visitor<T> visitor, T arg) =>
        visitor.handle_MessagePortModeInformationSymbol(this, arg);
}

public sealed class MessagePortModeInformationMapping(uint hubID, uint portID, uint mode, uint mappingOutput, uint mappingInput)
    : MessagePortModeInformation(hubID, portID, mode, PortModeInformationType.MAPPING)
{
    /// <summary>
    /// The output byte goes before the input byte, here and in parse. Both are kept as raw bytes,
    /// and their bits are not interpreted here.
    /// </summary>
    public readonly byte mappingOutput = (byte)mappingOutput;
    public readonly byte mappingInput = (byte)mappingInput;

    protected override void unparse(ref PacketWriter writer, int totalLength)
    {
        base.unparse(ref writer, totalLength);
        writer.Byte(mappingOutput);
        writer.Byte(mappingInput);
    }

    public override void visitWith<T>(MessagePortModeInformation_Visitor<T> visitor, T arg) =>
        visitor.handle_MessagePortModeInformationMapping(this, arg);
}

/// <summary>How many numbers one value has, their type, and how many digits and decimals are worth showing.</summary>
public sealed class MessagePortModeInformationValueFormat(
    uint hubID, uint portID, uint mode,
    uint valueFormatCount, ModeInformationValueFormatType valueFormatType, uint valueFormatFigures, uint valueFormatDecimals)
    : MessagePortModeInformation(hubID, portID, mode, PortModeInformationType.VALUE_FORMAT)
{
    /// <summary>
    /// The four body bytes follow in the order of these fields: 01 02 05 01 means one number of
    /// TYPE_32BIT, with five figures and one decimal.
    /// </summary>
    public readonly byte valueFormatCount = (byte)valueFormatCount;
    public readonly ModeInformationValueFormatType valueFormatType = valueFormatType;
    public readonly byte valueFormatFigures = (byte)valueFormatFigures;
    public readonly byte valueFormatDecimals = (byte)valueFormatDecimals;

    protected override void unparse(ref PacketWriter writer, int totalLength)
    {
        base.unparse(ref writer, totalLength);
        writer.Byte(valueFormatCount);
        writer.Byte((int)valueFormatType);
        writer.Byte(valueFormatFigures);
        writer.Byte(valueFormatDecimals);
    }

    public override void visitWith<T>(MessagePortModeInformation_Visitor<T> visitor, T arg) =>
        visitor.handle_MessagePortModeInformationValueFormat(this, arg);
}
