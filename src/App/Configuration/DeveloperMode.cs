using Engine;

namespace App.Configuration;

/// <summary>What the program was started with for those who make it; nothing of it is there for anybody else.</summary>
public static class DeveloperMode
{
    static DeveloperMode() => EngineRun.Cleared += static () => (IsOn, IsContentProtected) = (false, false);

    /// <summary>With tools over the app and the building instructions.</summary>
    public static bool IsOn { get; set; }

    /// <summary>The instructions come from the protected service, which takes edited ones.</summary>
    public static bool IsContentProtected { get; set; }
}
