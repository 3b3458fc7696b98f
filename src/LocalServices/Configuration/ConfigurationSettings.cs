namespace LocalServices.Configuration;

/// <summary>What its owner tells the app from afar. It stands in the service's folder, and can be changed on its page.</summary>
public sealed record ConfigurationSettings
{
    /// <summary>Older apps stop.</summary>
    public string MinimumVersion { get; init; } = "0.0";

    /// <summary>No app runs any longer.</summary>
    public bool KillSwitch { get; init; }

    /// <summary>Older apps offer their user the new version; empty for none.</summary>
    public string NewVersion { get; init; } = "";

    /// <summary>From this age on people are grown up; 0 leaves it to the app.</summary>
    public int AdultAge { get; init; }
}
