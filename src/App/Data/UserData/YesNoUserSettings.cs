namespace App.Data.UserData;

/// <summary>Each setting is stored in the preferences under its name; a missing one means yes.</summary>
public enum YesNoUserSettings
{
    /// <summary>Whether the QR scanner's help opens by itself.</summary>
    ShowQrHelpAutomatically = 0,
}
