/*
 * Defines the sensor services. Most follow one pattern: a property reads the latest value of a
 * mode, and NotifySpecificObservers hands new values of that mode to the listeners of the sensor's
 * own interface. The motion sensor serves two modes and warns about higher ones, while the others
 * drop foreign modes silently. Several Mekron sensors have no listener interface and do not
 * override the method. The distance sensor also accepts a command for its lamps.
 */
using DeviceSdk.Commands;
using DeviceSdk.Devices;
using DeviceSdk.Messages;
using Foundation.Logging;

namespace DeviceSdk.Services;

/// <summary>
/// Unknown is 2 here, so it lies just above the real modes; the gesture sensor's enum uses −1.
/// </summary>
public enum ZEMotionSensorMode
{
    Detect = 0,
    Count = 1,
    Unknown = 2,
}

public interface IZEKOMotionSensorDelegate : IZEKOServiceDelegate
{
    /// <summary>
    /// As in the other listener interfaces, oldValue may be null, so an implementation must not
    /// count on a previous value.
    /// </summary>
    void DidUpdateCount(ZEKOMotionSensor sensor, ZEKOValue? oldValue, ZEKOValue newValue);
    void DidUpdateDistance(ZEKOMotionSensor sensor, ZEKOValue? oldValue, ZEKOValue newValue);
}

public sealed class ZEKOMotionSensor(ZEKOService.Builder builder) : ZEKOService(builder)
{
    private static readonly ILog log = LogManager.GetLogger<ZEKOMotionSensor>();

    public override string ServiceName => "Motion Sensor";
    public ZEMotionSensorMode MotionSensorMode => (ZEMotionSensorMode?)InputFormat?.Mode ?? ZEMotionSensorMode.Unknown;
    /// <summary>
    /// Distance is read from mode 0, which the enum calls Detect.
    /// </summary>
    public ZEKOValue? Distance => ValueForMode(0);
    public ZEKOValue? Count => ValueForMode(1);

    protected override void NotifySpecificObservers(ZEKOValue? oldValue, ZEKOValue newValue)
    {
        // Only logs and goes on: the switch has no case for such a mode, so no listener is called.
        // It stands before the loop so that one value gives one warning, however many listeners
        // there are.
        if (newValue.Mode > 1) log.Warn($"Received value update for unknown mode: {newValue.Mode}");
        foreach (var listener in ListenersOf<IZEKOMotionSensorDelegate>())
        {
            switch (newValue.Mode)
            {
                case 0: listener.DidUpdateDistance(this, oldValue, newValue); break;
                case 1: listener.DidUpdateCount(this, oldValue, newValue); break;
            }
        }
    }
}

public interface IZEKOMoveSensorDelegate : IZEKOServiceDelegate
{
    void DidUpdateSpeed(ZEKOMoveSensor sensor, ZEKOValue? oldValue, ZEKOValue newValue);
}

public sealed class ZEKOMoveSensor(ZEKOService.Builder builder) : ZEKOService(builder)
{
    public override string ServiceName => "Move Sensor";
    public ZEKOValue? Speed => ValueForMode(0);

    protected override void NotifySpecificObservers(ZEKOValue? oldValue, ZEKOValue newValue)
    {
        // The mode is checked before listeners are looked up, so that a value of another mode is
        // never announced as a speed.
        if (newValue.Mode != 0) return;
        foreach (var listener in ListenersOf<IZEKOMoveSensorDelegate>()) listener.DidUpdateSpeed(this, oldValue, newValue);
    }
}

public interface IZEKOCurrentSensorDelegate : IZEKOServiceDelegate
{
    void DidUpdateMilliAmp(ZEKOCurrentSensor sensor, ZEKOValue? oldValue, ZEKOValue newValue);
}

public sealed class ZEKOCurrentSensor(ZEKOService.Builder builder) : ZEKOService(builder)
{
    public override string ServiceName => "Current Sensor";
    /// <summary>
    /// Replaces the base's default delta. The voltage sensor uses the same 30, but each has its own
    /// override, so changing one leaves the other as it is.
    /// </summary>
    public override int DefaultInputFormatDelta => 30;
    public ZEKOValue? MilliAmp => ValueForMode(0);

    protected override void NotifySpecificObservers(ZEKOValue? oldValue, ZEKOValue newValue)
    {
        // Mode 0 is the one that MilliAmp reads, so listeners and property deal with the same
        // value.
        if (newValue.Mode != 0) return;
        foreach (var listener in ListenersOf<IZEKOCurrentSensorDelegate>()) listener.DidUpdateMilliAmp(this, oldValue, newValue);
    }
}

public interface IZEKOVoltageSensorDelegate : IZEKOServiceDelegate
{
    void DidUpdateMilliVolts(ZEKOVoltageSensor sensor, ZEKOValue? oldValue, ZEKOValue newValue);
}

public sealed class ZEKOVoltageSensor(ZEKOService.Builder builder) : ZEKOService(builder)
{
    public override string ServiceName => "Voltage Sensor";
    /// <summary>
    /// Applies to the default input format only; a format set later can carry another delta.
    /// </summary>
    public override int DefaultInputFormatDelta => 30;
    public ZEKOValue? MilliVolts => ValueForMode(0);

    protected override void NotifySpecificObservers(ZEKOValue? oldValue, ZEKOValue newValue)
    {
        if (newValue.Mode != 0) return;
        foreach (var listener in ListenersOf<IZEKOVoltageSensorDelegate>()) listener.DidUpdateMilliVolts(this, oldValue, newValue);
    }
}

