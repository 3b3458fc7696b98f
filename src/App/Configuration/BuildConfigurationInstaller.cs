using Engine.Injection;

namespace App.Configuration;

internal sealed class BuildConfigurationInstaller : Installer
{
    public override bool IsNeededAtStart => true;

    public override void InstallBindings() =>
        Bind<BuildConfiguration>().From(new BuildConfiguration { AppStoreType = DeveloperMode.Store, BuildVariant = BuildVariant.Release });
}
