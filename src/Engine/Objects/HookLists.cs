using System.Reflection;
using System.Runtime.CompilerServices;
using Engine.Time;

namespace Engine.Objects;

internal enum Hook { Created, Enabled, Started, Disabled, Destroyed, ChildrenChanged }

internal enum LifeStage : byte { New, Created, Started, Ended }

/// <summary>A component's indices in the lists, counted from 1; 0 for lists that do not contain it.</summary>
[InlineArray(HookLists.Count)]
internal struct HookPositions
{
    private int first;
}

/// <summary>Lists of the components that override a frame hook, so that all others cost nothing.</summary>
internal static class HookLists
{
    public const int Count = 4;

    public static readonly HookList Starting = new(0, "Started");
    public static readonly HookList Frame = new(1, "EachFrame");
    public static readonly HookList Late = new(2, "Late");
    public static readonly HookList Sized = new(3, "SizeChanged");

    static HookLists() => StaticState.Cleared += static () =>
    {
        foreach (var list in new[] { Starting, Frame, Late, Sized }) list.Clear();
    };

    public static void Install()
    {
        Loop.Every(Phase.EachFrame, static () =>
        {
            Start();
            Frame.Run(Component.EachFrameOf);
        });
        Loop.Every(Phase.Late, static () =>
        {
            Start();
            Late.Run(Component.LateOf);
        });
    }

    /// <summary>
    /// Calls Started until no component is waiting for it, so that components made during a start are started before their first frame.
    /// </summary>
    private static void Start()
    {
        while (Starting.Any) Starting.Run(Component.StartedOf);
    }

    public static void Join(Component component)
    {
        if (component.Stage == LifeStage.Created) Starting.Add(component);
        Frame.Add(component);
        Late.Add(component);
        if (component.Object.Place is UiRect) Sized.Add(component);
    }

    public static void Leave(Component component)
    {
        Starting.Remove(component);
        Frame.Remove(component);
        Late.Remove(component);
        Sized.Remove(component);
    }
}

internal delegate void HookLoop(Component?[] list, ref int at, int count);

internal sealed class HookList(int slot, string hook)
{
    private readonly Dictionary<Type, bool> wanted = [];
    private Component?[] items = new Component?[64];
    private Component?[]? walked; // the array of the running loop; `items` is replaced when it grows
    private int count;
    private int gaps;
    private int turn; // the index of the component whose hook is running or comes next
    private Component? leftInTurn;

    public bool Any => count > gaps;

    public void Add(Component component)
    {
        if (component.Positions[slot] != 0 || !IsWantedBy(component.GetType())) return;
        if (count == items.Length) Array.Resize(ref items, count * 2);
        items[count++] = component;
        component.Positions[slot] = count;
    }

    public void Remove(Component component)
    {
        ref var position = ref component.Positions[slot];
        if (position == 0) return;
        items[position - 1] = null;
        if (walked is not null && position <= walked.Length)
        {
            walked[position - 1] = null;
            if (position - 1 == turn) leftInTurn = component;
        }
        position = 0;
        gaps++;
    }

    /// <summary>
    /// Calls the hook of all components in the list. An exception ends only the call that threw it. Components added meanwhile are first
    /// called in the next frame.
    /// </summary>
    public void Run(HookLoop loop)
    {
        if (gaps > 0) Close();
        var (list, until) = (items, count);
        (walked, turn, leftInTurn) = (list, 0, null);
        while (turn < until)
        {
            try { loop(list, ref turn, until); }
            catch (Exception error)
            {
                EngineLog.Error(error, list[turn] ?? leftInTurn);
                turn++;
            }
        }
        (walked, leftInTurn) = (null, null);
    }

    public void Clear()
    {
        Array.Clear(items);
        (count, gaps, walked) = (0, 0, null);
    }

    private bool IsWantedBy(Type type)
    {
        if (wanted.TryGetValue(type, out var answer)) return answer;
        var method = type.GetMethod(hook, BindingFlags.Instance | BindingFlags.NonPublic);
        // Started is tracked for all components, whether they override it or not.
        return wanted[type] = slot == 0 || method?.DeclaringType != typeof(Component);
    }

    private void Close()
    {
        var to = 0;
        for (var from = 0; from < count; from++)
        {
            if (items[from] is not { } item) continue;
            items[to] = item;
            item.Positions[slot] = ++to;
        }
        Array.Clear(items, to, count - to);
        (count, gaps) = (to, 0);
    }
}
