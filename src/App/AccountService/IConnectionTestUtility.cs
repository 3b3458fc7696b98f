namespace App.AccountService;

/// <summary>Checks whether the internet can be reached.</summary>
public interface IConnectionTestUtility
{
    /// <summary>Prevents the running check from notifying the user.</summary>
    void CancelConnectionCheck();

    /// <summary>Notifies the user if there is no connection.</summary>
    Task<bool> CheckConnectionWithNotification();
    Task<bool> CheckConnection();

    /// <summary>Returns whether the connection uses mobile data.</summary>
    bool IsMobileConnection();
}
