using App.UI.Navigation.Screens;
using App.UI.Navigation.Transitions;
using Engine.Maths;
using Engine.Time;

namespace App.UI.Navigation;

// Whoever requests a change names how both screens move, without knowing which screens lie below them. Here all are known, so the two
// motions are made to match: no visible screen arrives again, none leaves over an empty ground, and each fade has both halves.
public sealed partial class NavigationView
{
    /// <param name="isShown">Whether the target was active before the change: it lies behind the origin.</param>
    /// <param name="leaving">As requested.</param>
    /// <param name="arriving">As requested.</param>
    private (TransitionConfigBase? Leaving, TransitionConfigBase? Arriving) Match(NavigationScreenBase? origin, NavigationScreenBase target,
        bool isShown, TransitionConfigBase? leaving, TransitionConfigBase? arriving)
    {
        if (origin is null) return (null, arriving);
        if (origin.DissolvesIntoNext) return (null, null);
        var played = FindLeaving(origin, target, leaving);
        if (target.ScreenDisplayLayer == UiScreenDisplayLayer.Popup) return (played, arriving);
        if (played?.EndColor is { } color)
            return (played, arriving?.BeginColor == color ? arriving : FindUncovering(color));

        var goes = played is { IsStill: false };
        if (target.ScreenDisplayLayer != UiScreenDisplayLayer.Main && arriving is { IsStill: false, BeginColor: null }
            && !(goes && isShown))
        {
            target.Object.Active = false; // until it comes in front
            var staysBelow = StaysBehind(origin, target) || !allScreens.Exists(screen => screen != origin && IsInSight(screen));
            return (goes && staysBelow ? null : played, arriving);
        }
        if (!goes)
        {
            if (leaving is { IsStill: false, EndColor: null }) played = leaving; // it was not to be played below an arriving screen
            else if (isShown || arriving?.BeginColor is not null) played = FindConfig(TransitionConfigType.SlideOutToBottom, null);
            else return (played, arriving);
        }
        if (!isShown) ShowBehind(origin, target);
        return (played, null);
    }

    /// <summary>The animation of the leaving screen; null if it is not to play one.</summary>
    private TransitionConfigBase? FindLeaving(NavigationScreenBase origin, NavigationScreenBase target, TransitionConfigBase? requested)
    {
        if (target.ScreenDisplayLayer == UiScreenDisplayLayer.Main && LeavingTab(origin) is { } tab)
            return FindConfig(TabTransitions.GetOverrideTransition(tab.ScreenType, target.ScreenType), null);
        var isPlayed = target.ScreenDisplayLayer != UiScreenDisplayLayer.Popup && !IsPrioritized(target, over: origin);
        return isPlayed || requested is { AlwaysPlayOut: true } ? requested : null;
    }

    /// <summary>The base screen that is being left: the origin itself, or the one behind it.</summary>
    private NavigationScreenBase? LeavingTab(NavigationScreenBase origin)
    {
        if (origin.ScreenDisplayLayer == UiScreenDisplayLayer.Main) return origin;
        var behind = backgroundScreens.Find(screen => screen.ScreenDisplayLayer == UiScreenDisplayLayer.Main);
        return behind is not null && origin.ScreenType == UiScreenType.LocalUserCreationOverview ? origin : behind;
    }

    /// <summary>The quickest one.</summary>
    private TransitionConfigLegacy? FindUncovering(Color color) =>
        transitionConfigs.Values.OfType<TransitionConfigLegacy>().Where(one => one.BeginColor == color).MinBy(static one => one.Duration);

    private void ShowBehind(NavigationScreenBase origin, NavigationScreenBase target)
    {
        if (target.Object.Parent == origin.Object.Parent && IsAbove(target, origin)) target.Object.ChildIndex = origin.Object.ChildIndex;
        target.Object.Active = true;
    }

    /// <summary>Lets the screens between the two leave in the same way: the origin's animation would show them once more.</summary>
    private IEnumerable<Routine> LeaveTogether(NavigationScreenBase origin, NavigationScreenBase target, TransitionConfigBase leaving) =>
        leaving.EndColor is null && target.Object.Active
            ? allScreens.FindAll(screen => screen != origin && IsInSight(screen) && IsAbove(screen, target))
                .ConvertAll(screen => Run(Animate(leaving.Copy(), screen.Object)))
            : [];

    private bool IsInSight(NavigationScreenBase screen) => screen.Object.Active && screen.Object.Parent != hiddenLayer;

    private static bool IsAbove(NavigationScreenBase screen, NavigationScreenBase other) =>
        screen.ScreenDisplayLayer > other.ScreenDisplayLayer
            || screen.ScreenDisplayLayer == other.ScreenDisplayLayer && screen.Object.ChildIndex > other.Object.ChildIndex;

    private static bool StaysBehind(NavigationScreenBase screen, NavigationScreenBase next) =>
        screen.ScreenDisplayLayer < next.ScreenDisplayLayer || IsPrioritized(next, over: screen);
}
