using System.Buffers.Text;
using System.Security.Authentication;
using System.Security.Cryptography;
using System.Text;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using ServiceSdk.Configuration;

namespace ServiceSdk.Sessions;

/// <summary>What a JSON Web Token says. Only one that has passed <see cref="Verify"/> proves it.</summary>
internal sealed class WebToken
{
    private const string WrongParts = "Invalid ID token. Must contain 3 parts";
    private static readonly TimeSpan clocksDiffer = TimeSpan.FromMinutes(1);

    private readonly string text;
    private readonly JObject header, claims;

    private WebToken(string text, JObject header, JObject claims) => (this.text, this.header, this.claims) = (text, header, claims);

    public string Subject => Text(claims["sub"]) ?? "";
    public string? Nonce => Text(claims["nonce"]);

    public IReadOnlyList<string>? Consents => List("consents");
    public IReadOnlyList<string>? Refusals => List("refusals");

    /// <summary>All claims, also those without a property of their own.</summary>
    public JObject Claims => claims;

    /// <summary>Null for a text that is no token.</summary>
    public static WebToken? TryRead(string? text)
    {
        try { return text is null ? null : Read(text); }
        catch (AuthenticationException) { return null; }
    }

    public static WebToken Read(string text)
    {
        var parts = text.Split('.');
        if (parts.Length != 3) throw new AuthenticationException(WrongParts);
        try { return new(text, Part(parts[0]), Part(parts[1])); }
        catch (Exception error) when (error is FormatException or JsonException)
        {
            throw new AuthenticationException("Invalid ID token. It cannot be read");
        }

        static JObject Part(string part)
        {
            var json = Encoding.UTF8.GetString(Base64Url.DecodeFromChars(part));
            using var reader = new JsonTextReader(new StringReader(json)) { DateParseHandling = DateParseHandling.None, MaxDepth = 16 };
            return JObject.Load(reader);
        }
    }

    /// <summary>Whether the token has expired. One without an expiry time counts as expired.</summary>
    public bool HasExpired(DateTime utcNow) =>
        claims["exp"] is not JValue { Value: long seconds }
            || utcNow >= DateTime.UnixEpoch.AddSeconds(Math.Clamp(seconds, 0, uint.MaxValue));

    /// <summary>The key with which the token says that it is signed; null if it is not among these.</summary>
    public JsonWebKey? KeyIn(JWKSConfiguration keys) => keys.Keys.Find(key => key.Id == Text(header["kid"]));

    /// <summary>Throws unless the provider has signed the token for this app and it is still valid.</summary>
    public void Verify(OpenIDConfiguration provider, JWKSConfiguration keys, string clientId, DateTime utcNow)
    {
        if (keys.Keys.Count == 0) throw new AuthenticationException("The JWKS configuration doensý contain any keys");
        if (Text(header["alg"]) != "RS256") throw new AuthenticationException("Only RS256 is supported for JWT signature validation");
        var key = KeyIn(keys) ?? throw new AuthenticationException("The ID token is signed with an unknown key");
        if (!IsSignedWith(key)) throw new AuthenticationException("The ID token's signature is wrong");
        if (Text(claims["iss"]) != provider.Issuer) throw new AuthenticationException("The ID token comes from another provider");
        if (!IsFor(clientId)) throw new AuthenticationException("The ID token is for another app");
        if (HasExpired(utcNow - clocksDiffer)) throw new AuthenticationException("The ID token has expired");
    }

    private bool IsSignedWith(JsonWebKey key)
    {
        try
        {
            using var rsa = RSA.Create(new RSAParameters
            {
                Modulus = Base64Url.DecodeFromChars(key.Modulus),
                Exponent = Base64Url.DecodeFromChars(key.Exponent),
            });
            var end = text.LastIndexOf('.');
            return rsa.VerifyData(Encoding.ASCII.GetBytes(text[..end]), Base64Url.DecodeFromChars(text.AsSpan(end + 1)),
                HashAlgorithmName.SHA256, RSASignaturePadding.Pkcs1);
        }
        catch (Exception error) when (error is FormatException or CryptographicException) { return false; }
    }

    private bool IsFor(string clientId) => claims["aud"] switch
    {
        JArray many => many.Any(one => Text(one) == clientId),
        var one => Text(one) == clientId,
    };

    private string[]? List(string claim) => (claims[claim] as JArray)?.Select(entry => $"{entry}").ToArray();

    private static string? Text(JToken? value) => value is JValue { Value: string text } ? text : null;
}
