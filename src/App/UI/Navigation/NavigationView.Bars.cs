using System.Collections;
using App.UI.Navigation.Bars;
using App.UI.Navigation.Screens;
using Engine.Time;
using Foundation.Timing;

namespace App.UI.Navigation;

// Which bars stand under the screens, and how they come and go beside a change.
public sealed partial class NavigationView
{
    private readonly List<Routine> barAnimations = [];
    private Routine? barSwitch;

    /// <summary>
    /// What counts is which bars are shown, not what the origin lists: a popup leaves them as they are, and says nothing of
    /// them when it goes.
    /// </summary>
    private IEnumerator SwitchNavigationBars(int change, Routine? before, NavigationScreenBase? origin, NavigationScreenBase target)
    {
        var isPopup = target.ScreenType == UiScreenType.Popup;
        if (isPopup) EnableInputAfter(change);
        // Bars that are still on their way arrive first, also when a popup has come and gone since.
        if (before is { IsRunning: true }) yield return before;
        if (isPopup) yield break;

        var leaving = allNavigationBars.Where(bar => IsShown(bar) && !target.NavigationBarType.Contains(bar.BarType)).OrderBy(bar => bar.BarType).ToArray();
        var arriving = allNavigationBars.Where(bar => target.NavigationBarType.Contains(bar.BarType) && !(IsShown(bar) && origin?.NavigationBarType.Contains(bar.BarType) == true))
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
