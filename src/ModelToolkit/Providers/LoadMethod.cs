namespace ModelToolkit.Providers;

/// <summary>Where an asset comes from.</summary>
public enum LoadMethod
{
    NONE,
    FILESYSTEM,

    /// <summary>Packaged with the program and loaded by name.</summary>
    RESOURCES,
    WEB,

    /// <summary>A packaged file that is read like an answer from the web.</summary>
    STREAMING_ASSETS,
}
