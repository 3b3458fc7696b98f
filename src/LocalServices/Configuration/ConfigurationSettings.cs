namespace LocalServices.Configuration;

/// <summary>What the configuration tells the app. It is stored in the service's folder and can be changed on its page.</summary>
public sealed record ConfigurationSettings
{
    /// <summary>Older versions of the app refuse to run.</summary>
    public string MinimumVersion { get; init; } = "0.0";

    /// <summary>Stops every version of the app.</summary>
    public bool KillSwitch { get; init; }

    /// <summary>Older versions of the app offer their user this one; empty for none.</summary>
    public string NewVersion { get; init; } = "";

    /// <summary>From this age on people are grown up; 0 leaves it to the app.</summary>
    public int AdultAge { get; init; }
}
