using System.Collections;
using App.Audio;
using App.UI.CanvasCamera;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.Utility;
using Engine;
using Engine.Controls;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.ThreeD;
using Engine.Time;
using Foundation.Logging;
using ProductGlue;

namespace App.Instructions;

/// <summary>
/// Represents the building instructions while they run in their own scene. The page before dissolves into their first step, and their last
/// step into the page that follows.
/// </summary>
public sealed class NavigationScreenZorv : NavigationScreenGeneric<ZORVParameters>
{
    private const int FramesASecond = 30;

    /// <summary>The order of the app's canvas during a visit: in front of the instructions, behind windows for grown-ups.</summary>
    private const int InFront = 1000;

    /// <summary>
    /// In seconds. When the first step takes longer to come, the page gives way to the loading screen, but not earlier: to dissolve takes
    /// the time of which the set needs all.
    /// </summary>
    private const double Dissolving = 0.2, LongestWait = 1;

    private readonly IMoskLogger logger = new MoskLogger<NavigationScreenZorv>();
    private readonly List<Camera> camerasDisabledDuringZorv = [];
    private ZORVLauncher launcher = null!;
    private CanvasCameraContainer canvas = null!;
    private ZORVParameters? parameters;
    private int originalTargetFramerate;
    private bool hasBeenCelebrated, isHere;
    private Tween? dissolve;
    private TaskCompletionSource appIsBack = new();

    /// <summary>Null before the instructions are loaded and as soon as they begin to close.</summary>
    private QelZorvManager? visit;

    public override bool DissolvesIntoNext => true;

    public void InjectDependencies(ZORVLauncher launcher, CanvasCameraContainer canvas)
    {
        this.launcher = launcher;
        this.canvas = canvas;
    }

    public override void PrepareAudio()
    {
        FeedbackEventBus.AmbienceChangeToOff.Publish();
        FeedbackEventBus.MusicChangeToOff.Publish();
    }

    public override string GetNavigationAnalyticsEvent() =>
        parameters is { ZorvNavigationEvent.Length: > 0 } ? parameters.ZorvNavigationEvent : base.GetNavigationAnalyticsEvent();

    public override void OnTransitionInStart()
    {
        dissolve?.Complete(); // the app may still be coming back from the last visit
        camerasDisabledDuringZorv.AddRange(Scenes.FindAll<Camera>());
        appIsBack = new();
        launcher.RegisterOnZORVSceneLoaded(PutAppAway);
        launcher.RegisterOnZORVExitCallback(WaitForApp);
    }

    public override void OnTransitionInEnd()
    {
        (originalTargetFramerate, isHere) = (Loop.FrameRate, true);
        InitializeSubModelLoad().Unawaited();
    }

    public override void OnTransitionOutStart()
    {
        (Loop.FrameRate, isHere) = (originalTargetFramerate, false);
        StopRoutines();
        visit?.RequestExperienceExit(); // another screen was opened meanwhile, for example by a deep link
    }

    public override void OnTransitionOutEnd() => launcher.UnregisterOnZORVSceneLoaded(PutAppAway);

    public override void OnCleanUp() => hasBeenCelebrated = false;

    /// <summary>Not earlier: the page from which the child came may still have lain in the place of the next one.</summary>
    public override void OnReplaced() => Dissolve(1).WhenCompleted(TakeAppOut);

    protected override void SetSpecificParameters(ZORVParameters? parameters) => this.parameters = parameters;

    /// <summary>
    /// Unloads the scene of the previous tab, unless the home field is active or the scene is permanent, and loads the instructions.
    /// </summary>
    private async Task InitializeSubModelLoad()
    {
        var scene = SceneUtility.GetLoadedScene();
        if (!NavigationController.IsFieldActive && !SceneUtility.IsScenePermanentlyLoaded(scene))
            await Try(SceneUtility.UnloadSceneAsync(scene));
        if (parameters is not { } set || !isHere)
        {
            launcher.Forget();
            await ReturnToScene(scene);
            return;
        }
        visit = launcher.Load(set.Sku, set.ModelIdentifier, set.PathIdentifier, set.BagDisabled, () =>
        {
            visit = null;
            canvas.UiRaycaster.CatchesTouches = true; // the last step is still seen, but over
            ReturnToScene(scene).Unawaited();
        }, () =>
        {
            hasBeenCelebrated = true;
            set.BuildCompleteCallback?.Invoke(); // at once, as the app may be closed at the last step
        });
        if (set.ProgressCallback is { } report) visit.SkuProgressUpdated += report;
    }

