using System.Security.Cryptography;
using System.Text;
using LocalServices.Hosting;

namespace LocalServices.Identity;

/// <summary>
/// The sign-ins on all devices. Each renewal replaces the refresh token. The previous token still works, because the answer
/// with its successor may have been lost on the way; an older one must have been stolen, and ends the sign-in for both
/// sides.
/// </summary>
internal sealed class SignIns(ServiceContext context)
{
    private const string File = "sign-ins.json";
    private static readonly TimeSpan lifetime = TimeSpan.FromDays(90);
    private readonly Lock gate = new();

    /// <summary>Gives the sign-in's id and its first refresh token.</summary>
    public (string Id, string Token) Begin(string account)
    {
        lock (gate)
        {
            var all = Read();
            var (id, secret) = (Random(12), Random(32));
            all.Add(new(id, account, Hash(secret), null, context.UtcNow + lifetime));
            context.Write(File, all);
            return (id, $"{id}.{secret}");
        }
    }

    /// <summary>Null for a token that is unknown, too old, or was used long ago.</summary>
    public (string Id, string Account, string Token)? Renew(string? token)
    {
        if (token?.Split('.') is not [var id, var secret]) return null;
        lock (gate)
        {
            var all = Read();
            var at = all.FindIndex(one => one.Id == id);
            if (at < 0) return null;
            var (known, hash) = (all[at], Hash(secret));
            if (known.IsAccountDeleted) return null;
            if (hash != known.Current && hash != known.Previous)
            {
                all.RemoveAt(at);
                context.Write(File, all);
                return null;
            }
            // A clock that stands back for a while must not shorten the sign-in: it would be over as soon as the clock is right again.
            var (next, ends) = (Random(32), context.UtcNow + lifetime);
            all[at] = known with { Current = Hash(next), Previous = hash, Ends = ends > known.Ends ? ends : known.Ends };
            context.Write(File, all);
            return (id, known.Account, $"{id}.{next}");
        }
    }

    public bool Holds(string? id)
    {
        lock (gate) return Read().Exists(one => one.Id == id && !one.IsAccountDeleted);
    }

    /// <summary>Ends the sign-ins of a deleted account. They are remembered, so that its devices can be told why.</summary>
    public void AccountDeleted(string account)
    {
        lock (gate)
            context.Write(File, Read().Select(one => one.Account == account ? one with { IsAccountDeleted = true } : one).ToList());
    }

    /// <summary>Whether the refresh token belongs to an account that was deleted.</summary>
    public bool IsOfDeletedAccount(string? token)
    {
        if (token?.Split('.') is not [var id, var secret]) return false;
        var hash = Hash(secret);
        lock (gate) return Read().Exists(one => one.Id == id && one.IsAccountDeleted && (hash == one.Current || hash == one.Previous));
    }

    public void EndAll(string account)
    {
        lock (gate) context.Write(File, Read().Where(one => one.Account != account).ToList());
    }

    private List<SignIn> Read() => [.. (context.Read<List<SignIn>>(File) ?? []).Where(one => one.Ends > context.UtcNow)];

    private static string Random(int bytes) => Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(bytes));
    private static string Hash(string secret) => Convert.ToHexStringLower(SHA256.HashData(Encoding.ASCII.GetBytes(secret)));

    /// <summary>Holds only hashes of the tokens, so that nothing in the file can be used to sign in.</summary>
    private sealed record SignIn(string Id, string Account, string Current, string? Previous, DateTime Ends,
        bool IsAccountDeleted = false);
}
