using Engine.Injection;

namespace UiTools.Display;

/// <summary>Watches the display for as long as the program runs.</summary>
internal sealed class DisplayInstaller : Installer
{
    public override bool IsNeededAtStart => true;

    public override void InstallBindings() => Bind<Watcher>();

    private sealed class Watcher : IInitialize, IDisposable
    {
        private IDisposable? watch;

        public void Initialize() => watch = InterfaceEvents.Start();
        public void Dispose() => watch?.Dispose();
    }
}