    private async Task ReturnToScene(MoskScene scene)
    {
        if (!SceneUtility.IsScenePermanentlyLoaded(scene))
        {
            if (!SceneUtility.IsSceneLoaded(scene)) await Try(SceneUtility.LoadSceneAsyncAdditive(scene));
            SceneUtility.SetActiveScene(scene);
        }
        // Nothing is visible here any more, and the navigation may be busy, so the request is repeated until it is granted.
        await Frames.Until(() => !isHere || Leave());
    }

    /// <summary>
    /// Logs an error and continues: a tab without its scene is empty, but without a return to it the whole screen would be.
    /// </summary>
    private async Task Try(Task change)
    {
        try { await change; }
        catch (Exception error) { logger.Error($"A scene could not be changed: {error.Message}"); }
    }

    private bool Leave()
    {
        if (!hasBeenCelebrated || parameters is not { BuildCompleteParameters: { } complete } set)
            return NavigationController.RequestChangeScreen(parameters?.RegularReturnScreen ?? UiScreenType.FieldUi,
                TransitionConfigType.FadeToZORV, TransitionConfigType.FadeFromZORV);
        var comesIn = set.BuildCompleteReturnScreen == UiScreenType.TrainingGroup
            ? TransitionConfigType.TrainingGroupIn
            : TransitionConfigType.FadeFromZORV;
        return NavigationController.RequestChangeScreen(set.BuildCompleteReturnScreen, TransitionConfigType.FadeToZORV, comesIn, complete);
    }

    /// <summary>The app's page stays visible in front of the instructions, which take the touches already.</summary>
    private void PutAppAway()
    {
        SwitchApp(false);
        canvas.UiRaycaster.Order = InFront;
        Loop.FrameRate = FramesASecond; // set only now, as the instructions restore the rate that they found
        Run(ShowInstructions());
    }

    private IEnumerator ShowInstructions()
    {
        var latest = Clock.Now + LongestWait;
        yield return Wait.Until(() => visit is { IsPathOpen: true } || Clock.Now >= latest);
        // The page that led here is over, and must not be seen when the app comes back.
        Dissolve(0).WhenCompleted(() => NavigationController.DeactivateView(UiScreenType.ZorvPreLoadingScreen));
    }

    /// <summary>The last step stays until the app covers it.</summary>
    private Task WaitForApp() => appIsBack.Task;

    private void TakeAppOut()
    {
        launcher.UnregisterOnZORVExitCallback(WaitForApp);
        SwitchApp(true);
        canvas.UiRaycaster.Order = null;
        camerasDisabledDuringZorv.Clear();
        appIsBack.TrySetResult();
    }

    private void SwitchApp(bool on)
    {
        foreach (var camera in camerasDisabledDuringZorv)
            if (camera.Exists()) camera.Object.Active = on;
        canvas.UiRaycaster.CatchesTouches = on;
    }

    private Tween Dissolve(float opacity)
    {
        dissolve?.Kill();
        var app = canvas.UiRaycaster;
        return dissolve = Tween.To(() => app.Opacity, value => app.Opacity = value, opacity, Dissolving).On(app);
    }
}

[Template("Screens/Zorv", Label = NavigationView.ScreenTemplateLabel)]
internal static class ZorvTemplate
{
    internal static NavigationScreenZorv Make() => ScreenBuilding.New("Zorv", "").Add<NavigationScreenZorv>(static screen =>
    {
        screen.Get<Shape>()!.Tint = Color.Clear; // the page before stays visible
        (screen.ScreenType, screen.NavigationAnalyticsEvent) = (UiScreenType.Zorv, "building_instructions");
        // A base screen would clear the history, and returning from a set's page would lead here again. The priority is above that of the
        // page that leads here, so that it stays until the first step is there.
        (screen.ScreenDisplayLayer, screen.ScreenOverlayLayerPriority) = (UiScreenDisplayLayer.Overlay, 5);
        screen.DefaultTransitionInType = TransitionConfigType.None;
        screen.DefaultTransitionOutType = TransitionConfigType.FadeToZORV;
    });
}
