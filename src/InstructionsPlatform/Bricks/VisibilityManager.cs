using Engine;
using ModelToolkit.Model;

namespace InstructionsPlatform.Bricks;

/// <summary>
/// The only place where bricks are shown, ghosted or hidden. It counts them, so that the camera can skip expensive render passes
/// without any bricks.
/// </summary>
public static class VisibilityManager
{
    private static readonly HashSet<SceneBrick> ghosted = [], silhouettes = [], transparent = [];

    static VisibilityManager() => StaticState.Cleared += static () =>
    {
        Clear();
        (NeedsTransparentClear, IsBagVisible) = (false, false);
    };

    public static bool HasGhostedBricks => ghosted.Count > 0;
    public static bool HasSilhouetteBricks => silhouettes.Count > 0;

    /// <summary>
    /// Also true for one more picture after the last transparent brick has been hidden, so that it is removed from the picture.
    /// </summary>
    public static bool HasTransparentBricks => transparent.Count > 0 || NeedsTransparentClear;
    public static bool NeedsTransparentClear { get; private set; }
    public static bool IsBagVisible { get; set; }

    public static void SetVisibility(IEnumerable<SceneBrick> bricks, SceneBrickVisibility visibility, bool force = false)
    {
        foreach (var brick in bricks) SetVisibility(brick, visibility, force);
    }

    /// <param name="force">Whether the layers are set again even if the brick has this visibility already.</param>
    public static void SetVisibility(SceneBrick brick, SceneBrickVisibility visibility, bool force = false)
    {
        Keep(ghosted, brick, visibility == SceneBrickVisibility.Ghosted);
        Keep(silhouettes, brick, visibility == SceneBrickVisibility.Silhouette);
        if (Keep(transparent, brick, brick.IsTransparent && visibility == SceneBrickVisibility.Visible))
            NeedsTransparentClear = transparent.Count == 0;
        brick.SetVisibility(visibility, force);
    }

    /// <summary>Forgets all bricks; called when their model is closed.</summary>
    public static void Clear()
    {
        ghosted.Clear();
        silhouettes.Clear();
        transparent.Clear();
        NeedsTransparentClear = true;
    }

    public static void MarkAsCleared() => NeedsTransparentClear = false;

    private static bool Keep(HashSet<SceneBrick> set, SceneBrick brick, bool isIn) => isIn ? set.Add(brick) : set.Remove(brick);
}
