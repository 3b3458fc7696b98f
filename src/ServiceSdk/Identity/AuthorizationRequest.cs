using System.Buffers.Text;
using System.Security.Cryptography;
using System.Text;
using ServiceSdk.Http;
using ServiceSdk.Sessions;

namespace ServiceSdk.Identity;

/// <summary>
/// One request to the identity provider's pages. Only its own answer is accepted: the browser brings back the state, the ID
/// token contains the nonce, and the provider exchanges the code for tokens only together with the verifier.
/// </summary>
internal sealed class AuthorizationRequest
{
    private string Challenge => Base64Url.EncodeToString(SHA256.HashData(Encoding.ASCII.GetBytes(Verifier)));

    public string State { get; } = Random();
    public string Nonce { get; } = Random();
    public string Verifier { get; } = Random();

    public string Address(string page, string clientId, string redirectUri, string locale, Pairs more)
    {
        var query = new Pairs
        {
            ["client_id"] = clientId,
            ["response_type"] = "code",
            ["scope"] = ZekoIdSettings.Scope,
            ["redirect_uri"] = redirectUri,
            ["response_mode"] = "query",
            ["state"] = State,
            ["nonce"] = Nonce,
            ["code_challenge"] = Challenge,
            ["code_challenge_method"] = "S256",
            ["ui_locales"] = locale,
        };
        foreach (var (name, value) in more) query[name] = value;
        return page + (page.Contains('?') ? '&' : '?') + query.Encode();
    }

    private static string Random() => Base64Url.EncodeToString(RandomNumberGenerator.GetBytes(32));
}
