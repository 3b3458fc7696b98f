using System.Buffers.Text;
using System.Security.Cryptography;
using System.Text;
using Engine;
using Engine.Storage;
using LocalServices.Hosting;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace LocalServices.Identity;

/// <summary>Signs tokens with a key that never leaves the service, and recognizes its own.</summary>
internal sealed class TokenSigner
{
    private const string File = "signing-key.json";

    private readonly RSA rsa = RSA.Create(2048);
    private readonly string id;

    public TokenSigner(ServiceContext context)
    {
        try
        {
            if (!TryImport(context.Read<StoredKey>(File)?.Key))
                context.Write(File, new StoredKey(Convert.ToBase64String(rsa.ExportRSAPrivateKey())));
        }
        catch (Exception error) when (SafeFile.IsOutOfReach(error))
        {
            // The next start uses the key in the file again.
            EngineLog.Warning($"This run's tokens end with it: {error.Message}");
        }
        id = Base64Url.EncodeToString(SHA256.HashData(rsa.ExportRSAPublicKey()))[..16];
    }

    /// <summary>What others need to check a signature.</summary>
    public object PublicKeys
    {
        get
        {
            var key = rsa.ExportParameters(includePrivateParameters: false);
            var (n, e) = (Base64Url.EncodeToString(key.Modulus), Base64Url.EncodeToString(key.Exponent));
            return new { keys = new[] { new { kty = "RSA", use = "sig", alg = "RS256", kid = id, n, e } } };
        }
    }

    public string Sign(JObject claims)
    {
        var text = $"{Part(new JObject { ["alg"] = "RS256", ["typ"] = "JWT", ["kid"] = id })}.{Part(claims)}";
        lock (rsa)
        {
            var signature = rsa.SignData(Encoding.ASCII.GetBytes(text), HashAlgorithmName.SHA256, RSASignaturePadding.Pkcs1);
            return $"{text}.{Base64Url.EncodeToString(signature)}";
        }

        static string Part(JObject json) => Base64Url.EncodeToString(Encoding.UTF8.GetBytes(json.ToString(Formatting.None)));
    }

    /// <summary>Null unless this service has signed the token and it is still valid.</summary>
    public JObject? Read(string token, DateTime utcNow)
    {
        try
        {
            var end = token.LastIndexOf('.');
            if (end < 0) return null;
            var (text, signature) = (Encoding.ASCII.GetBytes(token[..end]), Base64Url.DecodeFromChars(token.AsSpan(end + 1)));
            lock (rsa)
                if (!rsa.VerifyData(text, signature, HashAlgorithmName.SHA256, RSASignaturePadding.Pkcs1)) return null;
            var claims = JObject.Parse(Encoding.UTF8.GetString(Base64Url.DecodeFromChars(token.Split('.')[1])));
            return DateTime.UnixEpoch.AddSeconds((long)claims["exp"]!) > utcNow ? claims : null;
        }
        catch (FormatException) { return null; }
    }

    /// <summary>Without its old key the service signs with a new one; people only have to renew their tokens.</summary>
    private bool TryImport(string? key)
    {
        if (key is null) return false;
        try
        {
            rsa.ImportRSAPrivateKey(Convert.FromBase64String(key), out _);
            return true;
        }
        catch (Exception error) when (error is FormatException or CryptographicException) { return false; }
    }

    private sealed record StoredKey(string Key);
}
