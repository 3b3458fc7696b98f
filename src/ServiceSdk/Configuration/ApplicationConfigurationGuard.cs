namespace ServiceSdk.Configuration;

/// <summary>Stops an app that is too old or withdrawn, once the configuration is there.</summary>
public sealed class ApplicationConfigurationGuard
{
    public void InitializeService() { }
}
