using App.Data.UserData;
using Engine.Injection;
using static App.UiScreenType;

namespace App.Atlases;

/// <summary>Releases atlases when a screen opens that does not need them.</summary>
internal sealed class AtlasRelease(AtlasManagementSystem atlases, CollectionRoom collection) : IInitialize, IDisposable
{
    public void Initialize() => NavigationEventBus.OnScreenChanged.Subscribe(ScreenChanged);
    public void Dispose() => NavigationEventBus.OnScreenChanged.Unsubscribe(ScreenChanged);

    private void ScreenChanged(UiScreenType screen)
    {
        switch (screen)
        {
            case Community or ZorvPreLoadingScreen:
                atlases.ReleaseCollectablesAtlas();
                ReleaseSets();
                break;
            case FieldUi:
                atlases.ReleaseTrainingAtlas();
                atlases.ReleaseRecapAtlas();
                atlases.ReleaseCollectablesAtlas();
                atlases.ReleaseFigureAtlas();
                break;
            case TrainingGroup or SetCatalogBundleScreen:
                atlases.ReleaseAllBoxAtlases(kept: collection.GetContentDataInDigitalCollection());
                break;
            case PlayCenter:
                atlases.ReleaseGameModeThumbnail();
                atlases.ReleaseTrainingAtlas();
                ReleaseSets();
                break;
            case DeviceRoster or PeltoAndSettings:
                atlases.ReleaseAllBoxAtlases();
                break;
            case SetCatalogScreen:
                atlases.ReleaseAllFieldAtlases();
                atlases.ReleaseAllBiomeAtlases();
                break;
            case DeepLinkIntro:
                atlases.ReleaseTrainingAtlas();
                break;
        }
    }

    private void ReleaseSets()
    {
        atlases.ReleaseAllFieldAtlases();
        atlases.ReleaseAllBoxAtlases();
        atlases.ReleaseAllBiomeAtlases();
    }
}

internal sealed class AtlasReleaseInstaller : Installer
{
    public override void InstallBindings() => Bind<AtlasRelease>();
}
