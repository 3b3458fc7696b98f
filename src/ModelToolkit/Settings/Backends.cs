namespace ModelToolkit.Settings;

/// <summary>The content service's environment.</summary>
public enum ServiceBackend { NONE, PRODUCTION, PROTECTED, QA, DEV }

/// <summary>The configuration's environment; its name is part of file names too.</summary>
public enum WebBackend { NONE, DEV, WEBQA, LIVE }
