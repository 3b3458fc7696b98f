using System.Globalization;
using App.Atlases;
using App.Data.UserData;
using App.Toys;
using DeviceSdk.Devices;
using Engine;
using Engine.Controls;
using Engine.Devices;
using Engine.Objects;
using Engine.Time;
using Foundation.Versions;

namespace App.Debugging;

/// <summary>Shows versions, the connected figure and the program's use of the device in the developers' menu.</summary>
public sealed class DebugInfo : Component
{
    private const double SecondsBetweenLooks = 0.4;

    private readonly List<(Func<string> Value, DebugWindowInfo Row)> rows = [];
    private FigureRoom figureRoom = null!;
    private IFigureModelManager figures = null!;
    private IZEKODeviceManager devices = null!;
    private AtlasManagementSystem atlases = null!;
    private double lastLook;
    private long lastFrame;

    public void InjectDependencies(FigureRoom figureRoom, IFigureModelManager figures, IZEKODeviceManager devices,
        AtlasManagementSystem atlases)
    {
        this.figureRoom = figureRoom;
        this.figures = figures;
        this.devices = devices;
        this.atlases = atlases;
    }

    protected override void Created()
    {
        var version = VersionUtil.Load();
        Put("App Version", () => Describe($"{version}", $"{VersionUtil.GetBundleIdentifierCode(version)}"));
        Put("Plovo Version", static () => $"{typeof(EngineRun).Assembly.GetName().Version}");
        Put("ZDSDK Version", () => Describe(devices.SDKVersionInfo.Version, devices.SDKVersionInfo.BuildNumber));
        Put("Device Name", () => OfFigure(static figure => figure.DeviceName));
        Put("Device ID", () => OfFigure(static figure => figure.DeviceID));
        Put("Device Volume",
            () => OfFigure(static figure => figure.TryGet<DeviceVolumeLevel>(out var level)
                ? level.Volume.ToString(CultureInfo.InvariantCulture)
                : ""));
        Put("Device Firmware Version", () => OfFigure(static figure => $"{figure.Device.DeviceInfo?.FirmwareRevision}"));
        Put("Device Hardware Version", () => OfFigure(static figure => $"{figure.Device.DeviceInfo?.HardwareRevision}"));
        Put("Device Asset Pack Version", () => OfFigure(static figure => $"{figure.AssetPackVersion}"));
        Put("FPS Count",
            () => ((Clock.Frame - lastFrame) / Math.Max(Clock.RealNow - lastLook, 0.001)).ToString("0", CultureInfo.InvariantCulture));
        Put("Memory Usage", static () => string.Create(CultureInfo.InvariantCulture, $"{Environment.WorkingSet / 1_000_000} MB"));
        Put("Display",
            static () => string.Create(CultureInfo.InvariantCulture,
                $"{Device.Points.X} × {Device.Points.Y}, {Device.Density} pixels a point"));
        Put("Display Scale Factor", () => $"{atlases.CurrentQuality}");
        Put("Scanned tags", () => figureRoom.GetScannedTags() is { Count: > 0 } tags
            ? string.Join(' ', tags.Select(static tag => tag.ToString("000", CultureInfo.InvariantCulture)))
            : "None found");
    }

    protected override void EachFrame()
    {
        if (Clock.RealNow < lastLook + SecondsBetweenLooks) return;
        foreach (var (value, row) in rows) row.SetValue(value());
        (lastLook, lastFrame) = (Clock.RealNow, Clock.Frame);
    }

    private static string Describe(string version, string build) => $"v: {version} b: {build}";

    private void Put(string name, Func<string> value)
    {
        var row = Object.PutDebugInfo(name);
        row.SetName(name);
        foreach (var label in row.Object.AllBelow<Label>()) label.Size = SmallBuilding.TextSize;
        rows.Add((value, row));
    }

    private string OfFigure(Func<IFigureModel, string?> tell) => figures.FigureModels is [var figure, ..] ? tell(figure) ?? "" : "None";
}
