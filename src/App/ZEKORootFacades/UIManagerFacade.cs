using App.Configuration;
using ServiceSdk.Windows;

namespace App.ZEKORootFacades;

/// <summary>The account service's own windows, and what the user answered there.</summary>
public interface IUIManagerFacade
{
    void ShowParentalGate(Action<Result> resultCallback, bool closeCurrent);
    void CloseCurrentWindow();

    /// <summary>Asks for the year of birth; the answer is kept before the caller hears of it.</summary>
    void OpenWindow(Action<AgeGateResponseModel> onComplete, bool closeCurrent);
    AgeGateStatus GetStatus();

    /// <summary>The user agreed to be counted.</summary>
    bool HasTrackingConsent();

    /// <summary>The user may have agreed, or taken it back.</summary>
    event Action? OnTrackingConsentChanged;
    void RevokeTrackingConsent();
    void GrantTrackingConsent();

    /// <summary>Puts another answer in the place of the one that is kept.</summary>
    void OnClosedEvent(AgeGateResponseModel response);
}

public sealed class UIManagerFacade(UIManager uiManager, BuildConfiguration buildConfiguration) : IUIManagerFacade
{
    public event Action? OnTrackingConsentChanged
    {
        add => uiManager.OnAgeGateAnswerChanged += value;
        remove => uiManager.OnAgeGateAnswerChanged -= value;
    }

    public void ShowParentalGate(Action<Result> resultCallback, bool closeCurrent) => uiManager.ShowParentalGateModern(resultCallback, closeCurrent, hideCurrent: true);
    public void CloseCurrentWindow() => uiManager.CloseCurrentWindow();

    public void OpenWindow(Action<AgeGateResponseModel> onComplete, bool closeCurrent) =>
        uiManager.OpenAgeGateWindow(onComplete, closeCurrent, useParentalGate: !buildConfiguration.IsChineseAppStore());

    public AgeGateStatus GetStatus() => uiManager.GetAgeGateStatus();
    public bool HasTrackingConsent() => uiManager.HasAgeGateTrackingConsent();
    public void RevokeTrackingConsent() => uiManager.RevokeAgeGateTrackingConsent();
    public void GrantTrackingConsent() => uiManager.GrantAgeGateTrackingConsent();
    public void OnClosedEvent(AgeGateResponseModel response) => uiManager.OnAgeGateClosedEvent(response);
}
