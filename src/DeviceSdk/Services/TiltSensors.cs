using DeviceSdk.Commands;
using DeviceSdk.Devices;
using DeviceSdk.Messages;
using Foundation.Logging;

namespace DeviceSdk.Services;

public enum ZETiltSensorMode
{
    Angle = 0,
    Tilt = 1,
    Crash = 2,
    Unknown = 3,
}

/// <summary>The value of the tilt mode.</summary>
public enum ZETiltSensorDirection
{
    Neutral = 0,
    Backward = 3,
    Right = 5,
    Left = 7,
    Forward = 9,
    Unknown = 10,
}

public interface IZEKOTiltSensorDelegate : IZEKOServiceDelegate
{
    void DidUpdateAngle(ZEKOTiltSensor sensor, ZEKOValue? oldValue, ZEKOValue newValue);
    void DidUpdateCrash(ZEKOTiltSensor sensor, ZEKOValue? oldValue, ZEKOValue newValue);
    void DidUpdateDirection(ZEKOTiltSensor sensor, ZEKOValue? oldValue, ZEKOValue newValue);
}

public sealed class ZEKOTiltSensor(ZEKOService.Builder builder) : ZEKOService(builder)
{
    private static readonly ILog log = LogManager.GetLogger<ZEKOTiltSensor>();

    public override string ServiceName => "Tilt Sensor";
    public ZETiltSensorMode TiltSensorMode => (ZETiltSensorMode?)InputFormat?.Mode ?? ZETiltSensorMode.Unknown;

    public ZEKOValue? Angle => ValueForMode(0);
    public ZEKOValue? Direction => ValueForMode(1);
    public ZEKOValue? Crash => ValueForMode(2);

    protected override void NotifySpecificObservers(ZEKOValue? oldValue, ZEKOValue newValue)
    {
        if (newValue.Mode > 2) log.Warn($"Received value update for unknown mode: {newValue.Mode}");
        foreach (var listener in ListenersOf<IZEKOTiltSensorDelegate>())
        {
            switch (newValue.Mode)
            {
                case 0: listener.DidUpdateAngle(this, oldValue, newValue); break;
                case 1: listener.DidUpdateDirection(this, oldValue, newValue); break;
                case 2: listener.DidUpdateCrash(this, oldValue, newValue); break;
            }
        }
    }
}

public enum ZETiltSensorThreeAxisMode
{
    Angle = 0,
    Tilt = 1,
    Orientation = 2,
    Impact = 3,
    Acceleration = 4,
    Unknown = 5,
}

/// <summary>The value of the orientation mode.</summary>
public enum ZETiltSensorThreeAxisOrientation
{
    Normal = 0,
    Forward = 1,
    Backward = 2,
    Left = 3,
    Right = 4,
    UpsideDown = 5,
    Unknown = 7,
}

/// <summary>Which position the sensor shall take as its normal one.</summary>
public enum ZETiltSensorThreeAxisOrientationConfiguration
{
    Normal = 0,
    Forward = 1,
    Backward = 2,
    Left = 3,
    Right = 4,
    UpsideDown = 5,
    AutoActualAsNormal = 6,
    Unknown = 7,
}

public interface IZEKOTiltSensorThreeAxisDelegate : IZEKOServiceDelegate
{
    void DidUpdateAngle(ZEKOTiltSensorThreeAxis sensor, ZEKOValue? oldValue, ZEKOValue newValue);
    void DidUpdateImpact(ZEKOTiltSensorThreeAxis sensor, ZEKOValue? oldValue, ZEKOValue newValue);
    void DidUpdateDirection(ZEKOTiltSensorThreeAxis sensor, ZEKOValue? oldValue, ZEKOValue newValue);
    void DidUpdateAcceleration(ZEKOTiltSensorThreeAxis sensor, ZEKOValue? oldValue, ZEKOValue newValue);
    void DidUpdateOrientation(ZEKOTiltSensorThreeAxis sensor, ZEKOValue? oldValue, ZEKOValue newValue);
}

public sealed class ZEKOTiltSensorThreeAxis(ZEKOService.Builder builder) : ZEKOService(builder)
{
    private static readonly ILog log = LogManager.GetLogger<ZEKOTiltSensorThreeAxis>();

    public override string ServiceName => "Tilt Sensor Three Axis";
    public ZETiltSensorThreeAxisMode TiltSensorMode => (ZETiltSensorThreeAxisMode?)InputFormat?.Mode ?? ZETiltSensorThreeAxisMode.Unknown;

    public ZEKOValue? Angle => ValueForMode(0);
    public ZEKOValue? Direction => ValueForMode(1);
    public ZEKOValue? Orientation => ValueForMode(2);
    public ZEKOValue? Impact => ValueForMode(3);
    public ZEKOValue? Acceleration => ValueForMode(4);

    protected override void NotifySpecificObservers(ZEKOValue? oldValue, ZEKOValue newValue)
    {
        if (newValue.Mode > 4) log.Warn($"Received value update for unknown mode: {newValue.Mode}");
        foreach (var listener in ListenersOf<IZEKOTiltSensorThreeAxisDelegate>())
        {
            switch (newValue.Mode)
            {
                case 0: listener.DidUpdateAngle(this, oldValue, newValue); break;
                case 1: listener.DidUpdateDirection(this, oldValue, newValue); break;
                case 2: listener.DidUpdateOrientation(this, oldValue, newValue); break;
                case 3: listener.DidUpdateImpact(this, oldValue, newValue); break;
                case 4: listener.DidUpdateAcceleration(this, oldValue, newValue); break;
            }
        }
    }

    public abstract class TiltSensorThreeAxisCommand : ZEKOServiceCommand
    {
        protected const int IMPACT_PRESET_MODE = 3, CONFIG_ORIENTATION_MODE = 5, CONFIG_IMPACT_MODE = 6;
        public override IReadOnlyCollection<IOType> SupportedIOTypes => [IOType.ZEIOTypeInternalTiltSensorThreeAxis];
    }

    public sealed class PresetImpactCountCommand : TiltSensorThreeAxisCommand
    {
        public int Count { get; set; }

        protected internal override CommandPayload MakeCommandPayload() =>
            WriteMode(IMPACT_PRESET_MODE, new PayloadBuilder().PutInt32(Math.Max(Count, 0)).GetBytes());
    }

    public sealed class ConfigureImpactThresholdHoldOffCommand : TiltSensorThreeAxisCommand
    {
        public int Threshold { get; set; }
        public int HoldOff { get; set; }

        protected internal override CommandPayload MakeCommandPayload() =>
            WriteMode(CONFIG_IMPACT_MODE, (byte)Math.Clamp(Threshold, 0, 127), (byte)Math.Clamp(HoldOff, 1, 127));
    }

    public sealed class ConfigureOrientationCommand : TiltSensorThreeAxisCommand
    {
        public ZETiltSensorThreeAxisOrientationConfiguration Orientation { get; set; }
        protected internal override CommandPayload MakeCommandPayload() => WriteMode(CONFIG_ORIENTATION_MODE, (byte)Orientation);
    }
}
