/*
 * Prepares sprite sheets for which bricks must be exploded or assembled while they are measured.
 * ComputeViewports lets each item that is not a sticker compute its camera between the two
 * processing hooks, then leaves the layout to the base class. The hooks pass the manager from
 * SetExplosionsSource, null until it is set, to the item's data.
 */
using InstructionsPlatform.Bricks;
using InstructionsPlatform.Steps;
using ModelToolkit.BrickSprites;

namespace InstructionsPlatform.Snapshots;

/// <summary>The data of a sprite whose bricks must be exploded or assembled for the picture.</summary>
public interface IBrickSpriteSpecificDataZorv : IBrickSpriteSpecificData
{
    bool IsAssembly { get; }
    ViewInfo? ActualView { get; }
    void PreprocessBrick(IExplosionsManager? explosions);
    void PostprocessBrick(IExplosionsManager? explosions);
}

/// <summary>Creates sprite sheets with the parts of steps.</summary>
public sealed class BrickSpriteServiceZorv : BrickSpriteService
{
    private IExplosionsManager? explosions;

    public void SetExplosionsSource(IExplosionsManager? source) => explosions = source;

    public override float ComputeViewports(float width, float height, float scale, float brickScale)
    {
        for (var i = 0; i < _items.Count; i++)
        {
            if (_items[i].IsSticker) continue;
            BrickPreprocessing(i);
            // The camera depends on the prepared state of the bricks; the finally block undoes
            // that state even if computing fails.
            try { _items[i].ComputeCameraPosition(); }
            finally { BrickPostprocessing(i); }
        }
        return base.ComputeViewports(width, height, scale, brickScale);
    }

    protected override void BrickPreprocessing(int index) => DataOf(index)?.PreprocessBrick(explosions);
    protected override void BrickPostprocessing(int index) => DataOf(index)?.PostprocessBrick(explosions);

    /// <summary>
    /// Null for data of another kind, which makes both hooks do nothing.
    /// </summary>
    private IBrickSpriteSpecificDataZorv? DataOf(int index) => _items[index].specificData as IBrickSpriteSpecificDataZorv;
}
