namespace App.SocialContent;

/// <summary>The users whom the user has blocked. The service excludes their posts only from requests that identify the user.</summary>
public sealed class BlockedPeople
{
    private readonly HashSet<string> ids = [];

    public bool Contains(string? userId) => userId is not null && ids.Contains(userId);
    public void Add(string userId) => ids.Add(userId);
    public void Remove(string userId) => ids.Remove(userId);

    public void Replace(IEnumerable<string> userIds)
    {
        ids.Clear();
        ids.UnionWith(userIds);
    }
}
