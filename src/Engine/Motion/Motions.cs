using Engine.Time;

namespace Engine.Motion;

/// <summary>Moves everything that is under way, in the order in which it was made.</summary>
internal static class Motions
{
    private static readonly List<Tween> all = [];

    static Motions() => EngineRun.Cleared += all.Clear;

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
            // Also one that stands still must not wait for ever for what has gone.
            if (tween.HasLostTarget) tween.Kill();
            else if (tween.Phase == phase) tween.Advance(tween.Delta);
        }
        if (phase == MotionPhase.Late) all.RemoveAll(static tween => !tween.IsActive || tween.Within is not null);
    }
}
