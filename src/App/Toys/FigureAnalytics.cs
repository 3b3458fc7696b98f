using App.Counts;
using DeviceSdk.Messages;

namespace App.Toys;

public static class FigureAnalytics
{
    /// <summary>Returns the figure's present state for the usage statistics.</summary>
    public static FigureAnalyticsData ForAnalytics(this IFigureModel figure) => new(
        $"{figure.FigureType}", DeviceInfoSerializer.DeserializedDeviceInfo(figure.DeviceName).DeviceID, figure.DeviceName,
        figure.AssetPackVersion?.ToString(), figure.GameEngineVersion?.ToString(),
        TextOf(figure.Device.DeviceInfo?.FirmwareRevision), TextOf(figure.Device.DeviceInfo?.HardwareRevision));

    private static string TextOf(ZEKORevision? revision) =>
        revision is null || revision.Equals(ZEKORevision.Empty) ? "" : revision.ToString();
}
