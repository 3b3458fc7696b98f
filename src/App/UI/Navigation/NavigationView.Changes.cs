using System.Collections;
using App.Counts;
using App.UI.Navigation.Screens;
using App.UI.Navigation.Transitions;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;
using Foundation.Timing;

namespace App.UI.Navigation;

// Plays a screen change. It always runs to its end, even if a hook of a screen or a bar throws: otherwise input would stay switched off.
public sealed partial class NavigationView
{
    /// <summary>Screens that are visible below the current one and do not react to touches.</summary>
    private readonly List<NavigationScreenBase> backgroundScreens = [];
    private NavigationScreenBase? currentActiveScreen;
    private int lastChange;

    private readonly record struct Change(int Number, NavigationScreenBase Target, TransitionConfigType Out, TransitionConfigType In,
        bool DeactivatesOrigin, ScreenParameter? Parameters, NotificationIdentifier? Notification);

    public void ChangeScreen(UiScreenType targetScreenType, bool isInTransition, TransitionConfigType transitionOutType,
        TransitionConfigType transitionInType,
        bool deactivateOriginScreen, ScreenParameter? parameters, NotificationIdentifier? notificationToShowOnOpen)
    {
        var target = GetScreenFromType(targetScreenType);
        if (target == currentActiveScreen || isInTransition) return;
        Run(Play(new(++lastChange, target, transitionOutType, transitionInType, deactivateOriginScreen, parameters,
            notificationToShowOnOpen)));
    }

    /// <summary>Shows a screen directly behind the current one, or behind the screen under a popup.</summary>
    public void ActivateScreenBehind(UiScreenType uiScreenType, bool isMain)
    {
        var screen = GetScreenFromType(uiScreenType);
        var layer = isMain ? mainLayer : overlayLayer;
        screen.Object.Active = true;
        screen.Rect.AnchoredPosition = default;
        screen.Object.MoveUnder(layer);
        var front = currentActiveScreen is { ScreenDisplayLayer: UiScreenDisplayLayer.Popup }
            ? backgroundScreens.LastOrDefault()
            : currentActiveScreen;
        screen.Object.ChildIndex = front?.Object.Parent == layer ? layer.ChildCount - 2 : layer.ChildCount;
    }

    private IEnumerator Play(Change change)
    {
        var (origin, target) = (currentActiveScreen, change.Target);
        var isShown = IsInSight(target);
        Guard.Run(NavigationEventBus.OnScreenChanging.Publish, target.ScreenType);
        if (backgroundScreens.Remove(target)) target.SetInteractable(true);
        var outConfig = FindConfig(change.Out, origin?.DefaultTransitionOutType);
        var inConfig = FindConfig(change.In, target.DefaultTransitionInType);

        target.Object.MoveUnder(LayerOf(target.ScreenDisplayLayer));
        navigationController.SetIsInTransition(true);
        DisableInputDispatcher();
        UpdateBlockers(target.ScreenDisplayLayer);
        yield return null;

        Guard.Run(target.SetParameters, change.Parameters, target);
        var isInstant = inConfig is null && (origin is null || outConfig is null);
        if (isInstant) ChangeAtOnce(origin, target);
        else
        {
            var (leaving, arriving) = Match(origin, target, isShown, outConfig, inConfig);
            // The bars lie above the colour that covers the old screen: they leave with it, and not alone on that colour.
            var (isCovered, hasLeft) = (leaving?.EndColor is not null, false);
            if (isCovered) SwitchBars();
            yield return TransitionOut(origin, target, leaving);
            hasLeft = true;
            // It has moved out of sight, and must not stand in its place again while the target arrives in front of it.
            if (change.DeactivatesOrigin && leaving is { IsStill: false } && target.ScreenType != UiScreenType.Popup)
                origin!.Object.Active = false;
            if (!isCovered) SwitchBars();
            yield return TransitionIn(target, arriving);

            void SwitchBars() => barSwitch = Run(SwitchNavigationBars(change.Number, barSwitch, origin, target, () => hasLeft));
        }

        if (target.NavigationBarType.Count == 0 || isInstant) EnableInputAfter(change.Number);
        if (change.DeactivatesOrigin && origin is not null && target.ScreenType != UiScreenType.Popup) origin.Object.Active = false;
        if (origin is not null) Guard.Run(origin.OnReplaced, origin);
        Guard.Run(NavigationEventBus.OnScreenChanged.Publish, target.ScreenType);
        origin?.CleanNotification();
        if (change.Notification is { } notification) Guard.Run(target.ShowNotification, notification, target);
    }

