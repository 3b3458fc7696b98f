namespace App.SocialContent;

/// <summary>Whom the user does not want to see. The service leaves them out only where it knows who asks.</summary>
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
