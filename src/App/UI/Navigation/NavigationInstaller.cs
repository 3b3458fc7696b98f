using App.UI.Popups;
using Engine.Injection;

namespace App.UI.Navigation;

internal sealed class NavigationInstaller : Installer
{
    public override void InstallBindings()
    {
        Bind<NavigationView>().ToSelfAndInterfaces().FromFound();
        Bind<NavigationController>().ToInterfaces();
        Bind<NavigationModel>().ToInterfaces();
        Bind<ScreenFactory>();
        Bind<NavigationBarFactory>();
        Bind<OwnerQuestions>();
    }
}
