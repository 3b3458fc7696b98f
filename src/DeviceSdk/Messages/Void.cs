namespace DeviceSdk; // so that it comes before System.Void

/// <summary>The argument of visitors that need none.</summary>
public readonly struct Void
{
    public static readonly Void Instance;
}
