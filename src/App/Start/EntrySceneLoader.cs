using System.Collections;
using App.Utility;
using Engine.Objects;

namespace App.Start;

/// <summary>Replaces the splash scene by the entry scene.</summary>
public sealed class EntrySceneLoader : Component
{
    protected override void Started() => Run(Load());

    private IEnumerator Load()
    {
        Scenes.Keep(Object);
        yield return null;
        yield return SceneUtility.LoadSceneAsyncAdditive(MoskScene.ENTRY);
        yield return SceneUtility.UnloadSceneAsync(MoskScene.SPLASH);
        Object.Destroy();
    }
}
