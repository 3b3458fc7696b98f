using App.Configuration;
using ServiceSdk.Windows;

namespace App.AccountService;

/// <summary>Access to the account service's windows and the user's answers.</summary>
public interface IUIManagerFacade
{
    void ShowParentalGate(Action<Result> resultCallback, bool closeCurrent);
    void CloseCurrentWindow();

    /// <summary>Closes all windows; whoever has opened them gets no answer from the user.</summary>
    void CloseWindows();

    /// <summary>Asks for the year of birth. The answer is saved before <paramref name="onComplete"/> is called.</summary>
    void OpenWindow(Action<AgeGateResponseModel> onComplete, bool closeCurrent);

    /// <summary>As above, but the user can go back; the saved answer stays then.</summary>
    void OfferWindow(Action<AgeGateResponseModel> onComplete, bool closeCurrent);
    AgeGateStatus GetStatus();

    /// <summary>Returns whether the user has agreed to usage statistics.</summary>
    bool HasTrackingConsent();

    /// <summary>Raised when the user may have given or withdrawn the consent.</summary>
    event Action? OnTrackingConsentChanged;
    void RevokeTrackingConsent();
    void GrantTrackingConsent();

    /// <summary>Replaces the saved answer.</summary>
    void OnClosedEvent(AgeGateResponseModel response);
}

public sealed class UIManagerFacade(UIManager uiManager, BuildConfiguration buildConfiguration) : IUIManagerFacade
{
    public event Action? OnTrackingConsentChanged
    {
        add => uiManager.OnAgeGateAnswerChanged += value;
        remove => uiManager.OnAgeGateAnswerChanged -= value;
    }

    public void ShowParentalGate(Action<Result> resultCallback, bool closeCurrent) =>
        uiManager.ShowParentalGateModern(resultCallback, closeCurrent, hideCurrent: true);
    public void CloseCurrentWindow() => uiManager.CloseCurrentWindow();
    public void CloseWindows() => uiManager.CloseWindows();

    public void OpenWindow(Action<AgeGateResponseModel> onComplete, bool closeCurrent) =>
        uiManager.OpenAgeGateWindow(onComplete, closeCurrent, useParentalGate: !buildConfiguration.IsChineseAppStore());

    public void OfferWindow(Action<AgeGateResponseModel> onComplete, bool closeCurrent) =>
        uiManager.OfferAgeGateWindow(onComplete, closeCurrent, useParentalGate: !buildConfiguration.IsChineseAppStore());

    public AgeGateStatus GetStatus() => uiManager.GetAgeGateStatus();
    public bool HasTrackingConsent() => uiManager.HasAgeGateTrackingConsent();
    public void RevokeTrackingConsent() => uiManager.RevokeAgeGateTrackingConsent();
    public void GrantTrackingConsent() => uiManager.GrantAgeGateTrackingConsent();
    public void OnClosedEvent(AgeGateResponseModel response) => uiManager.OnAgeGateClosedEvent(response);
}
