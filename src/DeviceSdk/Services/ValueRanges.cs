namespace DeviceSdk.Services;

public readonly record struct ZEKOValueRange(float Min, float Max);

/// <summary>A range whose ends can still move.</summary>
public sealed class ValueRange(float min, float max)
{
    public float Min { get; set; } = min;
    public float Max { get; set; } = max;
}
