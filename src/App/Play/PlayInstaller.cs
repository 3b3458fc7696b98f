using App.Play.Events;
using App.Play.GameModes;
using Engine.Injection;

namespace App.Play;

internal sealed class PlayInstaller : Installer
{
    public override void InstallBindings()
    {
        Bind<GamePlayEventDataCollection>().From(GamePlayEventDataCollection.Load());
        Bind<GameModeEventDataCollection>().From(GameModeEventDataCollection.Load());
    }
}
