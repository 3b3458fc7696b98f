using App;
using App.Creations.Community;
using App.Creations.Own;
using App.UI.Navigation;
using Engine.Objects;
using Engine.Time;

namespace Journeys.Walks;

/// <summary>
/// Whom a child has blocked and what it likes is so in the community some time later, or the child was told that it isn't, on whichever
/// page it was by then.
/// </summary>
/// <param name="child">The signed-in child's account; empty if there is none.</param>
internal sealed class CommunityWishes(Walk walk, Func<string> child)
{
    /// <summary>The seconds in which an answer comes, or it is clear that none does.</summary>
    public const double LongestAnswer = 40;

    private readonly Dictionary<(string Kind, string Id), (bool IsWanted, double Since)> wishes = [];
    private string owner = "", failure = "";
    private double ownerSince;
    private bool hasTapped;

    /// <summary>Called whenever the program has started.</summary>
    public void Listen()
    {
        wishes.Clear();
        (owner, failure, ownerSince) = ("", "", 0);
        NavigationEventBus.OnRequestFailed.Subscribe(Hear);
        NavigationEventBus.OnPostGone.Subscribe(post => wishes.Remove(("Reactions", post)));
        NavigationEventBus.OnUserBlocked.Subscribe(user => EndBlocking(user, "MOSK_UI/Notification Not Blocked", isBlocked: true));
        NavigationEventBus.OnUserUnblocked.Subscribe(user => EndBlocking(user, "MOSK_UI/Notification Still Blocked", isBlocked: false));
    }

    /// <summary>The child is about to tap the thumb of the post that is open.</summary>
    public void TapThumb() => hasTapped = true;

    public void Check()
    {
        if (child() != owner)
        {
            wishes.Clear();
            (owner, ownerSince) = (child(), Clock.Now);
        }
        if (owner.Length > 0) LookAtThumb();
        hasTapped = false;
        foreach (var ((kind, id), (isWanted, since)) in wishes.Where(static one => Clock.Now - one.Value.Since > LongestAnswer).ToArray())
        {
            wishes.Remove((kind, id));
            walk.Truth.Claim(IsSo(kind, id) != isWanted, $"{kind}: others than the child believes, and nobody has told it", 0,
                $"{id}: not {isWanted}");
        }
    }

    /// <summary>What the page shows last is what the child believes.</summary>
    private void LookAtThumb()
    {
        if (Walk.Screen != UiScreenType.RemoteUserCreationContent || Scenes.FindAny<NavigationScreenRemoteUserCreation>() is not { } page
            || Walk.Get<INavigationModel>().CurrentParameters is not ScreenParameterUserCreation { MoskInspirationContentData: { } post })
            return;
        var (key, isLiked) = (("Reactions", post.VessaroPostId), page.LikeIcon.Sprite?.Name == "thumb-filled");
        if (hasTapped || wishes.TryGetValue(key, out var wish) && wish.IsWanted != isLiked) wishes[key] = (isLiked, Clock.Now);
    }

    private bool IsSo(string kind, string id) => kind == "Reactions"
        ? walk.Community[kind]?[id]?[owner] is not null
        : walk.Community[kind]?[owner]?.Any(person => (string?)person["UserId"] == id) == true;

    private void Hear(string term)
    {
        failure = term;
        if (term is not ("MOSK_UI/Notification Not Liked" or "MOSK_UI/Notification Still Liked")) return;
        hasTapped = false;
        foreach (var liked in wishes.Keys.Where(static one => one.Kind == "Reactions").ToArray()) wishes.Remove(liked);
    }

    /// <param name="complaint">What has been told right before, if it was in vain.</param>
    private void EndBlocking(string user, string complaint, bool isBlocked)
    {
        // Whoever has asked may have left.
        if (failure != complaint && child() == owner && Clock.Now - ownerSince > LongestAnswer)
            wishes[("Blocked", user)] = (isBlocked, Clock.Now);
        failure = "";
    }
}
