using App.Utility;
using Engine.Layout;
using Engine.Motion;

namespace App.UI.Navigation.Screens.LevelRecap;

/// <summary>
/// Brings out a row of cards: the last of the list comes first, at the left, and each new one pushes the others to the right.
/// It does so by moving the cards' parent, which stands in its own place when all are there.
/// </summary>
/// <param name="step">Seconds from card to card.</param>
internal sealed class RevealRecapModel(UiRect elementParent, double step, Ease ease)
{
    private readonly List<RecapElement> currentRecapElements = [];

    // Positions are parts of the whole width by which the parent is moved to the left.
    private float currentScrollPosition = 1, previousScrollPosition = 1, targetScrollPosition = 1;
    private float totalFrameMovement, currentRevealFramesRevealed;
    private int revealIndex;

    /// <summary>Heard before the card is shown; the last one is 0.</summary>
    public Action<int>? Revealing { get; init; }
    public Action? TriggerSpitPortalAnimation { get; init; }
    public Action? OnRevealEnd { get; init; }
    public double TimeSinceReveal { get; set; }

    public void AddCurrentRecapElement(RecapElement card)
    {
        card.Rect.Position2 = new(totalFrameMovement, 0);
        totalFrameMovement += card.Pitch;
        currentRecapElements.Add(card);
    }

    /// <summary>The first card comes with the next step.</summary>
    public void SetupRevealState()
    {
        currentScrollPosition = previousScrollPosition = targetScrollPosition = 1;
        (currentRevealFramesRevealed, revealIndex, TimeSinceReveal) = (0, currentRecapElements.Count - 1, step);
        Place();
    }

    /// <summary>Called in each frame, with its time added to <see cref="TimeSinceReveal"/>.</summary>
    public void UpdateRevealState(bool isRace)
    {
        var share = ease.At((float)Math.Clamp(TimeSinceReveal / step, 0, 1));
        currentScrollPosition = previousScrollPosition + (targetScrollPosition - previousScrollPosition) * share;
        Place();
        if (TimeSinceReveal <= step) return;
        if (revealIndex >= 0)
        {
            Revealing?.Invoke(revealIndex);
            TriggerSpitPortalAnimation?.Invoke();
            if (revealIndex == 0) currentRecapElements[0].ShowFinalCard();
            else currentRecapElements[revealIndex].Show(isRace);
            for (var i = revealIndex + 1; i < currentRecapElements.Count; i++) currentRecapElements[i].Push();
            CalculateTargetScrollPosition(revealIndex--);
        }
        else if (currentRevealFramesRevealed < totalFrameMovement) CalculateTargetScrollPosition(0);
        else OnRevealEnd?.Invoke();
    }

    private void CalculateTargetScrollPosition(int index)
    {
        currentRevealFramesRevealed += currentRecapElements[index].Pitch;
        targetScrollPosition = 1 - Math.Clamp(currentRevealFramesRevealed / totalFrameMovement, 0, 1);
        (previousScrollPosition, TimeSinceReveal) = (currentScrollPosition, 0);
    }

    private void Place() => elementParent.SetAnchoredXPosition(-totalFrameMovement * currentScrollPosition);
}
