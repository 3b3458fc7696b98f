using Bridges.Permissions;
using Engine.Injection;

namespace App.Figures.Access;

internal sealed class AccessInstaller : Installer
{
    public override void InstallBindings()
    {
        Bind<PermissionsBridge>().ToInterfaces().From(_ => PermissionsBridge.Instance);
        Bind<AccessHandler>().ToInterfaces();
        Bind<PermissionsOrFeaturesAnalytics>().AtOnce();
    }
}
