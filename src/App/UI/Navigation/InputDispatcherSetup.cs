using Engine;
using Engine.Injection;
using Engine.Objects;

namespace App.UI.Navigation;

/// <summary>Removes itself if the scene has an input dispatcher of its own.</summary>
public sealed class InputDispatcherSetup : Component
{
    protected override void Created()
    {
        if (InputDispatcher.Current == Get<InputDispatcher>())
        {
            EngineLog.Info("Using default EventSystem");
            return;
        }
        EngineLog.Info("Multiple EventSystems detected! Destroying default (this) EventSystem");
        Object.Destroy();
    }
}

[Template]
internal static class InputDispatcherTemplate
{
    internal static InputDispatcher Make()
    {
        var made = new SceneObject("InputDispatcher");
        var dispatcher = made.Add<InputDispatcher>();
        made.Add<InputDispatcherSetup>();
        return dispatcher;
    }
}

internal sealed class InputDispatcherInstaller : Installer
{
    public override void InstallBindings() => Bind<InputDispatcher>().FromTemplate().AtOnce();
}
