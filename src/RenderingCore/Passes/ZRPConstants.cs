namespace RenderingCore.Passes;

public static class ZRPConstants
{
    /// <summary>The tag of passes for ordinary unlit objects, such as a bag that opens.</summary>
    public const string DefaultPassName = "SRPDefaultUnlit";
}
