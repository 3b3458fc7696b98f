namespace App.AccountService;

/// <summary>What grown-ups have said about something that needs their yes.</summary>
public enum Consent
{
    Given,
    Refused,

    /// <summary>A grown-up was asked within the last day and has not answered.</summary>
    Asked,
    Unasked,
}
