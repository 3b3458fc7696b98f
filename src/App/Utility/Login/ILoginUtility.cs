namespace App.Utility.Login;

/// <summary>The user's account as the screens see it.</summary>
public interface ILoginUtility
{
    event Action<bool>? OnAuthenticationChanged;

    bool IsAuthenticated { get; }

    Task RefreshLoginSession();

    /// <summary>Returns whether consent may be requested again, which is the case if this has not happened within the last day.</summary>
    bool HasRequestedConsentRecently();
    Task AttemptLogin();
    Task AttemptLogout();
    Task InitiateVpcFlowAsync(Action? vpcFlowSuccessAction);
    void AttemptEditProfile();
}
