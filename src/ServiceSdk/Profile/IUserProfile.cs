using Engine.Pictures;

namespace ServiceSdk.Profile;

public enum AccountLevel { None = 0, PlayAccount = 10, EmailVerified = 20 }

/// <summary>The profile of a user.</summary>
public interface IUserProfile
{
    /// <summary>The name that others see.</summary>
    string DisplayName { get; }
    string Username { get; }
    string Country { get; }
    AccountLevel AccountLevel { get; }
    string UserID { get; }
    Texture? Avatar { get; }
    IReadOnlyList<string> Consents { get; }
}
