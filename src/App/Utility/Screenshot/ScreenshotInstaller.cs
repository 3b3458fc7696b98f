/*
 * Binds the screenshot controller and its view to their interfaces; the view is made from a
 * template.
 */
using Engine.Injection;

namespace App.Utility.Screenshot;

internal sealed class ScreenshotInstaller : Installer
{
    public override void InstallBindings()
    {
        Bind<ScreenshotController>().ToInterfaces();
        Bind<ScreenshotView>().ToInterfaces().FromTemplate();
    }
}
