using System.Numerics;

namespace Sets;

/// <summary>
/// Chooses what the cameras of a sub-build's steps frame. If all of them framed the finished sub-build, the first pictures would be almost
/// empty; if each framed only what it shows, the camera would never rest. So consecutive steps share a frame as long as each fills most of
/// it.
/// </summary>
internal static class Framing
{
    /// <summary>The smallest size of a model on the screen, relative to the largest one in the same frame.</summary>
    private const float Smallest = 0.8f;

    /// <summary>The width of the screen's free part, relative to its height.</summary>
    private const float Aspect = 1.7f;

    /// <param name="steps">The steps with their poses and the corners of all bricks that they show.</param>
    public static void Share(IReadOnlyList<(Step Step, Pose Pose, Vector3[] Corners)> steps)
    {
        // The further views of a step always frame what they show, and the model must keep its size in them.
        foreach (var (step, _, _) in steps)
            if (!step.HasOwnFrame && step.Views.Count > 0) step.Frame("visible");
        for (int first = 0, end; first < steps.Count; first = end)
        {
            end = first + 1;
            if (!CanShare(first, first, steps[first].Corners)) continue;
            var corners = steps[first].Corners;
            while (end < steps.Count && CanShare(first, end, [.. corners, .. steps[end].Corners]))
                corners = [.. corners, .. steps[end++].Corners];
            for (var i = first; i < end; i++) steps[i].Step.Framed = corners;
        }

        bool CanShare(int first, int last, Vector3[] frame)
        {
            var (step, pose, _) = steps[last];
            // Where the model is turned, the camera has to move anyway.
            if (step.HasOwnFrame || pose != steps[first].Pose) return false;
            var least = Smallest * SizeOf(frame, pose);
            return Enumerable.Range(first, last - first + 1).All(i => SizeOf(steps[i].Corners, pose) >= least);
        }
    }

    private static float SizeOf(Vector3[] corners, Pose pose)
    {
        var toScreen = Quaternion.Inverse(pose.Eye);
        var (low, high) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
        foreach (var corner in corners)
        {
            var seen = Vector3.Transform(pose.Apply(corner), toScreen);
            (low, high) = (Vector3.Min(low, seen), Vector3.Max(high, seen));
        }
        return MathF.Max((high.X - low.X) / Aspect, high.Y - low.Y);
    }
}
