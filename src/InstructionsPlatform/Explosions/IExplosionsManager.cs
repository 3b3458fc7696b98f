using InstructionsLibrary.Views;
using InstructionsPlatform.Arrows;
using InstructionsPlatform.Timeline;

namespace InstructionsPlatform.Explosions;

/// <summary>Which explosions are meant: those with arrows, those without, or both.</summary>
[Flags]
public enum ExplosionMask { Arrows = 1, NoArrows = 2, All = Arrows | NoArrows }

/// <summary>Moves the parts of the present view apart, and back together.</summary>
public interface IExplosionsManager
{
    /// <summary>Takes over the explosions of a view, without applying them. Those of another view end.</summary>
    void SetExplosions(ViewInfo view);
    void ApplyExplosions(ExplosionMask mask);
    void RevertExplosions(ExplosionMask mask);

    /// <summary>Applies again what was applied before <see cref="UndoExplosions"/>.</summary>
    void RefreshExplosions(ExplosionMask mask);

    /// <summary>Puts the parts together for a moment.</summary>
    void UndoExplosions(ExplosionMask mask);

    /// <summary>Shows those of another view until <see cref="RevertTemporaryExplosions"/>.</summary>
    void SetTemporaryExplosions(ViewInfo view, ExplosionMask mask);
    void RevertTemporaryExplosions();

    void SetArrowsVisibility(bool visible);

    /// <summary>Shows or hides the arrows as <see cref="SetArrowsVisibility"/> said last.</summary>
    void RefreshArrows();
    IReadOnlyList<BaseConfigureRenderer> GetLines(Explode explosion);
    void Cleanup();
}