public enum ZEButtonSensorMode
{
    RCKEY = 0,
    KEYA = 1,
    Unknown = 2,
}

public interface IZEKOButtonSensorDelegate : IZEKOServiceDelegate
{
    void DidUpdateButton(ZEKOButtonSensor sensor, ZEKOValue? oldValue, ZEKOValue newValue);
}

/// <summary>The buttons of a remote control.</summary>
public sealed class ZEKOButtonSensor(ZEKOService.Builder builder) : ZEKOService(builder)
{
    public override string ServiceName => "Button Sensor";
    /// <summary>
    /// Must name the mode that NotifySpecificObservers lets through. With RCKEY as the default, the
    /// sensor would deliver values that never reach DidUpdateButton.
    /// </summary>
    public override int DefaultModeNumber => (int)ZEButtonSensorMode.KEYA;

    protected override void NotifySpecificObservers(ZEKOValue? oldValue, ZEKOValue newValue)
    {
        // RCKEY values, mode 0, are dropped here on purpose of the check: only KEYA, mode 1,
        // reaches the button listeners.
        if (newValue.Mode != (int)ZEButtonSensorMode.KEYA) return;
        foreach (var listener in ListenersOf<IZEKOButtonSensorDelegate>()) listener.DidUpdateButton(this, oldValue, newValue);
    }
}

public enum Mekron3AxisGestureSensorMode
{
    Gesture = 0,
    Unknown = -1,
}

public interface IZEKOMekron3AxisGestureSensorDelegate : IZEKOServiceDelegate
{
    void DidUpdateGesture(ZEKOMekron3AxisGestureSensor sensor, ZEKOValue? oldValue, ZEKOValue newValue);
}

public interface IZEKOMekron3AxisGestureSensor : IZEKOService;

public sealed class ZEKOMekron3AxisGestureSensor(ZEKOService.Builder builder) : ZEKOService(builder), IZEKOMekron3AxisGestureSensor
{
    public override string ServiceName => "Mekron Three Axis Gesture Sensor";
    /// <summary>
    /// Falls back to Unknown when there is no input format. A number other than 0 is cast as it is
    /// and matches no named member.
    /// </summary>
    public Mekron3AxisGestureSensorMode Mode => (Mekron3AxisGestureSensorMode?)InputFormat?.Mode ?? Mekron3AxisGestureSensorMode.Unknown;

    protected override void NotifySpecificObservers(ZEKOValue? oldValue, ZEKOValue newValue)
    {
        if (newValue.Mode != 0) return;
        foreach (var listener in ListenersOf<IZEKOMekron3AxisGestureSensorDelegate>()) listener.DidUpdateGesture(this, oldValue, newValue);
    }
}

// The following values are reported to the general listeners only.

public sealed class ZEKOMekron3AxisAccelerationSensor(ZEKOService.Builder builder) : ZEKOService(builder)
{
    public override string ServiceName => "Mekron 3-Axis Accelerometer";
    /// <summary>
    /// Reads mode 0, like the value properties of the gyro, orientation and temperature sensors
    /// below, and is null without a value.
    /// </summary>
    public ZEKOValue? MilliGs => ValueForMode(0);
}

public sealed class ZEKOMekron3AxisGyroSensor(ZEKOService.Builder builder) : ZEKOService(builder)
{
    public override string ServiceName => "Mekron 3-Axis Gyro Sensor";
    public ZEKOValue? DegreesPerSecond => ValueForMode(0);
}

public sealed class ZEKOMekron3AxisOrientationSensor(ZEKOService.Builder builder) : ZEKOService(builder)
{
    public override string ServiceName => "Mekron 3-Axis Orientation Sensor";
    public ZEKOValue? Degrees => ValueForMode(0);
}

public sealed class ZEKOMekronTemperatureSensor(ZEKOService.Builder builder) : ZEKOService(builder)
{
    public override string ServiceName => "Mekron Temperatur Sensor";
    public ZEKOValue? DegreesCelcius => ValueForMode(0);
}

/// <summary>
/// Unlike its neighbours it has no property for its value, so its readings come only by way of the
/// base class.
/// </summary>
public sealed class ZEKOMekronForceSensor(ZEKOService.Builder builder) : ZEKOService(builder)
{
    public override string ServiceName => "Mekron Force Sensor";
}

/// <summary>Its four lights can be dimmed one by one.</summary>
public sealed class ZEKOMekronDistanceSensor(ZEKOService.Builder builder) : ZEKOService(builder), IZEKOSingleColorLight
{
    public override string ServiceName => "Mekron Distance Sensor";

    public sealed class SetLightPercentageCommand : ZEKOServiceCommand
    {
        private const int MODE_DIRECT_PERCENT = 5;

        public int Percentage0 { get; set; }
        public int Percentage1 { get; set; }
        public int Percentage2 { get; set; }
        public int Percentage3 { get; set; }
        /// <summary>
        /// The expression builds a new collection on each read, so callers should compare contents,
        /// not references.
        /// </summary>
        public override IReadOnlyCollection<IOType> SupportedIOTypes => [IOType.ZEIOTypeMekronDistanceSensor];

        /// <summary>
        /// All four lamps are written at once, in the order 0 to 3. Setting only Percentage2 to 50
        /// sends the other three as 0, so to dim one lamp, give the others the values they are to
        /// keep.
        /// </summary>
        protected internal override CommandPayload MakeCommandPayload() => WriteMode(
            MODE_DIRECT_PERCENT, EncodePower(Percentage0), EncodePower(Percentage1), EncodePower(Percentage2), EncodePower(Percentage3));
    }
}
