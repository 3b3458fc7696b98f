namespace App.Utility.Connection;

/// <summary>Whether the internet can be reached.</summary>
public interface IConnectionTestUtility
{
    /// <summary>The check that is under way will not tell the user.</summary>
    void CancelConnectionCheck();

    /// <summary>Tells the user when there is no connection.</summary>
    Task<bool> CheckConnectionWithNotification();
    Task<bool> CheckConnection();

    /// <summary>The connection costs mobile data.</summary>
    bool IsMobileConnection();
}
