using Engine.Controls;
using Engine.Motion;
using Engine.Objects;
using Foundation.Logging;

namespace App.UI.Navigation.Transitions;

/// <summary>Plays a timeline on the screen, which needs a <see cref="TimelineTransitionHelper"/> for it.</summary>
public sealed class TransitionConfigTimeline : TransitionConfigBase
{
    private static readonly IMoskLogger logger = new MoskLogger<TransitionConfigTimeline>();
    private bool isDone;
    private TimelineTransitionHelper? timelineTransitionHelper;

    public required Timeline Timeline { get; init; }
    public bool DeactivateScreenAfterTransition { get; init; }

    public override bool Init(SceneObject transitioning, UiRect screen, Shape fadeLayerImage)
    {
        if (IsPlaying) return false;
        transitioning.Rect.Position2 = default;
        transitioning.Rect.LocalScale = new(1);
        timelineTransitionHelper = transitioning.Get<TimelineTransitionHelper>();
        if (timelineTransitionHelper is null)
        {
            logger.Warning("No timeline transition helper found on transition object!");
            return false;
        }
        isDone = false;
        timelineTransitionHelper.SetUpAndPlay(Timeline, OnTimelineComplete);
        return base.Init(transitioning, screen, fadeLayerImage);
    }

    public override bool Animate() => isDone;

    public override void End()
    {
        base.End();
        timelineTransitionHelper!.CleanUp();
        if (DeactivateScreenAfterTransition) timelineTransitionHelper.Object.Active = false;
        timelineTransitionHelper = null;
    }

    private void OnTimelineComplete(TrackPlayer player)
    {
        player.Stopped -= OnTimelineComplete;
        isDone = true;
    }
}
