using Engine.ThreeD;
using Engine.Time;

namespace RenderingCore.FrameData;

/// <summary>
/// Intermediate render targets, by name and size. All cameras and frames share them, so that none has to be created while something moves.
/// </summary>
internal sealed class StaticAllocatedRenderData : IDisposable
{
    private const int KeptFrames = 60;

    private readonly Dictionary<(string Name, int Width, int Height), (RenderTarget Target, long Used)> all = [];
    private long lastTidied;

    /// <summary>Returns a target. It still contains whatever was last drawn into it.</summary>
    public RenderTarget Take(string name, int width, int height, TargetKind kind)
    {
        var key = (name, width, height);
        var target = all.TryGetValue(key, out var there) ? there.Target : new(width, height, kind) { Name = name };
        all[key] = (target, Clock.Frame);
        return target;
    }

    /// <summary>Frees the targets that have not been used for a while.</summary>
    public void Tidy()
    {
        if (Clock.Frame < lastTidied + KeptFrames) return;
        lastTidied = Clock.Frame;
        foreach (var (key, (target, used)) in all)
        {
            if (used >= lastTidied - KeptFrames) continue;
            target.Dispose();
            all.Remove(key);
        }
    }

    public void Dispose()
    {
        foreach (var (target, _) in all.Values) target.Dispose();
        all.Clear();
    }
}
