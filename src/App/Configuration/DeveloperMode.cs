using Engine;

namespace App.Configuration;

/// <summary>Developer options that are set on the command line. All are off for users.</summary>
public static class DeveloperMode
{
    static DeveloperMode() => EngineRun.Cleared += static () => (IsOn, IsContentProtected) = (false, false);

    /// <summary>Whether developer tools are shown over the app and the building instructions.</summary>
    public static bool IsOn { get; set; }

    /// <summary>Whether instructions come from the protected service, which accepts edited ones.</summary>
    public static bool IsContentProtected { get; set; }
}
