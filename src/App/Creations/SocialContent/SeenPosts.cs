using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using ServiceSdk.Http;

namespace App.Creations.SocialContent;

/// <summary>
/// The posts in the <see cref="SeenContent"/>: lists of each page and language, and favourites one by one. What has been withdrawn must not
/// stay in any of them.
/// </summary>
internal static class SeenPosts
{
    public const string Lists = "posts", ChallengeLists = "challenge-posts";
    private const string Favourites = "post";

    public static string KeyOf(string? postId) => $"{Favourites}-{postId}";

    /// <summary>Returns those of the posts that are stored with their pictures, in the given order.</summary>
    public static async Task<List<SharedPost>> Find(IReadOnlyCollection<string> ids)
    {
        var (wanted, found) = (ids.ToHashSet(), new Dictionary<string, SharedPost>());
        var reader = JsonSerializer.Create(PrivateSettersContractResolver.Settings);
        await SeenContent.Revise(HasPosts, document =>
        {
            // Of a post that stands in lists, too, the favourite counts: there is a list for each language.
            foreach (var post in PostsOf(document))
                if (IdOf(post) is { } id && wanted.Contains(id) && (post == document || !found.ContainsKey(id))
                    && post.ToObject<SharedPost>(reader) is { Images: [{ ImageUrls.Small.Url: { } picture }, ..] } stored
                    && SeenContent.Has(picture)) found[id] = stored;
            return true;
        });
        return [.. ids.Where(found.ContainsKey).Select(id => found[id])];
    }

    public static async Task<HashSet<string>> Ids()
    {
        var ids = new HashSet<string>();
        await SeenContent.Revise(HasPosts, document =>
        {
            ids.UnionWith(PostsOf(document).Select(IdOf).OfType<string>());
            return true;
        });
        return ids;
    }

    /// <summary>Deletes the posts and their pictures.</summary>
    public static async Task Forget(IReadOnlySet<string> ids)
    {
        var pictures = new HashSet<string>();
        await SeenContent.Revise(HasPosts, document =>
        {
            foreach (var post in PostsOf(document).Where(post => IdOf(post) is { } id && ids.Contains(id)).ToArray())
            {
                pictures.UnionWith(post.SelectTokens("..Url").Select(static address => $"{address}"));
                if (post == document) return false;
                post.Remove();
            }
            return true;
        });
        await SeenContent.Remove(pictures);
    }

    private static bool HasPosts(string key) =>
        key.Split('-', 2)[0] is Lists or Favourites || key.StartsWith(ChallengeLists, StringComparison.Ordinal);

    private static IEnumerable<JToken> PostsOf(JToken document) => document is JArray list ? list : [document];
    private static string? IdOf(JToken post) => (string?)(post as JObject)?["Id"];
}
