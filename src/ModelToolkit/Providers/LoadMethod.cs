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

/// <summary>The content service's environment.</summary>
public enum ServiceBackend { NONE, PRODUCTION, PROTECTED, QA, DEV }

/// <summary>The configuration's environment; its name is part of file names too.</summary>
public enum WebBackend { NONE, DEV, WEBQA, LIVE }
