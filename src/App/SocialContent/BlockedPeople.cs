namespace App.SocialContent;

/// <summary>
/// The users whom the user has blocked. The service excludes their posts only from requests that identify the user. The list is also
/// stored, as posts that were seen before are shown without a network.
/// </summary>
public sealed class BlockedPeople
{
    private const string StoredAs = "blocked-people";
    private HashSet<string> ids = [];

    /// <summary>Raised when the list is another one, so that posts can disappear.</summary>
    public event Action? Changed;

    public bool Contains(string? userId) => userId is not null && ids.Contains(userId);

    public void Add(string userId) => Replace([.. ids, userId]);
    public void Remove(string userId) => Replace(ids.Where(one => one != userId));

    public void Replace(IEnumerable<string> userIds)
    {
        if (Take([.. userIds])) SeenContent.Keep(StoredAs, ids.ToArray());
    }

    /// <summary>Adds the stored users, for the time in which the service does not tell who is blocked.</summary>
    public async Task Recall()
    {
        var stored = await SeenContent.Recall<string[]>(StoredAs) ?? [];
        Take([.. ids, .. stored]);
    }

    private bool Take(HashSet<string> next)
    {
        if (next.SetEquals(ids)) return false;
        ids = next;
        Changed?.Invoke();
        return true;
    }
}
