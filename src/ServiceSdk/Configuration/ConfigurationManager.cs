namespace ServiceSdk.Configuration;

/// <summary>The configurations that the services hand out.</summary>
public sealed class ConfigurationManager
{
    /// <summary>There once the account service has started; none only if even the built-in one cannot be read.</summary>
    public ApplicationConfiguration? ApplicationConfiguration { get; internal set; }
}
