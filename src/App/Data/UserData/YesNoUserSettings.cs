using Engine.Storage;
using Foundation.Logging;

namespace App.Data.UserData;

/// <summary>Each setting is stored in the preferences under its name; a missing one means yes.</summary>
public enum YesNoUserSettings
{
    /// <summary>Whether the QR scanner's help opens by itself.</summary>
    ShowQrHelpAutomatically = 0,
}

public static class YesNoUserSettingsExtensions
{
    private static readonly IMoskLogger logger = new MoskLogger<DataManager>();

    public static bool IsYes(this YesNoUserSettings setting)
    {
        var value = SavedValues.Number($"{setting}", 1) != 0;
        logger.Debug($"Getting Yes/No user setting. Setting: {setting}, value: {value}.");
        return value;
    }

    /// <summary>Saves.</summary>
    public static void Set(this YesNoUserSettings setting, bool value)
    {
        SavedValues.Set($"{setting}", value ? 1 : 0);
        logger.Verbose($"Setting Yes/No user setting. Setting: {setting}, value: {value}.");
        SavedValues.Flush();
    }
}
