using App.UI.Navigation.Screens;

namespace App.Settings.ChangeIcon;

/// <param name="deviceId">The figure whose sign is changed.</param>
public sealed class ScreenParameterChangeDeviceIcon(string deviceId) : ScreenParameter
{
    public string DeviceId { get; } = deviceId;
}
