using Engine.Injection;

namespace App.Creations.Saving;

internal sealed class ScreenshotInstaller : Installer
{
    public override void InstallBindings()
    {
        Bind<ScreenshotController>().ToInterfaces();
        Bind<ScreenshotView>().ToInterfaces().FromTemplate();
    }
}
