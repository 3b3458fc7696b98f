using InstructionsLibrary.Instructions;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Chrome.TopPanel;
using InstructionsPlatform.Settings;
using InstructionsPlatform.Steps;
using ModelToolkit.Model;

namespace InstructionsPlatform.DeveloperTools.DebugPanel;

/// <summary>Features that can be switched while the instructions are open. The switches are not stored.</summary>
public enum DebugFeature
{
    SkipFullscreenEop = 0,
    SkipTransitions = 1,
    ShowSubBuildIcons = 2,
    SkipConfetti = 3,
    DisableVibrations = 4,
    DisableOdr = 5,
}

/// <summary>Asks for access to all paths of the set, whether or not the earlier ones have been built.</summary>
public sealed class DebugUnlockPathsEventArgument : EventArgument;

/// <summary>Opens the panel.</summary>
public sealed class EnableDebugPanelEventArgument : EventArgument;

/// <summary>
/// Shows developers the contents, the warnings and the log of the running instructions, and can go to any step. A button in the
/// top row opens it.
/// </summary>
public interface IDebugPanelControl : IControl, IShowHideControl, ITopPanelElement
{
    /// <param name="name">One of <see cref="DebugConstants"/>, or any other name.</param>
    void SetDiagnosticsValue(string name, object? value);
    void LogMessage(string logMessage);
    void AddDebugButton(string buttonText, Action onButtonClick);
    bool IsDebugFeatureOn(DebugFeature feature);
    void HandleTrackingEvent(string eventId, IReadOnlyDictionary<string, object?> arguments);
    void HandleStepChange(TimelineStep? currentStep);

    // The warnings found by these methods are added to the earlier ones.
    void ValidateVisibilityRanges(IEnumerable<VisibilityRange> visibilityRanges);
    void ValidateExplodedParts(IEnumerable<ScenePart> parts, IEnumerable<TimelineStep> steps);
    void ValidateKeshArgument(IReadOnlyList<TimelineStep> steps);
}

/// <summary>The names of values that have their own row.</summary>
public static class DebugConstants
{
    public const string BI_SkuId = "BI_SkuId", BI_ID = "BI_ID", BI_Platform = "BI_Platform", BI_LastModifiedDate = "BI_LastModifiedDate",
        BI_Revision = "BI_Revision",
        BI_Maturity = "BI_Maturity", BI_CurrentPath = "BI_CurrentPath";

    internal const string BI_Prefix = "BI_";
}

internal sealed class DebugPanelAgent() : Agent<IDebugPanelControl>(static made =>
    new DebugPanelControl(made.Presentation<DebugPanelPresentation>(useNaturalScale: true), new(made.Service<DebugSettingsController>()),
        made.Parent));
