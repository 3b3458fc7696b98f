using System.Collections;
using App.Atlases;
using App.Counts;
using App.Data;
using App.UI;
using App.UI.Navigation;
using App.Utility;
using Engine;
using Engine.Content;
using Engine.Controls;
using Engine.Injection;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;
using Engine.Time;
using ServiceSdk;
using ServiceSdk.Windows;

namespace App.Start;

/// <summary>
/// Shows a bar while the program loads: the account service, the pictures, the scene with its services, and the screens take a quarter
/// each. The first screen appears out of it: both show the same picture, so that only bar and buttons are seen to change.
/// </summary>
public sealed class UISceneLoader : Component
{
    private const int LoadingSteps = 4;

    /// <summary>
    /// The account service reports no progress: each second the bar gains this fraction of the remaining part of its quarter.
    /// </summary>
    private const float FakeZekoRootLoadingSpeed = 0.25f;

    private AtlasManagementSystem atlasManagementSystem = null!;
    private bool isZekoRootInitialised;
    private int completedLoadingSteps;

    [field: Designed] public Picture ProgressBarFillImage { get; set; } = null!;
    [field: Designed] public bool LoadOnStart { get; set; } = true;

    public void InjectDependencies(AtlasManagementSystem atlasManagementSystem) => this.atlasManagementSystem = atlasManagementSystem;

    public void Load()
    {
        Object.Active = true;
        Run(LoadUI());
    }

    public void SetProgress(float progress) => ProgressBarFillImage.Filled = progress;

    protected override void Started()
    {
        if (LoadOnStart) Load();
        else Object.Active = false;
    }

    private IEnumerator LoadUI()
    {
        Scenes.Keep(Object);
        SetProgress(0);
        yield return null;

        DataRehearsal.Run().Unawaited();
        ZEKORoot.OnInitializeDone += ZekoRootIsInitialised;
        if (Packaged.Load<Template>("UIManager") is { } windows) ZEKORoot.SetUIManager(windows.Copy<UIManager>());
        ZEKORoot.Initialize(false, false);
        for (var progress = 0f; !isZekoRootInitialised; SetSceneLoadProgress(progress))
        {
            yield return null;
            progress += (1 - progress) * Clock.Delta * FakeZekoRootLoadingSpeed;
        }
        completedLoadingSteps = 1;
        AnalyticsEventBus.KeepScreenView("start_loading");
        var preparation = Services.PrepareLarge(); // its installers ask the account service

        while (!atlasManagementSystem.IsReady())
        {
            SetSceneLoadProgress(atlasManagementSystem.Progress());
            yield return null;
        }
        completedLoadingSteps = 2;

        if (SceneUtility.IsSceneLoaded(MoskScene.DEVICEUPDATE))
        {
            SceneUtility.UnloadSceneAsync(MoskScene.DEVICEUPDATE).Unawaited();
            yield return null;
        }
        yield return preparation;
        yield return SceneUtility.LoadSceneAsyncIfNotLoaded(MoskScene.UI, SetSceneLoadProgress);
        completedLoadingSteps = 3;

        if (Scenes.FindAny<NavigationView>() is not { } view)
        {
            EngineLog.Error("Could not find navigation view!");
            yield break;
        }
        while (view.LoadingProgress < 1)
        {
            SetSceneLoadProgress(view.LoadingProgress);
            yield return null;
        }
        completedLoadingSteps = LoadingSteps;
        SetProgress(1);
        while (!view.LoadingComplete) yield return null;
        var picture = Get<Canvas>()!;
        picture.CatchesTouches = false;
        Tween.To(() => picture.Opacity, value => picture.Opacity = value, 0, MotionStyle.PopIn).On(this).WhenCompleted(Object.Destroy);
    }

    private void ZekoRootIsInitialised() => isZekoRootInitialised = true;

    private void SetSceneLoadProgress(float sceneLoadProgress) => SetProgress((completedLoadingSteps + sceneLoadProgress) / LoadingSteps);
}
