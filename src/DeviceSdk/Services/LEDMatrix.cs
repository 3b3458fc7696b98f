/*
 * Drives a lamp matrix through four modes: a level bar, one colour for all, single pixels and a
 * transition. Each nested command turns its properties into bytes with the encoders of
 * LEDMatrixCommand and writes them to its own mode. The encoders limit the values while the
 * payload is made, so the properties keep whatever was assigned.
 */
using DeviceSdk.Commands;
using DeviceSdk.Devices;
using DeviceSdk.Messages;

namespace DeviceSdk.Services;

public interface IZEKOLEDMatrix : IZEKOService;

/// <summary>Three by three lamps with eleven colours.</summary>
public sealed class ZEKOLEDMatrix(ZEKOService.Builder builder) : ZEKOService(builder), IZEKOLEDMatrix
{
    public enum Mode
    {
        Level = 0,
        Color = 1,
        Pixel = 2,
        Transition = 3,
        Unknown = -1,
    }

    public override string ServiceName => "LEDMatrix";
    /// <summary>
    /// Unknown stands for a missing input format. A mode number that the enum lacks is passed on as
    /// it is: 4 gives (Mode)4, not Unknown.
    /// </summary>
    public Mode MatrixMode => (Mode?)InputFormat?.Mode ?? Mode.Unknown;

    public readonly record struct PixelConfiguration(int Color, int Intensity);

    public abstract class LEDMatrixCommand : ZEKOServiceCommand
    {
        public override IReadOnlyCollection<IOType> SupportedIOTypes => IOTypes.LEDMatrices;

        /// <summary>
        /// Negative levels go out in two's complement: −9 becomes 0xF7, and −20 is first limited to
        /// −9.
        /// </summary>
        protected static byte EncodeLedMatrixLevel(int level) => (byte)Math.Clamp(level, -9, 9);
        protected static byte EncodeLedMatrixColor(int color) => (byte)Math.Clamp(color, 0, 10);
        protected static byte EncodeLedMatrixTransitionColor(int transition) => (byte)Math.Clamp(transition, 0, 10);
        protected static byte EncodeLedMatrixTransitionType(int transition) => (byte)Math.Clamp(transition, 0, 2);

        /// <summary>Colour in the lower half, intensity in the upper.</summary>
        protected static byte EncodeLedMatrixColorAndIntensity(PixelConfiguration pixel) =>
            Math.Min((byte)(pixel.Color + 16 * pixel.Intensity), (byte)0xAA);
    }

    /// <summary>A bar of −9 to 9 lamps.</summary>
    public sealed class SetLevelCommand : LEDMatrixCommand
    {
        public int Level { get; set; }
        protected internal override CommandPayload MakeCommandPayload() => WriteMode((int)Mode.Level, EncodeLedMatrixLevel(Level));
    }

    public sealed class SetColorCommand : LEDMatrixCommand
    {
        public int Color { get; set; }
        public int Transition { get; set; }

        protected internal override CommandPayload MakeCommandPayload() => WriteMode(
            (int)Mode.Color, EncodeLedMatrixColor(Color), EncodeLedMatrixColor(Color), EncodeLedMatrixTransitionColor(Transition));
    }

    public sealed class SetPixelCommand : LEDMatrixCommand
    {
        /// <summary>
        /// The array is fixed at nine, one entry per lamp, and callers fill it in place. Entries
        /// left alone are sent as 0, colour 0 at intensity 0.
        /// </summary>
        public PixelConfiguration[] Pixels { get; } = new PixelConfiguration[9];

        protected internal override CommandPayload MakeCommandPayload() =>
            WriteMode((int)Mode.Pixel, [.. Pixels.Select(EncodeLedMatrixColorAndIntensity), 0, 0]);
    }

    public sealed class SetTransitionCommand : LEDMatrixCommand
    {
        public int Transition { get; set; }
        protected internal override CommandPayload MakeCommandPayload() =>
            WriteMode((int)Mode.Transition, EncodeLedMatrixTransitionType(Transition));
    }
}
