using LocalServices.Hosting;

namespace LocalServices.Identity;

/// <summary>All accounts. A new service begins with a small family.</summary>
public sealed class AccountStore
{
    private const string File = "accounts.json";
    private readonly Lock gate = new();
    private ServiceContext context = null!;

    /// <summary>Raised before an account is deleted and after it, so that the services delete its data.</summary>
    public event Action<Account>? Deleted;

    public IReadOnlyList<Account> All
    {
        get { lock (gate) return Read(); }
    }

    public Account? Find(string? id) => All.FirstOrDefault(account => account.Id == id);

    /// <summary>Adds the account, or replaces the one with the same id.</summary>
    public void Save(Account account)
    {
        lock (gate)
        {
            var all = Read();
            var at = all.FindIndex(known => known.Id == account.Id);
            if (at < 0) all.Add(account);
            else all[at] = account;
            context.Write(File, all);
        }
    }

    public void Delete(Account account)
    {
        Deleted?.Invoke(account); // if that fails, the account is still there to be deleted again
        lock (gate)
        {
            var all = Read();
            if (all.RemoveAll(known => known.Id == account.Id) == 0) return;
            context.Write(File, all);
        }
        Deleted?.Invoke(account); // something may have arrived meanwhile
    }

    internal void Open(ServiceContext context) => this.context = context;

    private List<Account> Read()
    {
        if (context.Read<List<Account?>>(File) is { } stored) return [.. stored.OfType<Account>()];
        List<Account> all =
        [
            New("Mika", isAdult: false) with { Avatar = "pelto", Email = "alex@example.com" },
            New("Noor", isAdult: false) with { Avatar = "lirra", Email = "alex@example.com" },
            New("Alex", isAdult: true) with
            {
                Avatar = "varno",
                Email = "alex@example.com",
                IsEmailVerified = true,
                MaySharePhotos = true,
            },
        ];
        context.Write(File, all);
        return all;
    }

    internal static Account New(string nickname, bool isAdult)
    {
        var id = Guid.NewGuid().ToString();
        return new(id, nickname, $"{nickname.ToLowerInvariant()}.{id[..4]}", isAdult)
        {
            Avatar = Random.Shared.GetItems(AvatarPictures.Names, 1)[0],
        };
    }
}
