namespace DeviceSdk.Devices;

/// <summary>One decoded value of one mode.</summary>
/// <param name="PctValues">Null when the mode has no raw range, as are the SI values.</param>
/// <param name="RawData">The message's bytes from this value on; they can hold more than this value.</param>
public sealed record ZEKOValue(
    int Mode, string ModeName, float[] RawValues, float[]? PctValues, float[]? SIValues, ReadOnlyMemory<byte> RawData)
{
    public string RawValuesToString() => string.Join(", ", RawValues);

    public override string ToString() =>
        $"[ZEKOValue: Mode:{Mode}, ModeName={ModeName}, RawValues={RawValuesToString()}, " +
        $"PctValues={string.Join(", ", PctValues ?? [])}, SIValues={string.Join(", ", SIValues ?? [])}]";
}