    private IEnumerator TransitionOut(NavigationScreenBase? origin, NavigationScreenBase target, TransitionConfigBase? config)
    {
        if (origin is null) yield break;
        FadeLayerImage.Tint = FadeLayerImage.Tint.WithOpacity(0);
        FadeLayerImage.On = true;

        Guard.Run(origin.OnTransitionOutStart, origin);
        if (config is not null)
        {
            Routine[] others = [.. LeaveTogether(origin, target, config)];
            yield return Animate(config, origin.Object);
            if (others.Length > 0) yield return others.WaitForMultipleRoutines();
            if (!config.IgnoreAsynchronousCleanup && !IsPrioritized(target, over: origin)
                && CleanUpLater(origin) is { IsCompleted: false } cleaning) yield return cleaning;
        }
        if (target.ScreenDisplayLayer == UiScreenDisplayLayer.Main && backgroundScreens.Count > 0) yield return CleanBackground();
        Guard.Run(origin.OnTransitionOutEnd, origin);
    }

    private IEnumerator TransitionIn(NavigationScreenBase target, TransitionConfigBase? config)
    {
        target.Object.ChildIndex = int.MaxValue;
        if (Prepare(target) is { IsCompleted: false } preparation) yield return preparation;
        LoadingComplete = true;
        Guard.Run(target.PrepareAudio, target);
        target.Object.Active = true;
        Guard.Run(target.OnTransitionInStartBase, target);
        if (config is not null) yield return Animate(config, target.Object);
        FadeLayerImage.On = false;
        FinishChange(target);
    }

    private void ChangeAtOnce(NavigationScreenBase? origin, NavigationScreenBase target)
    {
        target.Object.Active = true;
        if (origin is not null)
        {
            Guard.Run(origin.OnTransitionOutStart, origin);
            Guard.Run(origin.OnTransitionOutEnd, origin);
        }
        LoadingComplete = true;
        target.Object.ChildIndex = int.MaxValue;
        Guard.Run(target.OnTransitionInStartBase, target);
        FinishChange(target);
    }

    private void FinishChange(NavigationScreenBase target)
    {
        if (currentActiveScreen is { } left
            && target.ScreenDisplayLayer is not (UiScreenDisplayLayer.Overlay or UiScreenDisplayLayer.Popup)) Park(left);
        CleanOldScreens(target);
        currentActiveScreen = target;
        navigationController.SetIsInTransition(false);

        Guard.Run(ReportView, target, target);
        Guard.Run(target.OnTransitionInEnd, target);
        foreach (var type in target.NavigationBarType)
            if (FindBar(type) is { } bar) Guard.Run(bar.OnScreenTransitionInEnd, bar);
    }

    private static void ReportView(NavigationScreenBase screen)
    {
        if (screen.GetNavigationAnalyticsEvent() is { Length: > 0 } name) AnalyticsEventBus.NavigationEvent.Publish(name);
    }

    private void CleanOldScreens(NavigationScreenBase next)
    {
        if (currentActiveScreen is not { } old) return;
        var layer = next.ScreenDisplayLayer;
        foreach (var screen in backgroundScreens.FindAll(screen => IsReplaced(screen, next)))
        {
            backgroundScreens.Remove(screen);
            CleanUp(screen);
        }
        if (StaysBehind(old, next))
        {
            backgroundScreens.Add(old);
            old.SetInteractable(false);
        }
        else CleanUp(old);
        foreach (var screen in backgroundScreens) PutInPlace(screen); // the new screen may have appeared as they left

        if (layer != UiScreenDisplayLayer.Main) return;
        // Screens that were shown behind another one and never came to the front are hidden too.
        foreach (var screen in allScreens)
            if (screen != next && screen.Object.Active) Park(screen);
        navigationController.ClearHistory();
    }

