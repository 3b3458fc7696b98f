using Engine.Objects;
using Engine.Time;

namespace App.Play.GameModes;

/// <summary>Moves a thing in steps that can be seen, as if it were filmed picture by picture.</summary>
internal sealed class StopMotionController : Component
{
    private const double TickDuration = 1 / 9d;

    private double nextTick, start;
    private float speed = 1;

    /// <summary>Shows the pose of that time.</summary>
    [Designed] public Action<SceneObject, float>? Pose;

    public void ResetTimer(float speed)
    {
        (this.speed, start, nextTick) = (speed, Clock.Now, 0);
        Pose?.Invoke(Object, 0);
    }

    protected override void EachFrame()
    {
        if (Clock.Now < nextTick) return;
        nextTick = Clock.Now + TickDuration;
        Pose?.Invoke(Object, speed * (float)(Clock.Now - start));
    }
}
