/*
 * Runs a choice from showing to answer. Show takes the pictures from the given data and hands them
 * to the view, whose ChoiceSelected event leads to Choose, which tracks the identifier and
 * notifies the parent. The textures stay in a list here until Clear disposes them, on Hide, on
 * disposal or at the start of the next Show. Tracked times count from shownSince, which Show sets.
 */
using Engine.Pictures;
using Engine.Time;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Tracking;

namespace InstructionsPlatform.Moments.Choices;

internal sealed class ChoiceMomentAgent() : Agent<IChoiceMomentControl>(static made =>
    new ChoiceMomentControl(made.Presentation<ChoiceMomentPresentation>(), made.Parent, made.Tracking));

/// <summary>Shows the options after a path and reports the choice once, by a message. It owns the pictures while they are shown.</summary>
public sealed class ChoiceMomentControl : Control<ChoiceMomentPresentation, Abstraction>, IChoiceMomentControl
{
    private readonly ITrackingService tracking;
    private readonly List<Texture> pictures = [];
    private DateTime shownSince;

    public ChoiceMomentControl(ChoiceMomentPresentation presentation, IMediator parent, ITrackingService tracking)
        : base(presentation, new(), parent)
    {
        this.tracking = tracking;
        presentation.HideImmediate();
        presentation.ChoiceSelected += Choose;
    }

    /// <summary>Stays true after the choice, until the view is closed or the builder steps back.</summary>
    public bool IsVisible { get; private set; }

    public void Show(IChoiceData choices)
    {
        // Releases the pictures of an earlier choice before the list is filled again.
        Clear();
        (shownSince, IsVisible) = (Clock.UtcNow, true);
        var (background, images) = (choices.GetBackgroundTexture(), choices.GetChoiceImageSets());
        // Missing pictures are dropped, and Distinct keeps a texture that serves two options from
        // being disposed twice.
        pictures.AddRange(images.Values.Append(background).OfType<Texture>().Distinct());
        Presentation.Show(background, images);
    }

    public void Hide()
    {
        // Must come before Clear, which resets the flag. The empty identifier stands for closing
        // the view.
        if (IsVisible) Track("");
        Clear();
    }

    protected override void OnDispose() => Clear();

    private void Choose(string identifier)
    {
        // Removes the cards before the parent reacts; the textures remain until Clear.
        Presentation.HideImmediate();
        Track(identifier);
        Notify(new ChoiceMomentDecisionEventArgument(identifier));
    }

    private void Clear()
    {
        IsVisible = false;
        // The view has to let go of the textures before they are disposed.
        Presentation.HideImmediate();
        foreach (var picture in pictures) picture.Dispose();
        pictures.Clear();
    }

    private void Track(string identifier) => tracking.TrackInStep(TrackingEventConstants.CUSTOM_CHOICE_MOMENT_SELECTION,
        (TrackingArgumentConstants.SubModelSelectionIdentifier, identifier),
        (TrackingArgumentConstants.TimeChoiceSpentIdentifier,
            TrackingBuildInfoExtensions.InWords((float)(Clock.UtcNow - shownSince).TotalSeconds)));
}
