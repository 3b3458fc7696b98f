namespace RenderingCore.Passes;

public static class ZRPConstants
{
    /// <summary>The tag of ordinary things that need no light, such as a bag that opens.</summary>
    public const string DefaultPassName = "SRPDefaultUnlit";
}
