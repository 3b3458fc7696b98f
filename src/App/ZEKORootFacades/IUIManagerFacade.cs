namespace App.ZEKORootFacades;

/// <summary>The account service's own windows, and what the user answered there.</summary>
public interface IUIManagerFacade
{
    /// <summary>The user agreed to be counted.</summary>
    bool HasTrackingConsent();
}
