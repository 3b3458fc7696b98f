namespace Engine.Motion;

/// <summary>States over clips and the ways between them; shared by all animators that follow it.</summary>
public sealed class StateTable
{
    private readonly Dictionary<string, AnimatedState> states = [];
    private readonly List<Change> changes = [];

    internal string Entry { get; private set; } = "";
    internal IReadOnlyList<Change> Changes => changes;

    /// <summary>The first one is where animators begin.</summary>
    public StateTable State(string name, Clip? clip = null, float speed = 1)
    {
        if (states.Count == 0) Entry = name;
        states.Add(name, new(name, clip, speed));
        return this;
    }

    /// <summary>Goes there when all conditions hold; from null: from everywhere else.</summary>
    public StateTable Go(string? from, string to, params ReadOnlySpan<Condition> when)
    {
        changes.Add(new(from, to, false, when.ToArray()));
        return this;
    }

    /// <summary>Goes there when the clip has run through and all conditions hold.</summary>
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

    /// <summary>Holds once; the trigger is used up by the change it causes.</summary>
    public static Condition Trigger(string name) => new(name, Compare.Trigger, 0);
    public static Condition More(string number, float than) => new(number, Compare.More, than);
    public static Condition Less(string number, float than) => new(number, Compare.Less, than);
    public static Condition Equal(string number, float to) => new(number, Compare.Equal, to);
}

public enum Compare { Trigger, More, Less, Equal }
