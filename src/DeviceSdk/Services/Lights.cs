using DeviceSdk.Devices;
using DeviceSdk.Services.Commands;

namespace DeviceSdk.Services;

public interface IZEKORGBLight : IZEKOService;
public interface IZEKOSingleColorLight : IZEKOService;

public enum RGBLightMode
{
    Discrete = 0,
    Absolute = 1,
    Unknown = 2,
}

public sealed class ZEKORGBLight(ZEKOService.Builder builder) : ZEKOService(builder), IZEKORGBLight
{
    /// <summary>The colours behind the indexes, red, green and blue from 0 to 255.</summary>
    public static readonly IReadOnlyList<(byte R, byte G, byte B)> DefaultColorSet =
    [
        (0, 0, 0), (255, 10, 18), (145, 0, 130), (0, 0, 255), (70, 155, 140), (0, 255, 60),
        (0, 200, 5), (255, 55, 0), (255, 20, 0), (255, 0, 0), (255, 110, 60),
    ];

    /// <summary>All lights share it.</summary>
    public static int DefaultColorIndex { get; set; } = 3;

    public override string ServiceName => "RGB Light";
    public RGBLightMode RGBMode => (RGBLightMode?)InputFormat?.Mode ?? RGBLightMode.Unknown;

    public abstract class RGBLightCommand : ZEKOServiceCommand
    {
        protected const int MODE_DIRECT_COLOR_INDEX = 0, MODE_DIRECT_COLOR_RGB = 1;
        public override IReadOnlyCollection<IOType> SupportedIOTypes => IOTypes.RGBLights;
        protected static byte Part(float value) => (byte)Math.Clamp(value, 0, 255);
    }

    /// <summary>Red, green and blue from 0 to 255.</summary>
    public sealed class SetColorCommand : RGBLightCommand
    {
        public float R { get; set; }
        public float G { get; set; }
        public float B { get; set; }
        protected internal override CommandPayload MakeCommandPayload() => WriteMode(MODE_DIRECT_COLOR_RGB, Part(R), Part(G), Part(B));
    }

    public sealed class SetColorIndexCommand : RGBLightCommand
    {
        public int ColorIndex { get; set; }
        protected internal override CommandPayload MakeCommandPayload() => WriteMode(MODE_DIRECT_COLOR_INDEX, Part(ColorIndex));
    }

    public sealed class SetDefaultColorCommand : RGBLightCommand
    {
        protected internal override CommandPayload MakeCommandPayload() => WriteMode(MODE_DIRECT_COLOR_INDEX, Part(DefaultColorIndex));
    }

    public sealed class SwitchOffCommand : RGBLightCommand
    {
        protected internal override CommandPayload MakeCommandPayload() => WriteMode(MODE_DIRECT_COLOR_INDEX, 0);
    }
}

public enum ChargingLightMode
{
    Color = 0,
    Unknown = -1,
}

public interface IZEKOChargingLightDelegate : IZEKOServiceDelegate
{
    void DidUpdateChargingLightColor(ZEKOChargingLight light, ZEKOValue? oldValue, ZEKOValue newValue);
}

public sealed class ZEKOChargingLight(ZEKOService.Builder builder) : ZEKOService(builder), IZEKORGBLight
{
    public override string ServiceName => "Charging Light";
    public ChargingLightMode Mode => (ChargingLightMode?)InputFormat?.Mode ?? ChargingLightMode.Unknown;

    protected override void NotifySpecificObservers(ZEKOValue? oldValue, ZEKOValue newValue)
    {
        if (newValue.Mode != 0) return;
        foreach (var listener in ListenersOf<IZEKOChargingLightDelegate>()) listener.DidUpdateChargingLightColor(this, oldValue, newValue);
    }
}

public sealed class ZEKOSingleColorLight(ZEKOService.Builder builder) : ZEKOService(builder), IZEKOSingleColorLight
{
    public override string ServiceName => "Light";

    public sealed class SetPercentCommand : ZEKOServiceCommand
    {
        private const int MODE_DIRECT_PERCENT = 0;

        public int Percentage { get; set; }
        public override IReadOnlyCollection<IOType> SupportedIOTypes => [IOType.ZEIOTypeLight];
        protected internal override CommandPayload MakeCommandPayload() => WriteMode(MODE_DIRECT_PERCENT, EncodePower(Percentage));
    }
}
