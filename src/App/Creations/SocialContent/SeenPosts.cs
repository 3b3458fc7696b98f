using Newtonsoft.Json.Linq;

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
