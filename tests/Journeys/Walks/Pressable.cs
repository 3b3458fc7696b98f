using DesignSystem.Buttons;
using Engine;
using Engine.Controls;
using Engine.Input;
using Engine.Layout;
using Engine.Machine;
using Engine.Objects;
using InstructionsPlatform.Media;

namespace Journeys.Walks;

/// <summary>Something that a finger can press now, by the last three names of its path; equal ones are numbered.</summary>
internal sealed record Pressable(string Name, UiRect Rect, bool IsMain)
{
    public static List<Pressable> All()
    {
        List<Pressable> found = [];
        if (!Pointers.On || Journey.IsChangingScreen) return found;
        Dictionary<string, int> seen = [];
        foreach (var taker in (Component[])[.. Scenes.FindAll<ITakesClicks>().Cast<Component>(), .. Scenes.FindAll<TextInput>()])
        {
            var thing = taker.Object;
            if (!IsUsable(taker) || Window.Beside.Exists() && thing.IsUnder(Window.Beside.Object)) continue;
            if (Canvases.At(Hand.Middle(thing.Rect)) is not { } hit || !hit.Object.IsUnder(thing)) continue;
            var name = NameOf(thing);
            var count = seen[name] = seen.GetValueOrDefault(name) + 1;
            found.Add(new(count > 1 ? $"{name}#{count}" : name, thing.Rect, (taker as Button)?.Look == ButtonLook.Main));
        }
        return found;
    }

    /// <param name="name">The whole name, or the end of it.</param>
    public static Pressable? Find(string name)
    {
        var all = All();
        return all.Find(one => one.Name == name) ?? all.Find(one => one.Name.EndsWith(name, StringComparison.Ordinal));
    }

    private static bool IsUsable(Component taker) => taker switch
    {
        ConfigurableButton button => button.IsReachable && !button.IsWaiting,
        Control control => control.IsUsable,
        VideoPlayerPresentation => true,
        _ => false,
    };

    private static string NameOf(SceneObject thing)
    {
        var name = thing.Name;
        for (var (above, levels) = (thing.Parent, 1); above is not null && levels < 3; (above, levels) = (above.Parent, levels + 1))
        {
            if (above.Name.StartsWith("Layer", StringComparison.Ordinal) || above.Name == "NavigationLayer") break;
            name = above.Name + "/" + name;
        }
        return name;
    }
}
