using App.Audio;
using App.UI.CanvasCamera;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.Utility;
using Engine;
using Engine.Layout;
using Engine.Objects;
using Engine.ThreeD;
using Engine.Time;
using Foundation.Logging;
using ProductGlue;

namespace App.Instructions;

/// <summary>Represents the building instructions while they run in their own scene: hides the app, and shows it again afterwards.</summary>
public sealed class NavigationScreenZorv : NavigationScreenGeneric<ZORVParameters>
{
    private const int FramesASecond = 30;

    private readonly IMoskLogger logger = new MoskLogger<NavigationScreenZorv>();
    private readonly List<Camera> camerasDisabledDuringZorv = [];
    private ZORVLauncher launcher = null!;
    private CanvasCameraContainer canvas = null!;
    private ZORVParameters? parameters;
    private int originalTargetFramerate;
    private bool hasBeenCelebrated, isHere;

    /// <summary>Null before the instructions are loaded and as soon as they begin to close.</summary>
    private QelZorvManager? visit;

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
        camerasDisabledDuringZorv.AddRange(Scenes.FindAll<Camera>());
        launcher.RegisterOnZORVSceneLoaded(PutAppAway);
        launcher.RegisterOnZORVExitCallback(TakeAppOut);
    }

    public override void OnTransitionInEnd()
    {
        (originalTargetFramerate, isHere) = (Loop.FrameRate, true);
        InitializeSubModelLoad().Unawaited();
    }

    public override void OnTransitionOutStart()
    {
        (Loop.FrameRate, isHere) = (originalTargetFramerate, false);
        if (visit is null) return;
        // Another screen was opened meanwhile, for example by a deep link. The instructions would cover it.
        StopListening();
        TakeAppOut();
        visit.RequestExperienceExit();
    }

    public override void OnTransitionOutEnd() => StopListening();

    public override void OnCleanUp() => hasBeenCelebrated = false;

    protected override void SetSpecificParameters(ZORVParameters? parameters) => this.parameters = parameters;

    private void StopListening()
    {
        launcher.UnregisterOnZORVSceneLoaded(PutAppAway);
        launcher.UnregisterOnZORVExitCallback(TakeAppOut);
    }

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
                TransitionConfigType.FadeToZORV, TransitionConfigType.FadeFromZORV, false);
        var comesIn = set.BuildCompleteReturnScreen == UiScreenType.TrainingGroup
            ? TransitionConfigType.TrainingGroupIn
            : TransitionConfigType.FadeFromZORV;
        return NavigationController.RequestChangeScreen(set.BuildCompleteReturnScreen, TransitionConfigType.FadeToZORV, comesIn, complete,
            true, false, null);
    }

    private void PutAppAway()
    {
        ShowApp(false);
        Loop.FrameRate = FramesASecond; // set only now, as the instructions restore the rate that they found
    }

    private void TakeAppOut()
    {
        ShowApp(true);
        camerasDisabledDuringZorv.Clear();
    }

    private void ShowApp(bool visible)
    {
        foreach (var camera in camerasDisabledDuringZorv)
            if (camera.Exists()) camera.Object.Active = visible;
        canvas.UiRaycaster.CatchesTouches = visible;
        canvas.CanvasRect.Object.GetOrAdd<UiGroup>().Opacity = visible ? 1 : 0;
    }
}

[Template("Screens/Zorv", Label = NavigationView.ScreenTemplateLabel)]
internal static class ZorvTemplate
{
    internal static NavigationScreenZorv Make() => ScreenBuilding.New("Zorv", "").Add<NavigationScreenZorv>(static screen =>
    {
        (screen.ScreenType, screen.NavigationAnalyticsEvent) = (UiScreenType.Zorv, "building_instructions");
        // A base screen would clear the history, and returning from a set's page would lead here again.
        (screen.ScreenDisplayLayer, screen.ScreenOverlayLayerPriority) = (UiScreenDisplayLayer.Overlay, 4);
        // Nothing of its own comes in: the instructions take over at once from the colour that covers the screen before.
        screen.DefaultTransitionInType = TransitionConfigType.None;
        screen.DefaultTransitionOutType = TransitionConfigType.FadeToZORV;
    });
}
