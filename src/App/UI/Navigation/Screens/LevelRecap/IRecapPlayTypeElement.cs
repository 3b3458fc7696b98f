using Engine.Motion;
using Engine.Objects;

namespace App.UI.Navigation.Screens.LevelRecap;

/// <summary>What brings the cards of a level: its start portal, or a racing car.</summary>
internal interface IRecapPlayTypeElement
{
    SceneObject Object { get; }
    RevealPace Pace { get; }

    /// <summary>Out of sight, as it looks after such a start.</summary>
    void Prepare(StartPortalConfig config);

    void StartShowAnimation();

    /// <summary>A card comes.</summary>
    void SetAnimationTriggerSpit();

    void SetAnimationTriggerHide();
}

/// <summary>How fast the cards come, in seconds.</summary>
internal sealed record RevealPace(double RevealStart, double Card, double RevealEnd, Ease Ease);
