using InstructionsPlatform.Sets;
using InstructionsPlatform.Steps;

namespace InstructionsPlatform.StepChanges;

/// <summary>Selects the transitions for items between the building steps.</summary>
public class NonBiTransitionSelector(TransitionTools tools) : ITransitionSelector
{
    public virtual ITransition SelectTransition(TimelineStep? from, TimelineStep toStep, bool isContinuationTransition) =>
        SelectInstantTransition(from, toStep);

    public virtual ITransition SelectInstantTransition(TimelineStep? from, TimelineStep to)
    {
        var context = new NonBiTransitionContext(tools, from, (NonBiStep)to);
        return (to, (to as MediaStep)?.StoryItem) switch
        {
            (MultiBuildOverviewStep overview, _) when tools.MultiBuildPreviewControl is { } preview =>
                new MultiBuildOverviewTransition(context, overview, preview),
            (_, VideoMediaData video) => new VideoTransition(context, video),
            (_, ImageMediaData image) => new ImageTransition(context, image),
            (_, BagOpeningData bag) => new MediaBagOpeningTransition(context, bag),
            _ => new NonBiTransitionHandler(context),
        };
    }

    public ITransition SelectChangeViewTransition(ViewInfo selectedViewInfo) =>
        throw new NotSupportedException("What does not show the model has no other view.");

    public void Cleanup() { }
}
