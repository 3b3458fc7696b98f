using System.Buffers.Text;
using System.Net;
using System.Net.Sockets;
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
    public const string Verifier = "a-verifier-that-nobody-else-knows-0123456789";

    private int requests;

    /// <summary>Where the service finds the program that signs its user in.</summary>
    public string Return { get; } = $"http://127.0.0.1:{FreePort()}/authresponse";

    private string Address { get; } = host.AddressOf("identity");

    /// <summary>Plays the app, too, to which the service brings the code.</summary>
    public async Task<string> Code(Account account)
    {
        using var app = new HttpListener { Prefixes = { Return + "/" } };
        app.Start();
        var page = await client.GetStringAsync(AuthorizeAddress());
        var request = Regex.Match(page, "name=\"request\" value=\"(\\w+)\"").Groups[1].Value;
        using var form = new FormUrlEncodedContent([new("request", request), new("account", account.Id)]);
        using var answer = await client.PostAsync(Address + "/sign-in", form);
        var told = await app.GetContextAsync();
        told.Response.Close();
        return told.Request.QueryString["code"]!;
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

    private static int FreePort()
    {
        using var socket = new TcpListener(IPAddress.Loopback, 0);
        socket.Start();
        return ((IPEndPoint)socket.LocalEndpoint).Port;
    }

    public string AuthorizeAddress(params (string Name, string Value)[] others)
    {
        var query = new Dictionary<string, string>
        {
            ["client_id"] = "companion",
            ["response_type"] = "code",
            ["redirect_uri"] = Return,
            ["state"] = $"s{requests++}",
            ["nonce"] = "n",
            ["code_challenge_method"] = "S256",
            ["code_challenge"] = Base64Url.EncodeToString(SHA256.HashData(Encoding.ASCII.GetBytes(Verifier))),
        };
        foreach (var (name, value) in others) query[name] = value;
        return $"{Address}/authorize?{string.Join('&', query.Select(pair => $"{pair.Key}={Uri.EscapeDataString(pair.Value)}"))}";
    }
}
