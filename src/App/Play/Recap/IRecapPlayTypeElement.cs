using Engine.Motion;
using Engine.Objects;

namespace App.Play.Recap;

/// <summary>The object from which the cards of the recap appear: the level's start portal, or a racing car.</summary>
internal interface IRecapPlayTypeElement
{
    SceneObject Object { get; }
    RevealPace Pace { get; }

    /// <summary>Places it off screen, in the look that belongs to <paramref name="config"/>.</summary>
    void Prepare(StartPortalConfig config);

    void StartShowAnimation();

    /// <summary>Called when a card appears.</summary>
    void SetAnimationTriggerSpit();

    void SetAnimationTriggerHide();
}

/// <summary>The durations with which cards appear, in seconds.</summary>
internal sealed record RevealPace(double RevealStart, double Card, double RevealEnd, Ease Ease);
