/*
 * Connects the debug panel to the rest of the program. Requests from the presentation, such as
 * going to a step, become messages to the parent, while incoming values, log lines, tracking
 * events and step changes go into the abstraction. The validation methods run InstructionChecks on
 * loaded content and collect the warnings there. The presentation is not called for new data,
 * because it reads the abstraction on its own updates.
 */
using System.Globalization;
using Engine.Objects;
using Engine.Time;
using InstructionsLibrary.Instructions;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Chrome.Popups;
using InstructionsPlatform.Chrome.TopPanel;
using InstructionsPlatform.Steps;
using InstructionsPlatform.TimelineView;
using ModelToolkit.Drafts;
using ModelToolkit.Model;

namespace InstructionsPlatform.DeveloperTools.DebugPanel;

public sealed class DebugPanelControl : ShowHideControl<DebugPanelPresentation, DebugPanelAbstraction>, IDebugPanelControl
{
    /// <summary>
    /// Open must come before HideImmediate, because it creates the animator that hiding uses. The
    /// first log line can precede both, as it only touches the abstraction.
    /// </summary>
    public DebugPanelControl(DebugPanelPresentation presentation, DebugPanelAbstraction abstraction, IMediator parent)
        : base(presentation, abstraction, parent)
    {
        LogMessage("Game console ready");
        presentation.StepWanted += step => Notify(new GoToStepEventArgument { StepName = step });
        presentation.PopupWanted += name => Notify(new PopupEventArgument(new() { PopupName = name }));
        presentation.UnlockPathsWanted += () => Notify(new DebugUnlockPathsEventArgument());
        presentation.Open(abstraction);
        presentation.HideImmediate();
    }

    /// <summary>Has no subscribers to notify, because the top row is disposed before the panel.</summary>
    public event Action<ITopPanelElement>? Destroyed { add { } remove { } }

    public UiRect RectTransform => Presentation.ButtonPlace;

    public void SetDiagnosticsValue(string name, object? value) => Abstraction.Values[name] = value;
    public void LogMessage(string logMessage) => Abstraction.AddToLog(logMessage);
    public void AddDebugButton(string buttonText, Action onButtonClick) => Presentation.AddDebugButton(buttonText, onButtonClick);
    public bool IsDebugFeatureOn(DebugFeature feature) => Abstraction.IsDebugFeatureOn(feature);

    /// <summary>
    /// Puts each argument on its own indented line below the time and the event id, for example
    /// "14:05:09 opened" followed by "    page = 3".
    /// </summary>
    public void HandleTrackingEvent(string eventId, IReadOnlyDictionary<string, object?> arguments) =>
        Abstraction.AddTracked(string.Create(CultureInfo.InvariantCulture,
            $"{Clock.LocalNow:HH:mm:ss} {eventId}{string.Concat(arguments.Select(static one => $"\n    {one.Key} = {one.Value}"))}"));

    public void HandleStepChange(TimelineStep? currentStep)
    {
        // Other kinds of steps, and null, leave the last building step in place, so the panel
        // keeps showing it.
        if (currentStep is BiStep step) Abstraction.Step = step;
    }

    public void ValidateVisibilityRanges(IEnumerable<VisibilityRange> visibilityRanges) =>
        Abstraction.Warnings.AddRange(InstructionChecks.OfVisibilityRanges(visibilityRanges));
    public void ValidateExplodedParts(IEnumerable<ScenePart> parts, IEnumerable<TimelineStep> steps) =>
        Abstraction.Warnings.AddRange(InstructionChecks.OfExplodedParts(parts, steps));

    /// <summary>
    /// The maturity is read from the diagnostics values, so BI_Maturity has to be set before this
    /// call; without it the checks for final instructions are skipped. Warnings add up over calls,
    /// whereas the sticker sheet ids are replaced.
    /// </summary>
    public void ValidateKeshArgument(IReadOnlyList<TimelineStep> steps)
    {
        Abstraction.Warnings.AddRange(InstructionChecks.OfSteps(steps, Abstraction.TextOf(DebugConstants.BI_Maturity)));
        Abstraction.StickerSheetIds.Clear();
        // Several stickers can come from one sheet, so Distinct lists each sheet once.
        Abstraction.StickerSheetIds.AddRange(steps.OfType<BiStep>().SelectMany(static step => step.Bricks)
            .Where(static brick => brick.IsStickerBrick)
            .Select(static brick => brick.Draft).OfType<StickerDraft>().Select(static sticker => sticker.GetStickerSheetId()).Distinct());
    }

    void ITopPanelElement.OnTopPanelDispose() { }
}
