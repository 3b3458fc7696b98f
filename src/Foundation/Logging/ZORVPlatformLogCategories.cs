/*
 * Gives the log categories of the platform as dotted constant names, each beginning with the value
 * of BaseNameSpace, so that entries can be grouped by a shared prefix. The prefix is written out
 * in each constant, not built from BaseNameSpace, so changing it means editing every value. As
 * these are compile-time constants, their text is copied into the assemblies that use them, which
 * must be rebuilt after a change.
 */
namespace Foundation.Logging;

/// <summary>The instruction platform's categories for <see cref="ZEKOLogger"/>.</summary>
public static class ZORVPlatformLogCategories
{
    public const string BaseNameSpace = "ZORVPlatform";
    /// <summary>
    /// Lies below Glimt in the dotted hierarchy: a match on the prefix "ZORVPlatform.Glimt" covers
    /// this category as well, but not Vistra, whose value is "ZORVPlatform.Vistra". The dots in the
    /// value set the level, not the constant's name.
    /// </summary>
    public const string GlimtVistra = "ZORVPlatform.Glimt.Vistra";
    public const string CYP = "ZORVPlatform.CYP";
    public const string Generic = "ZORVPlatform.Generic";
    public const string Bag = "ZORVPlatform.Bag";
    public const string BiPlayer = "ZORVPlatform.BiPlayer";
    public const string Rendering = "ZORVPlatform.Rendering";
    public const string ZORVApplication = "ZORVPlatform.ZORVApplication";
    public const string Audio = "ZORVPlatform.Audio";
    public const string MessageManager = "ZORVPlatform.MessageManager";
    public const string FMPAdvCallouts = "ZORVPlatform.FMP.AdvCallouts";
    public const string Franchise = "ZORVPlatform.Franchise";
    public const string EOP = "ZORVPlatform.EOP";
    public const string CobuildEOP = "ZORVPlatform.Cobuild.EOP";
    public const string StepsUIController = "ZORVPlatform.StepsUIController";
    public const string InputManager = "ZORVPlatform.InputManager";
    public const string Glimt = "ZORVPlatform.Glimt";
    public const string MiscDataController = "ZORVPlatform.MiscDataController";
    public const string ODR = "ZORVPlatform.ODR";
    public const string BiProgress = "ZORVPlatform.BiProgress";
    public const string Vistra = "ZORVPlatform.Vistra";
    public const string SkuDraft = "ZORVPlatform.SkuDraft";
    public const string DebugUI = "ZORVPlatform.DebugUI";
    public const string Testers = "ZORVPlatform.Testers";
    public const string LogSetupPathData = "ZORVPlatform.LogSetupPathData";
    public const string TrackingZORV = "ZORVPlatform.TrackingZORV";
    public const string LogBricksInStep = "ZORVPlatform.LogBricksInStep";
    public const string AssetAccessor = "ZORVPlatform.AssetAccessor";
    public const string Loaders = "ZORVPlatform.Loaders";
    public const string SubModelInfo = "ZORVPlatform.SubModelInfo";
    public const string OSTREL = "ZORVPlatform.OSTREL";
    public const string ParticleEffects = "ZORVPlatform.ParticleEffects";
    public const string Accessibility = "ZORVPlatform.Accessibility";
}
