using App.AccountService;
using Engine.Time;

namespace App.Creations.SocialContent;

/// <summary>
/// The users whom the user has blocked. The service excludes their posts only from requests that identify the user. The list is also
/// stored for each account, as posts that were seen before are shown without a network.
/// </summary>
public sealed class BlockedPeople : IDisposable
{
    private readonly IProfileServiceFacade profile;
    private readonly IIdServiceFacade accounts;
    private HashSet<string> ids = [];

    public BlockedPeople(IProfileServiceFacade profile, IIdServiceFacade accounts)
    {
        (this.profile, this.accounts) = (profile, accounts);
        accounts.AccountErased += Delete;
    }

    private string StoredAs => KeyOf(profile.CurrentUser);

    /// <summary>Grows whenever the child blocks or unblocks somebody: lists that were asked for before do not know of it.</summary>
    public int Deeds { get; private set; }

    /// <summary>Raised when the list is another one, so that posts can disappear.</summary>
    public event Action? Changed;

    public bool Contains(string? userId) => userId is not null && ids.Contains(userId);

    public void Add(string userId)
    {
        Deeds++;
        Replace([.. ids, userId]);
    }

    public void Remove(string userId)
    {
        Deeds++;
        Replace(ids.Where(one => one != userId));
    }

    public void Replace(IEnumerable<string> userIds)
    {
        if (Take([.. userIds])) SeenContent.Keep(StoredAs, ids.ToArray());
    }

    /// <summary>Called when the user has signed out. The stored list stays for the next sign-in.</summary>
    public void Forget() => Take([]);

    public void Dispose() => accounts.AccountErased -= Delete;

    /// <summary>Adds the stored users, for the time until the service tells who is blocked.</summary>
    public async Task Recall()
    {
        var key = StoredAs;
        var stored = await SeenContent.Recall<string[]>(key) ?? [];
        if (key == StoredAs) Take([.. ids, .. stored]); // another user may have signed in since
    }

    private static string KeyOf(string account) => $"blocked-people-{account}";
    private static void Delete(string account) => SeenContent.Remove([KeyOf(account)]).Unawaited();

    private bool Take(HashSet<string> next)
    {
        if (next.SetEquals(ids)) return false;
        ids = next;
        Changed?.Invoke();
        return true;
    }
}
