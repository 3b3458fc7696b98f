using DeviceSdk.Commands;
using DeviceSdk.Devices;
using DeviceSdk.Messages;
using Foundation.Logging;

namespace DeviceSdk.Services;

public enum ZEVisionSensorMode
{
    Color = 0,
    Detect = 1,
    Count = 2,
    Reflection = 3,
    Ambient = 4,
    ColorIndexOut = 5,
    RGBRaw = 6,
    IRTx = 7,
    Spec1 = 8,
    Debug = 9,
    Calib = 10,
}

public interface IZEKOVisionSensorDelegate : IZEKOServiceDelegate
{
    void DidUpdateMeasuredColorFrom(ZEKOVisionSensor sensor, ZEKOValue? oldValue, ZEKOValue newValue);
    void DidUpdateDetectFrom(ZEKOVisionSensor sensor, ZEKOValue? oldValue, ZEKOValue newValue);
    void DidUpdateCountFrom(ZEKOVisionSensor sensor, ZEKOValue? oldValue, ZEKOValue newValue);
    void DidUpdateReflectionFrom(ZEKOVisionSensor sensor, ZEKOValue? oldValue, ZEKOValue newValue);
    void DidUpdateAmbientFrom(ZEKOVisionSensor sensor, ZEKOValue? oldValue, ZEKOValue newValue);
    void DidUpdateRGBFrom(ZEKOVisionSensor sensor, ZEKOValue? oldValue, ZEKOValue newValue);
}

/// <summary>Sees colours and distances, and has a light of its own.</summary>
public sealed class ZEKOVisionSensor(ZEKOService.Builder builder) : ZEKOService(builder), IZEKORGBLight
{
    public override string ServiceName => "Vision Sensor";
    public override int DefaultModeNumber => (int)ZEVisionSensorMode.Spec1;

    public ZEKOValue? MeasuredColor => ValueForMode(0);
    public ZEKOValue? Detect => ValueForMode(1);
    public ZEKOValue? Count => ValueForMode(2);
    public ZEKOValue? Reflection => ValueForMode(3);
    public ZEKOValue? Ambient => ValueForMode(4);
    public ZEKOValue? MeasuredColorRGB => ValueForMode(6);

    protected override void NotifySpecificObservers(ZEKOValue? oldValue, ZEKOValue newValue)
    {
        foreach (var listener in ListenersOf<IZEKOVisionSensorDelegate>())
        {
            switch ((ZEVisionSensorMode)newValue.Mode)
            {
                case ZEVisionSensorMode.Color: listener.DidUpdateMeasuredColorFrom(this, oldValue, newValue); break;
                case ZEVisionSensorMode.Detect: listener.DidUpdateDetectFrom(this, oldValue, newValue); break;
                case ZEVisionSensorMode.Count: listener.DidUpdateCountFrom(this, oldValue, newValue); break;
                case ZEVisionSensorMode.Reflection: listener.DidUpdateReflectionFrom(this, oldValue, newValue); break;
                case ZEVisionSensorMode.Ambient: listener.DidUpdateAmbientFrom(this, oldValue, newValue); break;
                case ZEVisionSensorMode.RGBRaw: listener.DidUpdateRGBFrom(this, oldValue, newValue); break;
            }
        }
    }

    public abstract class VisionSensorCommand : ZEKOServiceCommand
    {
        public override IReadOnlyCollection<IOType> SupportedIOTypes => [IOType.ZEIOTypeVisionSensor];

        protected static CommandPayload PayloadForColorIndex(int index) =>
            WriteMode((int)ZEVisionSensorMode.ColorIndexOut, (byte)Math.Clamp(index, 0, 255));
    }

    public sealed class SetColorIndexCommand : VisionSensorCommand
    {
        public int ColorIndex { get; set; }
        protected internal override CommandPayload MakeCommandPayload() => PayloadForColorIndex(ColorIndex);
    }

    public sealed class SetDefaultColorCommand : VisionSensorCommand
    {
        protected internal override CommandPayload MakeCommandPayload() => PayloadForColorIndex(3);
    }

    public sealed class SwitchOffCommand : VisionSensorCommand
    {
        protected internal override CommandPayload MakeCommandPayload() => PayloadForColorIndex(255);
    }
}

