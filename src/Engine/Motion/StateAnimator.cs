using Engine.Objects;
using Engine.Time;

namespace Engine.Motion;

/// <summary>Plays the clip of its current state, and changes states according to its <see cref="StateTable"/>.</summary>
public sealed class StateAnimator : Component
{
    private readonly Dictionary<string, float> parameters = [];
    private readonly HashSet<string> triggers = [];
    private readonly Dictionary<string, Action<string>> functions = [];
    private AnimatedState? state;
    private IDisposable? motion;

    [Designed] private StateTable? table;

    public StateTable? Table
    {
        get => table;
        set
        {
            table = value;
            state = null;
        }
    }

    /// <summary>Raised with the name of a state when it is left.</summary>
    public event Action<string>? Left;

    public string State => Current?.Name ?? "";
    public float Speed { get; set; } = 1;

    /// <summary>The position in the clip in seconds; continues beyond the clip's length when it loops.</summary>
    public float ClipTime { get; set; }
    public float ClipLength => Current?.Clip?.Length ?? 0;

    /// <summary>The position relative to the clip's length: 1 when the clip has been played once.</summary>
    public float NormalisedTime => ClipLength > 0 ? ClipTime / ClipLength : 1;

    private AnimatedState? Current => state ??= table?.Find(table.Entry);

    public void SetFlag(string name, bool on) => parameters[name] = on ? 1 : 0;
    public bool GetFlag(string name) => GetNumber(name) > 0.5f;
    public void SetNumber(string name, float value) => parameters[name] = value;
    public float GetNumber(string name) => parameters.GetValueOrDefault(name);

    /// <summary>Sets a trigger, which stays set until a transition uses it or it is reset.</summary>
    public void SetTrigger(string name) => triggers.Add(name);
    public void ResetTrigger(string name) => triggers.Remove(name);

    /// <summary>Registers a function that clips can call by name.</summary>
    public void Hear(string function, Action<string> action) => functions[function] = action;

    /// <summary>Enters a state at once, without a transition.</summary>
    public void Play(string name, float normalisedTime = 0)
    {
        if (table?.Find(name) is not { } next)
        {
            EngineLog.Warning($"[{this}] has no state \"{name}\".");
            return;
        }
        Enter(next);
        ClipTime = normalisedTime * ClipLength;
        Show(ClipTime, ClipTime);
    }

    protected override void Enabled() => motion = Loop.Every(Phase.Motion, Advance);
    protected override void Disabled() => motion?.Dispose();

    private void Advance()
    {
        if (Current is not { } now) return;
        var before = ClipTime;
        ClipTime += Clock.Delta * Speed * now.Speed;
        Show(before, ClipTime);
        if (NextChange() is { } change && table!.Find(change.To) is { } next)
        {
            foreach (var condition in change.Conditions)
                if (condition.Compare == Compare.Trigger) triggers.Remove(condition.Parameter);
            Enter(next);
            Show(0, 0);
        }
    }

    private void Enter(AnimatedState next)
    {
        var left = state;
        state = next;
        ClipTime = 0;
        if (left is not null) Left.Call(left.Name, this);
    }

    private StateTable.Change? NextChange()
    {
        foreach (var change in table!.Changes)
        {
            if (change.From is null ? change.To == state!.Name : change.From != state!.Name) continue;
            if (change.AtEnd && NormalisedTime < 1) continue;
            if (Array.TrueForAll(change.Conditions, Holds)) return change;
        }
        return null;
    }

    private bool Holds(Condition condition) => condition.Compare switch
    {
        Compare.Trigger => triggers.Contains(condition.Parameter),
        Compare.More => GetNumber(condition.Parameter) > condition.Value,
        Compare.Less => GetNumber(condition.Parameter) < condition.Value,
        _ => GetNumber(condition.Parameter) == condition.Value,
    };

    private void Show(float before, float now)
    {
        if (state?.Clip is not { } clip) return;
        var length = clip.Length;
        var at = clip.Loops && length > 0 ? now % length : Math.Min(now, length);
        if (clip.Loops || before < length || before == now) clip.Show(Object, at);
        if (clip.Calls.Count == 0 || now <= before) return;
        foreach (var call in clip.Calls)
        {
            // Counts how often the call's time lies in the elapsed interval; a call at time 0 belongs to the clip's beginning.
            var times = clip.Loops && length > 0
                ? (int)(Passed(now, call.Time, length) - Passed(before, call.Time, length))
                : before == 0 && call.Time == 0 || call.Time > before && call.Time <= now ? 1 : 0;
            for (; times > 0; times--) Tell(call);
        }

        static float Passed(float time, float call, float length) => time <= 0 ? 0 : MathF.Floor((time - call) / length) + 1;
    }

    private void Tell(ClipCall call)
    {
        if (functions.TryGetValue(call.Function, out var function)) Guard.Run(function, call.Text, this);
        else EngineLog.Warning($"[{this}] has no function \"{call.Function}\" for the clip \"{state?.Clip?.Name}\".");
    }
}
