namespace Engine.Motion;

/// <summary>States with their clips, and the transitions between them. Several animators can share one table.</summary>
public sealed class StateTable
{
    private readonly Dictionary<string, AnimatedState> states = [];
    private readonly List<Change> changes = [];

    internal string Entry { get; private set; } = "";
    internal IReadOnlyList<Change> Changes => changes;

    /// <summary>Adds a state. Animators begin in the first one.</summary>
    public StateTable State(string name, Clip? clip = null, float speed = 1)
    {
        if (states.Count == 0) Entry = name;
        states.Add(name, new(name, clip, speed));
        return this;
    }

    /// <summary>
    /// Adds a transition that is taken when all conditions hold. If <paramref name="from"/> is null, it starts from every other state.
    /// </summary>
    public StateTable Go(string? from, string to, params ReadOnlySpan<Condition> when)
    {
        changes.Add(new(from, to, false, when.ToArray()));
        return this;
    }

    /// <summary>Adds a transition that is taken when the clip has ended and all conditions hold.</summary>
    public StateTable GoAtEnd(string from, string to, params ReadOnlySpan<Condition> when)
    {
        changes.Add(new(from, to, true, when.ToArray()));
        return this;
    }

    internal AnimatedState? Find(string name) => states.GetValueOrDefault(name);

    internal sealed record Change(string? From, string To, bool AtEnd, Condition[] Conditions);
}

internal sealed record AnimatedState(string Name, Clip? Clip, float Speed);

public readonly record struct Condition(string Parameter, Compare Compare, float Value)
{
    public static Condition On(string flag) => new(flag, Compare.More, 0.5f);
    public static Condition Off(string flag) => new(flag, Compare.Less, 0.5f);

    /// <summary>A condition that holds while the trigger is set; the transition resets the trigger.</summary>
    public static Condition Trigger(string name) => new(name, Compare.Trigger, 0);
    public static Condition More(string number, float than) => new(number, Compare.More, than);
    public static Condition Less(string number, float than) => new(number, Compare.Less, than);
    public static Condition Equal(string number, float to) => new(number, Compare.Equal, to);
}

public enum Compare { Trigger, More, Less, Equal }
