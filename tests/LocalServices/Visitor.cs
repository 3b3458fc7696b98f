using System.Buffers.Text;
using System.Security.Cryptography;
using System.Text;
using System.Text.RegularExpressions;
using LocalServices.Hosting;
using LocalServices.Identity;
using Newtonsoft.Json.Linq;

namespace LocalServices.Tests;

/// <summary>Signs users in on the sign-in page, as a browser does.</summary>
internal sealed class Visitor(ServiceHost host, HttpClient client)
{
    public const string Return = "http://127.0.0.1:50123/authresponse", Verifier = "a-verifier-that-nobody-else-knows-0123456789";

    private string Address { get; } = host.AddressOf("identity");

    public async Task<string> Code(Account account)
    {
        var page = await client.GetStringAsync(AuthorizeAddress());
        var request = Regex.Match(page, "name=\"request\" value=\"(\\w+)\"").Groups[1].Value;
        using var form = new FormUrlEncodedContent([new("request", request), new("account", account.Id)]);
        using var answer = await client.PostAsync(Address + "/sign-in", form);
        return Regex.Match(answer.Headers.Location!.Query, "code=(\\w+)").Groups[1].Value;
    }

    public async Task<JObject> Tokens(params (string Name, string Value)[] values)
    {
        var all = new Dictionary<string, string>
        {
            ["client_id"] = "companion",
            ["grant_type"] = "authorization_code",
            ["redirect_uri"] = Return,
            ["code_verifier"] = Verifier,
        };
        foreach (var (name, value) in values) all[name] = value;
        using var answer = await client.PostAsync(Address + "/token", new FormUrlEncodedContent(all));
        return JObject.Parse(await answer.Content.ReadAsStringAsync());
    }

    public string AuthorizeAddress(params (string Name, string Value)[] others)
    {
        var query = new Dictionary<string, string>
        {
            ["client_id"] = "companion",
            ["response_type"] = "code",
            ["redirect_uri"] = Return,
            ["state"] = "s",
            ["nonce"] = "n",
            ["code_challenge_method"] = "S256",
            ["code_challenge"] = Base64Url.EncodeToString(SHA256.HashData(Encoding.ASCII.GetBytes(Verifier))),
        };
        foreach (var (name, value) in others) query[name] = value;
        return $"{Address}/authorize?{string.Join('&', query.Select(pair => $"{pair.Key}={Uri.EscapeDataString(pair.Value)}"))}";
    }
}
