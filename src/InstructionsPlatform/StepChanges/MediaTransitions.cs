using System.Globalization;
using InstructionsPlatform.Chrome.TopPanel;
using InstructionsPlatform.Media;
using InstructionsPlatform.Sets;

namespace InstructionsPlatform.StepChanges;

/// <summary>Shows an item of the story until the step is left.</summary>
public abstract class MediaTransitionHandler<T>(NonBiTransitionContext context, T item) : NonBiTransitionHandler(context)
    where T : StoryItemData
{
    protected T Item => item;

    protected override void Open()
    {
        base.Open();
        if (item.Augmentations.Count > 0) Tools.AugmentationsControl?.Show(item.Augmentations);
    }
}

public sealed class VideoTransition(NonBiTransitionContext context, VideoMediaData item)
    : MediaTransitionHandler<VideoMediaData>(context, item)
{
    protected override void Run()
    {
        if (Tools.VideoPlayer is { } player)
        {
            Tools.TopPanelControl.ShowAbove(player);
            player.Show(new()
            {
                AutoPlay = true,
                AnimateIn = false,
                InStep = true,
                Loop = Item.ShouldLoop,
                ContentPath = Item.Url,
                ContentName = Item.GetTrackingId(),
                CoverUrl = Item.Cover,
                ShowCloseButton = Item.ShowCloseButton is true,
                VideoCanBePaused = Item.VideoCanBePaused is true,
                ShowMuteButton = Item.ShowMuteButton is true,
                ShowSubtitleButton = Item.ShowSubtitleButton is true, AspectFill = Item.AspectFill is not false,
            });
        }
        Complete();
    }

    protected override void End()
    {
        Tools.VideoPlayer?.Stop();
        Tools.VideoPlayer?.Hide();
        Tools.TopPanelControl.ReturnToItsPlace();
        base.End();
    }
}

public sealed class ImageTransition(NonBiTransitionContext context, ImageMediaData item)
    : MediaTransitionHandler<ImageMediaData>(context, item)
{
    protected override void Run()
    {
        if (Tools.ImagePlayer is { } player)
        {
            Tools.TopPanelControl.ShowAbove(player);
            player.Show(new ImagePlayerConfiguration(Item.Cover, Item.GetTrackingId(), Tools.AppSettings is { KeshInfoEnabled: true }));
        }
        Complete();
    }

    protected override void End()
    {
        Tools.TopPanelControl.ReturnToItsPlace();
        Tools.ImagePlayer?.Hide();
        base.End();
    }
}

/// <summary>Shows a bag that is part of the story. When it has been opened, the next step follows automatically.</summary>
public sealed class MediaBagOpeningTransition(NonBiTransitionContext context, BagOpeningData item)
    : MediaTransitionHandler<BagOpeningData>(context, item)
{
    private bool bypassRenderingPipeline, isShowing;

    /// <summary>
    /// Has the same effect as a tap on the bag. The story may name a bag that the set does not have, so there may be none.
    /// </summary>
    public void Proceed()
    {
        if (isShowing) Tools.BagVisualizer!.SignalContinueInput();
        else Complete();
    }

    protected override void Run()
    {
        Tools.StepNavigation.ShowOnlyNext(canGoBack: Context.ToStep.IndexInCurrentTimeline > 0);
        bypassRenderingPipeline = Tools.StepVisualizer.GetBypassRenderingState();
        if (Tools is not { BagService: { } bags, BagVisualizer: { } view }
            || !int.TryParse(Item.BagNumber, CultureInfo.InvariantCulture, out var bag)
            || !Tools.TimelineData.BagBricksInfoMap.ContainsKey(bag)) return;
        isShowing = true;
        bags.MarkBagAsOpened(bag);
        Play(next => view.Show(bag, Item.IsTransparent, bags.GetBricksForBag(bag), [], onCameraChangedRequest: null, next));
    }

    protected override void End()
    {
        base.End();
        Tools.StepVisualizer.SetBypassRenderingState(bypassRenderingPipeline);
        if (isShowing) Tools.BagVisualizer!.Hide();
    }
}
