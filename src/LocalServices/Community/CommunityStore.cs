using LocalServices.Hosting;

namespace LocalServices.Community;

public sealed record BlockedPerson(string UserId, string UserName);

/// <summary>The community's data, in one file. Only one change runs at a time.</summary>
internal sealed class CommunityStore(ServiceContext context)
{
    private const string File = "community.json";
    private readonly Lock gate = new();

    public sealed class Document
    {
        public List<Post> Posts { get; init; } = [];

        /// <summary>The blocked people of each account.</summary>
        public Dictionary<string, List<BlockedPerson>> Blocked { get; init; } = [];

        /// <summary>By post: the accounts that have reported it, and do not see it any more.</summary>
        public Dictionary<string, HashSet<string>> Reports { get; init; } = [];

        /// <summary>The reported posts at which a grown-up has looked since.</summary>
        public HashSet<string> LookedAt { get; init; } = [];

        /// <summary>The packaged posts that a grown-up does not want to be shown.</summary>
        public HashSet<string> Hidden { get; init; } = [];

        /// <summary>By post: each account's reaction.</summary>
        public Dictionary<string, Dictionary<string, string>> Reactions { get; init; } = [];
    }

    public T Read<T>(Func<Document, T> read)
    {
        lock (gate) return read(Open());
    }

    public T Change<T>(Func<Document, T> change)
    {
        lock (gate)
        {
            var document = Open();
            var result = change(document);
            context.Write(File, document);
            return result;
        }
    }

    private Document Open()
    {
        var (document, now) = (context.Read<Document>(File) ?? new(), context.UtcNow);
        if (!document.Posts.Exists(post => post.BeganWaiting > now)) return document;
        // The clock has been set back since. Their time of waiting begins again, as it would otherwise not end for as long as that.
        foreach (var (at, post) in document.Posts.Index().ToArray())
            if (post.BeganWaiting > now) document.Posts[at] = post with { WaitingSince = now };
        context.Write(File, document);
        return document;
    }
}
