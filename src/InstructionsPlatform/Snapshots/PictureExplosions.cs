using InstructionsPlatform.Bricks;
using InstructionsPlatform.Steps;

namespace InstructionsPlatform.Snapshots;

/// <summary>
/// Assembles all parts of the model for a picture, or explodes them as in a view. Disposing restores the state of the step.
/// </summary>
internal readonly struct PictureExplosions : IDisposable
{
    private readonly IExplosionsManager? manager;
    private readonly bool isTemporary;

    /// <param name="view">The view whose explosions are applied; null to assemble all parts.</param>
    public PictureExplosions(IExplosionsManager? manager, ViewInfo? view, ExplosionMask mask)
    {
        (this.manager, isTemporary) = (manager, view is not null);
        try
        {
            if (view is null) manager?.UndoExplosions(ExplosionMask.All);
            else manager?.SetTemporaryExplosions(view, mask);
        }
        catch
        {
            Dispose(); // a constructor that throws leaves no object to dispose
            throw;
        }
    }

    public void Dispose()
    {
        if (isTemporary) manager?.RevertTemporaryExplosions();
        else manager?.RefreshExplosions(ExplosionMask.All);
        manager?.RefreshArrows();
    }
}
