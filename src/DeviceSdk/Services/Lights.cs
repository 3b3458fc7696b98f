/*
 * Covers the RGB light, the charging light and the single-colour light. The RGB light is set
 * either by an index into its colours or by red, green and blue, and each way writes to its own
 * mode; Part makes the bytes for both. The charging light has no commands here and passes its
 * values to its listeners. The single-colour light takes a percentage. The default colour index is
 * static and so shared by all RGB lights.
 */
using DeviceSdk.Commands;
using DeviceSdk.Devices;
using DeviceSdk.Messages;
using Engine;
using Engine.Maths;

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
    /// <summary>
    /// These must stay above DefaultColorSet: static initialisers run in the order of the text, and
    /// a list built earlier would hold unset colours.
    /// </summary>
    public static readonly Color
        Color0 = Color.Hex("000000"),
        Color1 = Color.Hex("FF0A12"),
        Color2 = Color.Hex("910082"),
        Color3 = Color.Hex("0000FF"),
        Color4 = Color.Hex("469B8C"),
        Color5 = Color.Hex("00FF3C"),
        Color6 = Color.Hex("00C805"),
        Color7 = Color.Hex("FF3700"),
        Color8 = Color.Hex("FF1400"),
        Color9 = Color.Hex("FF0000"),
        Color10 = Color.Hex("FF6E3C");

    /// <summary>The colours behind the indexes.</summary>
    public static readonly IReadOnlyList<Color> DefaultColorSet =
        [Color0, Color1, Color2, Color3, Color4, Color5, Color6, Color7, Color8, Color9, Color10];

    /// <summary>The default colour of all lights.</summary>
    public static int DefaultColorIndex { get; set; } = 3;

    /// <summary>
    /// Puts the shared index back to its starting value when static state is cleared. The 3 must
    /// match the initialiser of the property.
    /// </summary>
    static ZEKORGBLight() => StaticState.Cleared += static () => DefaultColorIndex = 3;

    /// <summary>Not used by the light: apps can keep a colour with it.</summary>
    public Color DefaultColor { get; set; }

    public override string ServiceName => "RGB Light";
    /// <summary>
    /// Unknown is returned when there is no input format. It is 2 in this enum, where the other
    /// lights use −1.
    /// </summary>
    public RGBLightMode RGBMode => (RGBLightMode?)InputFormat?.Mode ?? RGBLightMode.Unknown;

    /// <summary>What a light is sent: red, green and blue from 0 to 255, however they were set.</summary>
    public sealed class RGBColor
    {
        public float R { get; set; }
        public float G { get; set; }
        public float B { get; set; }

        /// <summary>Its parts are taken as they are, so that those of an ordinary colour, from 0 to 1, hardly shine.</summary>
        public Color Color
        {
            get;
            set
            {
                field = value;
                (R, G, B) = (value.R, value.G, value.B);
            }
        }
    }

    public abstract class RGBLightCommand : ZEKOServiceCommand
    {
        protected const int MODE_DIRECT_COLOR_INDEX = 0, MODE_DIRECT_COLOR_RGB = 1;
        public override IReadOnlyCollection<IOType> SupportedIOTypes => IOTypes.RGBLights;
        /// <summary>
        /// Limits first and then cuts off the fraction: −5 becomes 0, 300 becomes 255 and 254.9
        /// becomes 254. Without the limit, the cast could not hold such values.
        /// </summary>
        protected static byte Part(float value) => (byte)Math.Clamp(value, 0, 255);
    }

    public sealed class SetColorCommand : RGBLightCommand
    {
        public RGBColor RGBColor { get; } = new();
        public Color Color { get => RGBColor.Color; set => RGBColor.Color = value; }

        protected internal override CommandPayload MakeCommandPayload() =>
            WriteMode(MODE_DIRECT_COLOR_RGB, Part(RGBColor.R), Part(RGBColor.G), Part(RGBColor.B));
    }

    public sealed class SetColorIndexCommand : RGBLightCommand
    {
        public int ColorIndex { get; set; }
        /// <summary>
        /// The index is limited to a byte, not to the length of DefaultColorSet, so 11 is sent as
        /// 11.
        /// </summary>
        protected internal override CommandPayload MakeCommandPayload() => WriteMode(MODE_DIRECT_COLOR_INDEX, Part(ColorIndex));
    }

    public sealed class SetDefaultColorCommand : RGBLightCommand
    {
        /// <summary>
        /// Reads the shared index when the payload is made, not when the command is created, so a
        /// change in between still counts.
        /// </summary>
        protected internal override CommandPayload MakeCommandPayload() => WriteMode(MODE_DIRECT_COLOR_INDEX, Part(DefaultColorIndex));
    }

    public sealed class SwitchOffCommand : RGBLightCommand
    {
        /// <summary>
        /// There is no separate command for off: index 0 is black in DefaultColorSet.
        /// </summary>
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

/// <summary>
/// Shares IZEKORGBLight with the RGB light, so code that looks for lights by that interface finds
/// this one too.
/// </summary>
public sealed class ZEKOChargingLight(ZEKOService.Builder builder) : ZEKOService(builder), IZEKORGBLight
{
    public override string ServiceName => "Charging Light";
    public ChargingLightMode Mode => (ChargingLightMode?)InputFormat?.Mode ?? ChargingLightMode.Unknown;

    protected override void NotifySpecificObservers(ZEKOValue? oldValue, ZEKOValue newValue)
    {
        // Values of other modes are skipped without a log entry; only mode 0 carries the colour.
        if (newValue.Mode != 0) return;
        foreach (var listener in ListenersOf<IZEKOChargingLightDelegate>()) listener.DidUpdateChargingLightColor(this, oldValue, newValue);
    }
}

public enum LightMode
{
    Percentage = 0,
    Unknown = -1,
}

public sealed class ZEKOSingleColorLight(ZEKOService.Builder builder) : ZEKOService(builder), IZEKOSingleColorLight
{
    public override string ServiceName => "Light";

    public sealed class SetPercentCommand : ZEKOServiceCommand
    {
        public int Percentage { get; set; }
        public override IReadOnlyCollection<IOType> SupportedIOTypes => [IOType.ZEIOTypeLight];
        /// <summary>
        /// EncodePower turns the percentage into the byte that is sent, as it does for the lamps of
        /// the distance sensor.
        /// </summary>
        protected internal override CommandPayload MakeCommandPayload() => WriteMode((int)LightMode.Percentage, EncodePower(Percentage));
    }
}
