using App.Utility;
using Engine.Motion;
using Engine.Objects;

namespace App.Play.Recap;

/// <summary>
/// Reveals a row of cards: the last of the list appears first, at the left, and each new card pushes the others to the right. It moves the
/// cards' parent, which is at its final position when all cards are shown.
/// </summary>
/// <param name="step">Seconds between two cards.</param>
internal sealed class RevealRecapModel(UiRect elementParent, double step, Ease ease)
{
    private readonly List<RecapElement> currentRecapElements = [];

    // Positions are fractions of the total width by which the parent is shifted to the left.
    private float currentScrollPosition = 1, previousScrollPosition = 1, targetScrollPosition = 1;
    private float totalFrameMovement, currentRevealFramesRevealed;
    private int revealIndex;

    /// <summary>Called before a card is shown, with its index; the last one is 0.</summary>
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

    /// <summary>The first card appears with the next step.</summary>
    public void SetupRevealState()
    {
        currentScrollPosition = previousScrollPosition = targetScrollPosition = 1;
        (currentRevealFramesRevealed, revealIndex, TimeSinceReveal) = (0, currentRecapElements.Count - 1, step);
        Place();
    }

    /// <summary>Call it each frame, after adding the frame's time to <see cref="TimeSinceReveal"/>.</summary>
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
