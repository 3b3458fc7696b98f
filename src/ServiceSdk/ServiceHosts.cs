using Engine;

namespace ServiceSdk;

/// <summary>Where the account service answers, without a slash at the end. The program sets them when it starts.</summary>
public static class ServiceHosts
{
    /// <summary>Knows where everything else is. Empty is as without a network.</summary>
    public static string Configuration { get; set; } = "";

    /// <summary>The page on which people log in for protected content, and the service behind it.</summary>
    public static string ContentKeys { get; set; } = "";

    /// <summary>Ends when the addresses stand.</summary>
    public static Task Ready { get; set; } = Task.CompletedTask;

    static ServiceHosts() => EngineRun.Cleared += static () => (Configuration, ContentKeys, Ready) = ("", "", Task.CompletedTask);
}
