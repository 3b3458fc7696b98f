namespace App.UI.Navigation.Screens.Settings.ChangeIcon;

/// <param name="deviceId">The figure whose sign is changed.</param>
public sealed class ScreenParameterChangeDeviceIcon(string deviceId) : ScreenParameter
{
    public string DeviceId { get; } = deviceId;
}
