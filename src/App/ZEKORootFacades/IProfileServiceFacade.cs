using Engine.Pictures;
using ServiceSdk.Profile;

namespace App.ZEKORootFacades;

/// <summary>Who is signed in. Names and ids need a profile.</summary>
public interface IProfileServiceFacade
{
    bool HasUserProfile { get; }

    /// <summary>The last signed-in user's picture.</summary>
    Sprite? AvatarSprite { get; }
    string DisplayName { get; }
    string UserID { get; }

    /// <summary>With the profile once its picture is there, or with none when the account is gone.</summary>
    event Action<IUserProfile?>? OnProfileUpdated;
}
