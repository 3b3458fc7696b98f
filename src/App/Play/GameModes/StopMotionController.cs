using Engine.Objects;
using Engine.Time;

namespace App.Play.GameModes;

/// <summary>Animates an object in visible steps, like a stop-motion film.</summary>
internal sealed class StopMotionController : Component
{
    private const double TickDuration = 1 / 9d;

    private double nextTick, start;
    private float speed = 1;

    /// <summary>Applies the pose at a time, in seconds.</summary>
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
