using System.Security.Cryptography;
using LocalServices.Hosting;

namespace LocalServices.Consent;

/// <summary>A question to a grown-up that waits for its answer.</summary>
/// <param name="Account">The child who asks.</param>
/// <param name="Visit">The child's visit to the pages, which may still be open.</param>
/// <param name="Answer">Whether the grown-up has said yes; null before that.</param>
internal sealed record Letter(string Id, string Account, string Visit, DateTime Ends, bool? Answer = null);

/// <summary>The letters to grown-ups. They are kept on the disk, because grown-ups answer in their own time.</summary>
internal sealed class Letters(ServiceContext context)
{
    private const string File = "letters.json";
    private static readonly TimeSpan lifetime = TimeSpan.FromDays(7);
    private readonly Lock gate = new();

    /// <summary>Writes a letter. A child who asks again means the same one, which is good for another week then.</summary>
    public Letter Write(string account, string visit)
    {
        lock (gate)
        {
            var all = Read();
            var id = all.Find(letter => letter.Account == account)?.Id ?? Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(24));
            var letter = new Letter(id, account, visit, context.UtcNow + lifetime);
            context.Write(File, all.Where(other => other.Id != id).Append(letter).ToList());
            return letter;
        }
    }

    public Letter? Find(string id)
    {
        lock (gate) return Read().Find(letter => letter.Id == id);
    }

    /// <summary>The child's own letter.</summary>
    public Letter? From(string? account)
    {
        lock (gate) return Read().Find(letter => letter.Account == account);
    }

    public void Answer(Letter letter, bool isAllowed)
    {
        lock (gate) context.Write(File, Read().Select(one => one.Id == letter.Id ? one with { Answer = isAllowed } : one).ToList());
    }

    private List<Letter> Read() => [.. (context.Read<List<Letter>>(File) ?? []).Where(letter => letter.Ends > context.UtcNow)];
}
