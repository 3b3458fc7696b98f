using Foundation.Events;

namespace App.Data;

/// <summary>Events for added and removed favourites, with the post's identifier.</summary>
public static class FavoriteManager
{
    public static readonly Event<string> OnFavoriteAdded = new();
    public static readonly Event<string> OnFavoriteRemoved = new();
}