    private static bool IsReplaced(NavigationScreenBase screen, NavigationScreenBase next) =>
        next.ScreenDisplayLayer == UiScreenDisplayLayer.Main
            || screen.ScreenDisplayLayer >= next.ScreenDisplayLayer && screen.ScreenDisplayLayer != UiScreenDisplayLayer.Popup
                && !IsPrioritized(next, over: screen);

    private IEnumerator CleanBackground()
    {
        foreach (var screen in backgroundScreens)
        {
            if (screen.Object.Active && CleanUpLater(screen) is { IsCompleted: false } cleaning) yield return cleaning;
            CleanUp(screen);
        }
        backgroundScreens.Clear();
    }

    private void CleanUp(NavigationScreenBase screen)
    {
        Guard.Run(screen.OnCleanUp, screen);
        Park(screen);
        screen.SetInteractable(true);
    }

    /// <summary>
    /// Hides a screen or bar and resets its position, scale and opacity: the next change may play no animation that would do so.
    /// </summary>
    private void Park(Component thing)
    {
        thing.Object.Active = false;
        thing.Object.MoveUnder(hiddenLayer);
        PutInPlace(thing);
    }

    private static void PutInPlace(Component thing)
    {
        (thing.Rect.Position2, thing.Rect.LocalScale) = (default, System.Numerics.Vector3.One);
        if (thing.Get<UiGroup>() is { } group) group.Opacity = 1;
    }

    private IEnumerator Animate(TransitionConfigBase config, SceneObject thing)
    {
        if (!config.Init(thing, (currentActiveScreen ?? (Component)this).Rect, FadeLayerImage))
        {
            logger.Warning($"Transition {config} is not valid! Is it already playing?");
            yield break;
        }
        while (!config.Animate()) yield return null;
        yield return null;
        config.End();
    }

    private TransitionConfigBase? FindConfig(TransitionConfigType asked, TransitionConfigType? standard) =>
        transitionConfigs.GetValueOrDefault(asked == TransitionConfigType.Default ? standard ?? TransitionConfigType.None : asked);

    private void UpdateBlockers(UiScreenDisplayLayer layer)
    {
        Show(mainLayerBlocker, layer == UiScreenDisplayLayer.Overlay);
        Show(overlayLayerBlocker, layer == UiScreenDisplayLayer.Popup);

        static void Show(NavigationInteractionBlocker blocker, bool isShown)
        {
            if (isShown) blocker.Show();
            else blocker.Hide();
        }
    }

    /// <summary>Does nothing if a later change is running: that one has switched input off, and switches it on at its end.</summary>
    private void EnableInputAfter(int change)
    {
        if (change == lastChange) EnableInputDispatcher();
    }

    private SceneObject LayerOf(UiScreenDisplayLayer layer) => layer switch
    {
        UiScreenDisplayLayer.Main => mainLayer,
        UiScreenDisplayLayer.Overlay => overlayLayer,
        UiScreenDisplayLayer.Popup => popupLayer,
        _ => throw new ArgumentOutOfRangeException(nameof(layer), layer, "No screen is shown there."),
    };

    private static bool IsPrioritized(NavigationScreenBase next, NavigationScreenBase over) =>
        next.ScreenDisplayLayer == UiScreenDisplayLayer.Overlay && over.ScreenDisplayLayer == UiScreenDisplayLayer.Overlay
        && over.ScreenOverlayLayerPriority < next.ScreenOverlayLayerPriority;

    private async Task Prepare(NavigationScreenBase screen)
    {
        try
        {
            await screen.PrepareScreenAsync();
            await Picture.PaintBelow(screen.Object);
        }
        catch (Exception error) { logger.Error($"Failed at preparing screen {screen.ScreenType}", error); }
    }

    private async Task CleanUpLater(NavigationScreenBase screen)
    {
        try { await screen.CleanUpScreenAsync(); }
        catch (Exception error) { logger.Error($"Failed at cleaning up screen {screen.ScreenType}", error); }
    }
}
