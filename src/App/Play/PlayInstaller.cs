using App.Play.GameModes;
using App.Toys.Levels;
using Engine.Injection;

namespace App.Play;

internal sealed class PlayInstaller : Installer
{
    public override void InstallBindings()
    {
        Bind<GamePlayEventDataCollection>().From(GamePlayEventDataCollection.Load());
        Bind<GameModeEventDataCollection>().From(GameModeEventDataCollection.Load());
        Bind<GameModel>().ToInterfaces().AtOnce();
        Bind<GameController>().ToSelfAndInterfaces().AtOnce();
        Bind<GameModeProvider>().ToSelfAndInterfaces().AtOnce();
        Bind<PlayLauncher>().ToSelfAndInterfaces();
    }
}
