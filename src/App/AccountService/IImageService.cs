using Engine.Pictures;

namespace App.AccountService;

/// <summary>Loads pictures of users and creations as sprites. Returns null if a picture is not available.</summary>
public interface IImageService
{
    /// <summary>Loads a photo of one of the user's own creations.</summary>
    /// <param name="creationId">The creation's number.</param>
    Sprite? FetchCreationSprite(string creationId, bool thumbnail);
    Task<Sprite?> FetchAvatar(string avatarId);

    /// <summary>Loads the user's avatar anew next time, as they may have chosen another one.</summary>
    void ForgetAvatar(string avatarId) { }
    Task<Sprite?> FetchImage(string url, bool useAuthorization);

    /// <summary>Loads a picture that is included in the app.</summary>
    Task<Sprite?> FetchAddressableSprite(string address);
}