public enum ZEColorSensorMode
{
    Color = 0,
    Tag = 1,
    Reflection = 2,
    RGBRaw = 3,
    Unknown = 4,
}

public interface IZEKOColorSensorDelegate : IZEKOServiceDelegate
{
    void DidUpdateColorIndexFrom(ZEKOColorSensor sensor, ZEKOValue? oldValue, ZEKOValue newValue);
    void DidUpdateTagFrom(ZEKOColorSensor sensor, ZEKOValue? oldValue, ZEKOValue newValue);
    void DidUpdateReflectionFrom(ZEKOColorSensor sensor, ZEKOValue? oldValue, ZEKOValue newValue);
}

public sealed class ZEKOColorSensor(ZEKOService.Builder builder) : ZEKOService(builder)
{
    private static readonly ILog log = LogManager.GetLogger<ZEKOColorSensor>();

    public override string ServiceName => "Color Sensor";
    public ZEKOValue? MeasuredColor => ValueForMode(0);
    public ZEKOValue? Tag => ValueForMode(1);
    public ZEKOValue? Reflection => ValueForMode(2);

    protected override void NotifySpecificObservers(ZEKOValue? oldValue, ZEKOValue newValue)
    {
        var mode = (ZEColorSensorMode)newValue.Mode;
        if (mode == ZEColorSensorMode.RGBRaw) log.Warn("The ZEKOColorSensor plovo wrapper does not support RGB raw yet");
        foreach (var listener in ListenersOf<IZEKOColorSensorDelegate>())
        {
            switch (mode)
            {
                case ZEColorSensorMode.Color: listener.DidUpdateColorIndexFrom(this, oldValue, newValue); break;
                case ZEColorSensorMode.Tag: listener.DidUpdateTagFrom(this, oldValue, newValue); break;
                case ZEColorSensorMode.Reflection: listener.DidUpdateReflectionFrom(this, oldValue, newValue); break;
            }
        }
    }
}

/// <summary>Mode 3 is the sensor's light.</summary>
public enum ZEKOMekronColorSensorMode
{
    Color = 0,
    Reflection = 1,
    Ambient = 2,
    RREFL = 4,
    RGBI = 5,
    HSV = 6,
    SHVS = 7,
    DEBUG = 8,
}

public interface IZEKOMekronColorSensorDelegate : IZEKOServiceDelegate
{
    void DidUpdateColor(ZEKOMekronColorSensor sensor, ZEKOValue? oldValue, ZEKOValue newValue);
    void DidUpdateReflection(ZEKOMekronColorSensor sensor, ZEKOValue? oldValue, ZEKOValue newValue);
    void DidUpdateRGBI(ZEKOMekronColorSensor sensor, ZEKOValue? oldValue, ZEKOValue newValue);
    void DidUpdateHSV(ZEKOMekronColorSensor sensor, ZEKOValue? oldValue, ZEKOValue newValue);
}

public sealed class ZEKOMekronColorSensor(ZEKOService.Builder builder) : ZEKOService(builder)
{
    public override string ServiceName => "Mekron Color Sensor";

    protected override void NotifySpecificObservers(ZEKOValue? oldValue, ZEKOValue newValue)
    {
        foreach (var listener in ListenersOf<IZEKOMekronColorSensorDelegate>())
        {
            switch ((ZEKOMekronColorSensorMode)newValue.Mode)
            {
                case ZEKOMekronColorSensorMode.Color: listener.DidUpdateColor(this, oldValue, newValue); break;
                case ZEKOMekronColorSensorMode.Reflection: listener.DidUpdateReflection(this, oldValue, newValue); break;
                case ZEKOMekronColorSensorMode.RGBI: listener.DidUpdateRGBI(this, oldValue, newValue); break;
                case ZEKOMekronColorSensorMode.HSV: listener.DidUpdateHSV(this, oldValue, newValue); break;
            }
        }
    }

    public sealed class SetLightPercentageCommand : ZEKOServiceCommand
    {
        private const int MODE_DIRECT_PERCENT = 3;

        public int Percentage { get; set; }
        public override IReadOnlyCollection<IOType> SupportedIOTypes => [IOType.ZEIOTypeMekronColorSensor];

        protected internal override CommandPayload MakeCommandPayload()
        {
            var light = EncodePower(Percentage);
            return WriteMode(MODE_DIRECT_PERCENT, light, light, light, light);
        }
    }
}
