namespace Engine.Motion;

/// <summary>A timeline of motions, pauses and calls, which can be nested to any depth.</summary>
public sealed class Sequence : Tween
{
    private readonly List<Item> items = [];
    private double length;
    private double lastStart;

    public override double LoopLength => length;

    /// <summary>Adds a motion that starts when everything added so far has ended.</summary>
    public Sequence Append(Tween tween) => Place(tween, length);

    /// <summary>Adds a motion that starts together with the one added last.</summary>
    public Sequence Join(Tween tween) => Place(tween, lastStart);

    public Sequence Insert(double time, Tween tween) => Place(tween, time);

    /// <summary>Adds a motion at the start and delays everything else by its length.</summary>
    public Sequence Prepend(Tween tween)
    {
        MakeRoom(tween.Length);
        return Place(tween, 0);
    }

    public Sequence AppendInterval(double seconds)
    {
        lastStart = length;
        length += Math.Max(0, seconds);
        return this;
    }

    public Sequence AppendCall(Action call) => InsertCall(length, call);

    public Sequence InsertCall(double time, Action call)
    {
        lastStart = time;
        Add(new(time, null, call));
        length = Math.Max(length, time);
        return this;
    }

    private void MakeRoom(double seconds)
    {
        for (var i = 0; i < items.Count; i++) items[i] = items[i] with { Start = items[i].Start + seconds };
        length += seconds;
        lastStart = 0;
    }

    private Sequence Place(Tween tween, double time)
    {
        if (double.IsInfinity(tween.Length))
            throw new ArgumentException("A motion without end cannot be part of a sequence.", nameof(tween));
        tween.Join(this);
        lastStart = time;
        Add(new(time, tween, null));
        length = Math.Max(length, time + tween.Length);
        return this;
    }

    /// <summary>Keeps the list ordered by time; items with the same start stay in the order in which they were added.</summary>
    private void Add(Item item)
    {
        var at = items.Count;
        while (at > 0 && items[at - 1].Start > item.Start) at--;
        items.Insert(at, item);
    }

    private protected override void Initialize() { }

    private protected override void ShowStart()
    {
        for (var i = items.Count - 1; i >= 0; i--) items[i].Tween?.ReturnToStart();
    }

    internal override void ContinueFrom(int loop)
    {
        foreach (var item in items) item.Tween?.ContinueFrom(loop);
    }

    private protected override void Show(Moment from, Moment to, Calls calls)
    {
        // After a very long frame the loops in the middle are skipped, as they would not be seen.
        if (to.Loop - from.Loop > 20) from = new(to.Loop - 2, 0);
        while (from.Loop < to.Loop)
        {
            Travel(from.Loop, from.Seconds, length, calls);
            from = new(from.Loop + 1, loopKind == LoopKind.Yoyo ? 0 : -1);
            if (loopKind != LoopKind.Yoyo) ShowStart();
            if (loopKind == LoopKind.Incremental) ContinueFrom(from.Loop);
        }
        while (from.Loop > to.Loop)
        {
            Travel(from.Loop, from.Seconds, 0, calls);
            from = new(from.Loop - 1, length);
            if (loopKind == LoopKind.Incremental) ContinueFrom(from.Loop);
            if (loopKind != LoopKind.Yoyo) Travel(from.Loop, -1, length, Calls.None);
        }
        Travel(to.Loop, from.Seconds, to.Seconds, calls);
    }

    private void Travel(int loop, double from, double to, Calls calls)
    {
        if (loopKind == LoopKind.Yoyo && loop % 2 == 1) (from, to) = (length - from, length - to);
        if (to >= from)
        {
            // −1 stands for "not started", so that calls at time 0 are made once.
            for (var i = 0; i < items.Count; i++)
            {
                var item = items[i];
                if (item.Tween is { } tween)
                {
                    if (to >= item.Start && from <= item.Start + tween.Length) tween.MoveWithin(to - item.Start, calls);
                }
                else if (calls == Calls.All && item.Start > from && item.Start <= to) Time.Guard.Run(item.Call!);
                if (!IsActive) return;
            }
            return;
        }
        for (var i = items.Count - 1; i >= 0; i--)
        {
            var item = items[i];
            if (item.Tween is { } tween)
            {
                if (from >= item.Start && to <= item.Start + tween.Length) tween.MoveWithin(to - item.Start, calls);
            }
            else if (calls == Calls.All && item.Start < from && item.Start >= to) Time.Guard.Run(item.Call!);
            if (!IsActive) return;
        }
    }

    private readonly record struct Item(double Start, Tween? Tween, Action? Call);
}
