using Engine.Time;

namespace Engine.Motion;

/// <summary>Advances all active motions, in the order in which they were made.</summary>
internal static class Motions
{
    private static readonly List<Tween> all = [];

    static Motions() => StaticState.Cleared += all.Clear;

    public static void Install()
    {
        Loop.Every(Phase.Motion, static () => Move(MotionPhase.Normal));
        Loop.Every(Phase.Late, static () => Move(MotionPhase.Late));
    }

    public static void Add(Tween tween) => all.Add(tween);

    private static void Move(MotionPhase phase)
    {
        var count = all.Count;
        for (var i = 0; i < count; i++)
        {
            var tween = all[i];
            if (tween.Within is not null) continue;
            // A paused tween must not wait for ever for a target that has been destroyed.
            if (tween.HasLostTarget) tween.Kill();
            else if (tween.Phase == phase) tween.Advance(tween.Delta);
        }
        if (phase == MotionPhase.Late) all.RemoveAll(static tween => !tween.IsActive || tween.Within is not null);
    }
}
