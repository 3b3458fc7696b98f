namespace DeviceSdk;

/// <summary>The argument of visitors that need none.</summary>
public readonly struct Void
{
    public static readonly Void Instance;
}
