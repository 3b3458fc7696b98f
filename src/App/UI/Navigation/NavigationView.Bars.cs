using System.Collections;
using App.UI.Navigation.Bars;
using App.UI.Navigation.Screens;
using Engine.Time;
using Foundation.Timing;

namespace App.UI.Navigation;

// Decides which navigation bars are shown with a screen, and animates them during a screen change.
public sealed partial class NavigationView
{
    private readonly List<Routine> barAnimations = [];
    private Routine? barSwitch;

    /// <summary>
    /// Compares with the bars that are visible, not with those that <paramref name="origin"/> lists: a popup leaves the bars as they are
    /// and lists none.
    /// </summary>
    /// <param name="hasLeft">Whether the old screen is out of sight: new bars arrive with the new one.</param>
    private IEnumerator SwitchNavigationBars(int change, Routine? before, NavigationScreenBase? origin, NavigationScreenBase target,
        Func<bool> hasLeft)
    {
        var isPopup = target.ScreenType == UiScreenType.Popup;
        if (isPopup) EnableInputAfter(change);
        // An earlier change of bars ends first, also if a popup has opened and closed since.
        if (before is { IsRunning: true }) yield return before;
        if (isPopup) yield break;

        var leaving = allNavigationBars.Where(bar => IsShown(bar) && !target.NavigationBarType.Contains(bar.BarType))
            .OrderBy(bar => bar.BarType).ToArray();
        var arriving = allNavigationBars.Where(bar =>
            target.NavigationBarType.Contains(bar.BarType) && !(IsShown(bar) && origin?.NavigationBarType.Contains(bar.BarType) == true))
            .OrderBy(bar => bar.BarType).ToArray();

        foreach (var bar in leaving) AnimateBar(bar, bar.TransitionOutType);
        foreach (var bar in leaving) Guard.Run(bar.OnTransitionOutStart, bar);
        if (barAnimations.Count > 0) yield return barAnimations.WaitForMultipleRoutines();
        barAnimations.Clear();
        foreach (var bar in leaving)
        {
            Guard.Run(bar.OnTransitionOutEnd, bar);
            Park(bar);
        }
        while (!hasLeft()) yield return null;

        foreach (var bar in arriving)
        {
            var isNew = !IsShown(bar);
            bar.Object.MoveUnder(navigationLayer);
            bar.Object.Active = true;
            Guard.Run(bar.OnTransitionInStart, bar);
            if (isNew) AnimateBar(bar, bar.TransitionInType);
        }
        if (barAnimations.Count > 0) yield return barAnimations.WaitForMultipleRoutines();
        barAnimations.Clear();
        foreach (var bar in arriving) Guard.Run(bar.OnTransitionInEnd, bar);
        EnableInputAfter(change);
    }

    private void AnimateBar(NavigationBarBase bar, TransitionConfigType type)
    {
        if (FindConfig(type, null) is { } config) barAnimations.Add(Run(Animate(config, bar.Object)));
    }

    private NavigationBarBase? FindBar(UiNavigationBarType type) => allNavigationBars.Find(bar => bar.BarType == type);

    private bool IsShown(NavigationBarBase bar) => bar.Object.Parent == navigationLayer && bar.Object.Active;
}
