namespace ServiceSdk.Profile;

/// <summary>The profile of the signed-in user.</summary>
public interface IProfileService
{
    IUserProfile? UserProfile { get; }

    /// <summary>Raised when a profile has been downloaded; not when one is cleared.</summary>
    event Action? OnProfileUpdateEvent;

    /// <summary>Null when the service did not give a profile; the one from before then stays.</summary>
    Task<IUserProfile?> Download();

    void Clear();
}
