using DesignSystem.Tokens;
using Engine.Maths;

namespace InstructionsPlatform.DeveloperTools.DebugPanel;

/// <summary>Possible mistakes in building instructions.</summary>
public enum KeshWarningType
{
    InconsistentVisibilityRanges, InBricksInMountingStep, InBricksInFmp, VariantSubstitutionInExtraView, NonFinalBrickInFinalBI,
    NoEndOnAHighView,
    StickersInUse, ExplodedPartsOutOfCurrentTimeline, EmptyExplodeNode,
}

public enum KeshWarningSeverity { Minor, Major }

/// <param name="Link">The name of the step that the warning refers to, or null.</param>
public readonly record struct KeshWarning(KeshWarningType Type, string Message, string? Link = null)
{
    /// <summary>Major warnings are those that affect builders.</summary>
    public KeshWarningSeverity Severity => Type is KeshWarningType.InconsistentVisibilityRanges or KeshWarningType.InBricksInMountingStep
        or KeshWarningType.NonFinalBrickInFinalBI or KeshWarningType.ExplodedPartsOutOfCurrentTimeline
        ? KeshWarningSeverity.Major
        : KeshWarningSeverity.Minor;

    public static Color ColorOf(KeshWarningSeverity severity) => severity == KeshWarningSeverity.Major ? Colors.Red900 : Colors.Yellow500;
}
