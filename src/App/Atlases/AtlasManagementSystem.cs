using System.Collections;
using Engine.Injection;
using Engine.Pictures;
using Engine.Storage;
using Engine.Time;
using Foundation.Logging;

namespace App.Atlases;

/// <summary>The pictures of the app's screens. They are read beside the main thread while the program starts.</summary>
public sealed class AtlasManagementSystem : IInitialize, IDisposable
{
    private readonly IMoskLogger logger = new MoskLogger<AtlasManagementSystem>();
    private Atlas? uiAtlas;

    public void Initialize() => uiAtlas = Atlas.LoadLater(Path.Combine(Folders.Packaged, "atlases", "ui"));
    public void Dispose() => uiAtlas?.Release();

    public bool IsReady() => uiAtlas is { IsLoaded: true };

    /// <summary>From 0 to 1.</summary>
    public float Progress() => uiAtlas?.Progress ?? 0;

    /// <summary>Calls back once, in this call if the pictures are there.</summary>
    public void GetSpriteFromUIAtlas(string spriteName, Action<Sprite> callback)
    {
        logger.Verbose($"Trying to get sprite {spriteName}");
        if (IsReady()) Answer();
        else Routine.Start(AnswerLater());

        IEnumerator AnswerLater()
        {
            yield return Wait.Until(IsReady);
            Answer();
        }

        void Answer()
        {
            if (uiAtlas![spriteName] is { } sprite) callback(sprite);
            else logger.Error($"There is no sprite {spriteName}.");
        }
    }
}

internal sealed class AtlasManagementSystemInstaller : Installer
{
    public override bool IsNeededAtStart => true;

    public override void InstallBindings() => Bind<AtlasManagementSystem>().ToSelfAndInterfaces().AtOnce();
}
