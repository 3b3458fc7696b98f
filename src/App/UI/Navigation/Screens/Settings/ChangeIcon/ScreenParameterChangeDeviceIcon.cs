namespace App.UI.Navigation.Screens.Settings.ChangeIcon;

/// <param name="deviceId">The figure that gets another sign.</param>
public sealed class ScreenParameterChangeDeviceIcon(string deviceId) : ScreenParameter
{
    public string DeviceId { get; } = deviceId;
}
