using Engine.Time;

namespace Engine.ThreeD;

/// <summary>Render targets that are needed for one frame only; their memory is reused in the next frame.</summary>
public static class FrameTargets
{
    private const int KeptFrames = 30;

    private static readonly List<(RenderTarget Target, long Frame)> all = [];

    static FrameTargets() => StaticState.Cleared += Forget;

    /// <summary>Returns a target that belongs to the caller until the frame ends. It still contains an earlier picture.</summary>
    public static RenderTarget Take(int width, int height, TargetKind kind, string name = "")
    {
        all.RemoveAll(static one =>
        {
            if (Clock.Frame - one.Frame <= KeptFrames) return false;
            one.Target.Dispose();
            return true;
        });
        for (var i = 0; i < all.Count; i++)
        {
            var (target, frame) = all[i];
            if (frame == Clock.Frame || target.Kind != kind || target.Width != width || target.Height != height) continue;
            all[i] = (target, Clock.Frame);
            target.Name = name;
            return target;
        }
        var made = new RenderTarget(width, height, kind) { Name = name };
        all.Add((made, Clock.Frame));
        return made;
    }

    private static void Forget()
    {
        foreach (var (target, _) in all) target.Dispose();
        all.Clear();
    }
}
