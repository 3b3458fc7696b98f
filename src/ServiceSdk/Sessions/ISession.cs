using ServiceSdk.Http;

namespace ServiceSdk.Sessions;

/// <summary>The session of the signed-in account. It survives the program's end.</summary>
public interface ISession
{
    string? AccessToken { get; }

    /// <summary>The consents in the access token, as consent://global/share-photos; null when nobody is signed in.</summary>
    IReadOnlyList<string>? Consents { get; }

    /// <summary>What a grown-up has said no to, in the same form.</summary>
    IReadOnlyList<string>? Refusals { get; }

    bool HasActiveSession();

    /// <summary>Takes new tokens. When the service refuses them, the session is cleared; without a proper answer it stays.</summary>
    Task<HttpResponse> Refresh();
}
