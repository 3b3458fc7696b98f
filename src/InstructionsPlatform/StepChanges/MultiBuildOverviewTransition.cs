using InstructionsPlatform.Moments.Copies;
using InstructionsPlatform.Steps;

namespace InstructionsPlatform.StepChanges;

/// <summary>Shows all copies side by side when the last one is finished.</summary>
public sealed class MultiBuildOverviewTransition(NonBiTransitionContext context, MultiBuildOverviewStep toStep,
    IMultiBuildPreviewControl multibuildsPreviewControl)
    : NonBiTransitionHandler(context)
{
    private const float AnimationDuration = 0.33f;
    private const int PastTheLast = int.MaxValue;

    protected override void Run()
    {
        Complete();
        var duration = Context.FromStep?.IndexInCurrentTimeline < toStep.IndexInCurrentTimeline ? AnimationDuration : 0;
        multibuildsPreviewControl.SetData(toStep.MultiBuild);
        multibuildsPreviewControl.UseEnlargedPadding(true);
        if (multibuildsPreviewControl.IsHidden()) multibuildsPreviewControl.ShowImmediate();
        // The copies come while the model goes, and do not wait for the bar.
        Play(next => multibuildsPreviewControl.ShowGrid(duration, next));
        Play(
            next => multibuildsPreviewControl.SetMultiBuildIndex(PastTheLast, duration, next),
            next => multibuildsPreviewControl.Complete(duration, next));
    }

    protected override void End()
    {
        multibuildsPreviewControl.HideGrid(0, null);
        base.End();
    }
}
