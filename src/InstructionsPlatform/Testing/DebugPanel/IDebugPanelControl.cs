using InstructionsLibrary.Instructions;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Chrome.TopPanel;
using InstructionsPlatform.Settings;
using InstructionsPlatform.Timeline;
using ModelToolkit.Model;

namespace InstructionsPlatform.Testing.DebugPanel;

/// <summary>What changes while instructions run. None of it outlives them.</summary>
public enum DebugFeature { SkipFullscreenEop, SkipTransitions, SkipConfetti, DisableOdr }

/// <summary>
/// Shows developers what running instructions are made of, what is wrong with them, and what they say, and leads to any step.
/// A button in the top row opens it.
/// </summary>
public interface IDebugPanelControl : IControl, IShowHideControl, ITopPanelElement
{
    /// <param name="name">One of <see cref="DebugConstants"/>, or any other.</param>
    void SetDiagnosticsValue(string name, object? value);
    void LogMessage(string logMessage);
    void AddDebugButton(string buttonText, Action onButtonClick);
    bool IsDebugFeatureOn(DebugFeature feature);
    void HandleTrackingEvent(string eventId, IReadOnlyDictionary<string, object?> arguments);
    void HandleStepChange(TimelineStep? currentStep);

    // What they find is added to what was found before.
    void ValidateVisibilityRanges(IEnumerable<VisibilityRange> visibilityRanges);
    void ValidateExplodedParts(IEnumerable<ScenePart> parts, IEnumerable<TimelineStep> steps);
    void ValidateKeshArgument(IReadOnlyList<TimelineStep> steps);
}

/// <summary>The values that have a row of their own.</summary>
public static class DebugConstants
{
    public const string BI_SkuId = "BI_SkuId", BI_ID = "BI_ID", BI_Platform = "BI_Platform", BI_LastModifiedDate = "BI_LastModifiedDate", BI_Revision = "BI_Revision",
        BI_Maturity = "BI_Maturity", BI_CurrentPath = "BI_CurrentPath", IsODRActive = "ODRActive";

    internal const string BI_Prefix = "BI_";
}

internal sealed class DebugPanelAgent() : Agent<IDebugPanelControl>(static made =>
    new DebugPanelControl(made.Presentation<DebugPanelPresentation>(useNaturalScale: true), new(made.Service<DebugSettingsController>()), made.Parent));
