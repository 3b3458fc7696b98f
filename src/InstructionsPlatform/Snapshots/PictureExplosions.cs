using InstructionsPlatform.Explosions;
using InstructionsPlatform.Timeline;

namespace InstructionsPlatform.Snapshots;

/// <summary>
/// Puts all parts of the model together for a picture, or takes them apart as a view has them. Disposing brings back what the
/// step shows.
/// </summary>
internal readonly struct PictureExplosions : IDisposable
{
    private readonly IExplosionsManager? manager;
    private readonly bool isTemporary;

    /// <param name="view">None for all parts together.</param>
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
            Dispose(); // nobody else will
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
