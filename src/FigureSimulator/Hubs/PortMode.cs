using System.Buffers.Binary;
using DeviceSdk.Messages;

namespace FigureSimulator.Hubs;

/// <summary>One way in which a port can be read or written: what its numbers mean and how they travel.</summary>
public sealed record PortMode(string Name, int Count = 1, ModeInformationValueFormatType Type = ModeInformationValueFormatType.TYPE_8BIT)
{
    public string Symbol { get; init; } = "";
    public (float Min, float Max) Raw { get; init; } = (0, 100);
    public (float Min, float Max) Percent { get; init; } = (0, 100);
    public (float Min, float Max) SI { get; init; } = (0, 100);
    public bool IsInput { get; init; } = true;
    public bool IsOutput { get; init; }

    /// <summary>Whether the values are single events: none of them stays, and the same one can come twice.</summary>
    public bool TellsEvents { get; init; }

    public int ValueLength => Count * Width;

    /// <summary>Bytes of one number.</summary>
    public int Width => Type switch
    {
        ModeInformationValueFormatType.TYPE_8BIT => 1,
        ModeInformationValueFormatType.TYPE_16BIT => 2,
        _ => 4,
    };

    internal byte[] Encode(ReadOnlySpan<float> numbers)
    {
        var bytes = new byte[ValueLength];
        for (var i = 0; i < Count && i < numbers.Length; i++)
        {
            var at = bytes.AsSpan(i * Width);
            switch (Type)
            {
                case ModeInformationValueFormatType.TYPE_8BIT: at[0] = (byte)(int)numbers[i]; break;
                case ModeInformationValueFormatType.TYPE_16BIT: BinaryPrimitives.WriteInt16LittleEndian(at, (short)numbers[i]); break;
                case ModeInformationValueFormatType.TYPE_32BIT: BinaryPrimitives.WriteInt32LittleEndian(at, (int)numbers[i]); break;
                default: BinaryPrimitives.WriteSingleLittleEndian(at, numbers[i]); break;
            }
        }
        return bytes;
    }

    internal MessagePortModeInformation? Describe(uint port, uint mode, PortModeInformationType what)
    {
        const uint absolute = 0x10; // how the numbers are meant; no simulated port needs another mapping
        return what switch
        {
            PortModeInformationType.NAME => new MessagePortModeInformationName(0, port, mode, Name),
            PortModeInformationType.RAW => new MessagePortModeInformationRaw(0, port, mode, Raw.Min, Raw.Max),
            PortModeInformationType.PCT => new MessagePortModeInformationPct(0, port, mode, Percent.Min, Percent.Max),
            PortModeInformationType.SI => new MessagePortModeInformationSI(0, port, mode, SI.Min, SI.Max),
            PortModeInformationType.SYMBOL => new MessagePortModeInformationSymbol(0, port, mode, Symbol),
            PortModeInformationType.MAPPING =>
                new MessagePortModeInformationMapping(0, port, mode, IsOutput ? absolute : 0, IsInput ? absolute : 0),
            PortModeInformationType.VALUE_FORMAT => new MessagePortModeInformationValueFormat(0, port, mode, (uint)Count, Type, 5, 0),
            _ => null,
        };
    }
}
