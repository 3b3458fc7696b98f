using InstructionsLibrary.Instructions;
using InstructionsPlatform.Arrows;
using InstructionsPlatform.Steps;

namespace InstructionsPlatform.Bricks;

/// <summary>Selects explosions with arrows, those without, or both.</summary>
[Flags]
public enum ExplosionMask { Arrows = 1, NoArrows = 2, All = Arrows | NoArrows }

/// <summary>Explodes the parts of the current view and puts them back together.</summary>
public interface IExplosionsManager
{
    /// <summary>Sets the explosions of a view without applying them. Those of the previous view are reverted.</summary>
    void SetExplosions(ViewInfo view);
    void ApplyExplosions(ExplosionMask mask);
    void RevertExplosions(ExplosionMask mask);

    /// <summary>Applies the explosions again that were undone by <see cref="UndoExplosions"/>.</summary>
    void RefreshExplosions(ExplosionMask mask);

    /// <summary>Puts the parts together temporarily.</summary>
    void UndoExplosions(ExplosionMask mask);

    /// <summary>Applies the explosions of another view until <see cref="RevertTemporaryExplosions"/> is called.</summary>
    void SetTemporaryExplosions(ViewInfo view, ExplosionMask mask);
    void RevertTemporaryExplosions();

    void SetArrowsVisibility(bool visible);

    /// <summary>Restores the visibility of the arrows that was set last by <see cref="SetArrowsVisibility"/>.</summary>
    void RefreshArrows();
    IReadOnlyList<BaseConfigureRenderer> GetLines(Explode explosion);
    void Cleanup();
}
