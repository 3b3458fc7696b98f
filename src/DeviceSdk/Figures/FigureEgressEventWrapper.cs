using System.Buffers.Binary;
using System.Globalization;

namespace DeviceSdk.Figures;

/// <summary>One event of a figure. On the air it is the descriptor, the system type, and the value with its low byte first.</summary>
public sealed record FigureEgressEventWrapper(EventSystemType SystemType, int Descriptor, int Value)
{
    public int Descriptor { get; } = Descriptor & 0xFF;

    /// <summary>Whether this is the last event that a figure sends when it has been asked to repeat everything.</summary>
    public bool IsGameEngineReadyEvent =>
        SystemType == EventSystemType.DisconnectedData && Descriptor == (int)DisconnectedDataDescriptor.MinutesStartedInOfflineSession;

    /// <summary>Null if the bytes hold no whole event; further bytes don't matter.</summary>
    public static FigureEgressEventWrapper? Read(ReadOnlySpan<byte> bytes) =>
        bytes.Length < 4 ? null : new((EventSystemType)bytes[1], bytes[0], BinaryPrimitives.ReadInt16LittleEndian(bytes[2..]));

    public byte[] ToBytes() => [(byte)Descriptor, (byte)SystemType, (byte)Value, (byte)(Value >> 8)];

    /// <summary>The descriptor as a value of the enumeration, even if that has no name for it.</summary>
    public T GetDescriptorEnum<T>() where T : struct, Enum => As<T>(Descriptor);
    public T GetValueAsEnum<T>() where T : struct, Enum => As<T>(Value);

    public override string ToString() => $"SystemType: {SystemType}, Descriptor: {Descriptor}, Value: {Value}";

    private static T As<T>(int number) where T : struct, Enum =>
        Enum.TryParse<T>(number.ToString(CultureInfo.InvariantCulture), out var member) ? member
            : throw new InvalidCastException($"Failed to cast {number} to {typeof(T).Name}");
}
