using InstructionsPlatform.Callouts;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.PartsPanel;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Settings;
using InstructionsPlatform.Steps;
using ModelToolkit.Model;

namespace InstructionsPlatform.StepChanges;

public sealed class ElementOverviewTransitionHandler(IElementOverviewControl elementOverview, IAlignmentElementsControl? alignmentElements,
    IStepNavigationControl stepNavigation)
    : IElementOverviewTransitionHandler
{
    public void HandleEop(BiStep biStep, bool seamless, Action? onFullscreenClosed)
    {
        var seen = onFullscreenClosed;
        // After the full list of parts, those that are easily confused are shown in their real size.
        elementOverview.OnElementPreviewComplete = seamless || elementOverview.PreferredState != ElementOverviewState.Fullscreen
            ? onFullscreenClosed
            : () =>
            {
                var once = seen;
                seen = null; // the list can be opened and closed again
                if (biStep.AlignmentConflicts.Count is var count and > 0 && alignmentElements?.HaveAllElementsBeenInspected(count) == true)
                    ShowAlignmentElements(alignmentElements, biStep, once);
                else once?.Invoke();
            };
        elementOverview.SetStepInfo(biStep, seamless);
    }

    private void ShowAlignmentElements(IAlignmentElementsControl card, BiStep biStep, Action? onClosed)
    {
        var shown = new OrderedDictionary<AlignmentBrick, SceneBrick>();
        foreach (var part in biStep.AlignmentConflicts)
            if (biStep.Bricks.FirstOrDefault(brick => brick.Id == part.DesignId) is { } brick) shown.TryAdd(part, brick);
        if (shown.Count == 0)
        {
            onClosed?.Invoke();
            return;
        }
        var navigation = stepNavigation.Take(NavigationTaken.All);
        card.ShowAlignmentElements(shown.GetAt(0).Key, shown, () =>
        {
            navigation.Dispose();
            onClosed?.Invoke();
        }, autoShow: true);
    }
}
