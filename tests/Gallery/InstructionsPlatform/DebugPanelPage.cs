/*
 * Loads a set with the developers' tools and fills their panel with sample diagnostics, warnings
 * and one tracking event before showing it. The states switch the panel's tabs by name, or hide
 * and show it through Tools, which is null until the set is loaded.
 */
using InstructionsPlatform.DeveloperTools.DebugPanel;
using InstructionsPlatform.StepView;

namespace Gallery.InstructionsPlatform;

/// <summary>The developers' panel over a set, with one warning of each kind.</summary>
public sealed class DebugPanelPage : DeveloperToolsPage
{
    public override string Title => "Developers' panel over the instructions";
    public override double BestAfter => 6;

    public override IEnumerable<PageState> States =>
    [
        new("Next", Next),
        .. new[] { "Info", "Warnings", "Log", "Settings" }
            .Select(tab => new PageState(tab, () => Root.FindBelow<DebugPanelPresentation>()!.Choose(tab))),
        new("Away", () => Tools?.Panel.Hide()),
        new("Here", () => Tools?.Panel.Show()),
    ];

    private protected override async Task Begin()
    {
        var tools = await LoadWithTools("81201");
        var panel = tools.Panel;
        // The values are typed as object because texts and a flag share this list.
        foreach (var (name, value) in new (string, object)[]
        {
            (DebugConstants.BI_SkuId, "81201"), (DebugConstants.BI_ID, "81201M"), (DebugConstants.BI_Revision, "1"),
            (DebugConstants.BI_Maturity, "Final"),
            (DebugConstants.BI_CurrentPath, "Pond House"), (DiagnosticsUpdatedEventArgument.IsODRActive, true),
        }) panel.SetDiagnosticsValue(name, value);
        panel.ValidateKeshArgument([.. Timeline!.TimelineData.Steps.Take(8)]);
        // The range starts at the sixth step, so the set needs at least six.
        panel.ValidateVisibilityRanges([new() { Name = "Chimney away", StartStep = Timeline.TimelineData.Steps[5].Step }]);
        panel.ValidateExplodedParts([], Timeline.TimelineData.Steps);
        panel.HandleTrackingEvent("bag_opened", new Dictionary<string, object?> { ["bag_number"] = 1, ["taps"] = 3 });
        // Steps are addressed by name here, not by index.
        View!.GoToStep("10");
        panel.ShowImmediate();
    }
}
