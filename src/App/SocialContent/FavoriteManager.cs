using Foundation.Events;

namespace App.SocialContent;

/// <summary>Tells which posts become favourites and which no longer are, by their ids.</summary>
public static class FavoriteManager
{
    public static readonly Event<string> OnFavoriteAdded = new();
    public static readonly Event<string> OnFavoriteRemoved = new();
}
