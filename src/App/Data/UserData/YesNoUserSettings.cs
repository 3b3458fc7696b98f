namespace App.Data.UserData;

/// <summary>Each is kept in the preferences under its name; one that was never written means yes.</summary>
public enum YesNoUserSettings
{
    /// <summary>Whether the QR scanner's help opens by itself.</summary>
    ShowQrHelpAutomatically = 0,
}
