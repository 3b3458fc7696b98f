/*
 * Loads, finds and unloads scenes through the engine, which knows them by name. Each method that
 * takes a MoskScene, except IsScenePermanentlyLoaded, first translates it with GetSceneName, so a
 * new scene needs an entry there.
 */
using Engine.Objects;
using Engine.Time;

namespace App.Utility;

/// <summary>Loads the app's scenes by their identifiers.</summary>
public static class SceneUtility
{
    /// <summary>
    /// The two values that are no scenes give an empty name; a number outside the enum throws.
    /// </summary>
    public static string GetSceneName(MoskScene scene) => scene switch
    {
        MoskScene.UNDEFINED or MoskScene.count => "",
        MoskScene.SPLASH => "SplashScene",
        MoskScene.ENTRY => "EntryScene",
        MoskScene.UI => "UI",
        MoskScene.COMMUNITY => "Community",
        MoskScene.PLAYCENTER => "PlayCenter",
        MoskScene.DEVICEUPDATE => "DeviceUpdate",
        MoskScene.ZORV => "ZORVDemoScene",
        _ => throw new ArgumentOutOfRangeException(nameof(scene), scene, null),
    };

    public static bool IsSceneLoaded(MoskScene scene) => Scenes.IsLoaded(GetSceneName(scene));

    /// <summary>Replaces all loaded scenes by <paramref name="scene"/>. The last reported progress is exactly 1.</summary>
    public static async Task LoadSceneAsync(MoskScene scene, Action<float>? progressCallback = null)
    {
        var load = Scenes.Load(GetSceneName(scene));
        // Reports once per frame while loading; a load that is done at once skips the loop, so the
        // callback gets only the final 1.
        for (; !load.IsDone; await Frames.Next()) progressCallback?.Invoke(load.Progress);
        await load;
        progressCallback?.Invoke(1);
    }

    public static async Task LoadSceneAsyncAdditive(MoskScene scene) => await Scenes.Load(GetSceneName(scene), SceneMode.Beside);

    /// <summary>
    /// If the scene is loaded already, progressCallback is not called at all, so don't wait for its
    /// 1.
    /// </summary>
    public static Task LoadSceneAsyncIfNotLoaded(MoskScene scene, Action<float>? progressCallback = null) =>
        IsSceneLoaded(scene) ? Task.CompletedTask : LoadSceneAsync(scene, progressCallback);

    /// <summary>
    /// A scene that is not found counts as unloaded, and the task is complete at once.
    /// </summary>
    public static Task UnloadSceneAsync(MoskScene scene) =>
        Scenes.Find(GetSceneName(scene)) is { } loaded ? Scenes.Unload(loaded) : Task.CompletedTask;

    /// <summary>Sets the scene to which new objects are added.</summary>
    public static void SetActiveScene(MoskScene scene)
    {
        if (Scenes.Find(GetSceneName(scene)) is { } loaded) Scenes.Active = loaded;
    }

    /// <summary>
    /// COMMUNITY wins if PLAYCENTER is loaded too; UI is also the answer when none of these is
    /// loaded.
    /// </summary>
    public static MoskScene GetLoadedScene() =>
        IsSceneLoaded(MoskScene.COMMUNITY) ? MoskScene.COMMUNITY
            : IsSceneLoaded(MoskScene.PLAYCENTER) ? MoskScene.PLAYCENTER
            : MoskScene.UI;

    public static bool IsScenePermanentlyLoaded(MoskScene scene) => scene is MoskScene.UNDEFINED or MoskScene.UI;
}
