using Engine;

namespace ServiceSdk.Configuration;

/// <summary>Address of the account service, without a slash at the end. The program sets these addresses when it starts.</summary>
public static class ServiceHosts
{
    /// <summary>Address of the configuration service, which names all the others. An empty one works as without a network.</summary>
    public static string Configuration { get; set; } = "";

    /// <summary>The page on which people log in for protected content, and the service behind it.</summary>
    public static string ContentKeys { get; set; } = "";

    /// <summary>Completes when the addresses are set.</summary>
    public static Task Ready { get; set; } = Task.CompletedTask;

    static ServiceHosts() => StaticState.Cleared += static () => (Configuration, ContentKeys, Ready) = ("", "", Task.CompletedTask);
}
