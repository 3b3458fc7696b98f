/*
 * Issues random tokens, checks them and revokes them, all through one stored file that each call
 * reads anew under the lock, so that concurrent calls do not overwrite each other's keys.
 */
using System.Security.Cryptography;
using LocalServices.Hosting;

namespace LocalServices.Content;

/// <summary>The tokens that open the protected content. The service for log-ins hands them out.</summary>
public sealed class AccessKeys(ServiceContext context)
{
    private const string File = "access-keys.json";
    private static readonly TimeSpan lifetime = TimeSpan.FromDays(7);

    private readonly Lock gate = new();

    public string Issue()
    {
        // 24 random bytes become 48 hexadecimal digits.
        var token = Convert.ToHexString(RandomNumberGenerator.GetBytes(24));
        lock (gate)
        {
            // Starting from the valid keys also drops expired ones from the file.
            var keys = Valid();
            keys[token] = context.UtcNow + lifetime;
            context.Write(File, keys);
        }
        return token;
    }

    public bool Opens(string? token)
    {
        lock (gate) return token is not null && Valid().ContainsKey(token);
    }

    public void RevokeAll()
    {
        lock (gate) context.Write(File, new Dictionary<string, DateTime>());
    }

    private Dictionary<string, DateTime> Valid() =>
        (context.Read<Dictionary<string, DateTime>>(File) ?? []).Where(key => key.Value > context.UtcNow).ToDictionary();
}
