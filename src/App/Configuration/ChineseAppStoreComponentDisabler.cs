using Engine.Objects;

namespace App.Configuration;

/// <summary>Hides its object if the app comes from a Chinese app store.</summary>
public sealed class ChineseAppStoreComponentDisabler : Component
{
    private BuildConfiguration buildConfig = null!;

    public void InjectDependencies(BuildConfiguration buildConfig) => this.buildConfig = buildConfig;

    protected override void Started()
    {
        if (buildConfig.IsChineseAppStore()) Object.Active = false;
    }
}
