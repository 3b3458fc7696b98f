using Engine.Pictures;

namespace ServiceSdk.Profile;

public enum AvatarImageType { Head = 0, BigHead = 1, Large = 2 }

/// <summary>The pictures that people have chosen for themselves.</summary>
public interface IAvatarService
{
    Task<Texture?> FetchAvatar(string userGuid, AvatarImageType avatarType);
}
