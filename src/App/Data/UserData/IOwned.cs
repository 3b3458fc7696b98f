namespace App.Data.UserData;

/// <summary>
/// Saved data that belongs to an account. Every account has its own on this device; <see cref="OwnerRoom"/> shows that of the account
/// that is signed in.
/// </summary>
public interface IOwned : IKept
{
    /// <summary>Called when the user has signed out. The data stays on display.</summary>
    void HasSignedOut()
    {
    }

    /// <summary>
    /// Adds what was earned while nobody was signed in: whatever is new in <paramref name="shown"/>. Removals are not taken over, because
    /// they may concern another account's progress.
    /// </summary>
    /// <param name="shown">The data that was on display until now.</param>
    /// <param name="before">The same data when the last user signed out.</param>
    void Receive(IOwned shown, IOwned before);
}
