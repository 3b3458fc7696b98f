using DeviceSdk.Devices;
using DeviceSdk.Messages;
using Engine.Time;
using FigureSimulator.Toys;

namespace FigureSimulator.Hubs;

/// <summary>A hub with two like motors, a lamp, a distance sensor and what is built into it.</summary>
public sealed class Hub : HubToy, IDisposable
{
    private const byte PairId = 16;

    private readonly FlashLoader flashLoader;
    private readonly IDisposable eachFrame;
    private readonly Port voltage = new(60, IOType.ZEIOTypeVoltage,
        new PortMode("VLT L", 1, ModeInformationValueFormatType.TYPE_16BIT) { Raw = (0, 4095), SI = (0, 9615), Symbol = "mV" });
    private MotorPair? pair;

    public Hub(string id, string name) : base(DeviceType.Hub128, id, name)
    {
        flashLoader = new FlashLoader(this);
        Add(MotorA, MotorB, Lamp, Distance, Light, voltage,
            new Port(59, IOType.ZEIOTypeCurrent,
                new PortMode("CUR L", 1, ModeInformationValueFormatType.TYPE_16BIT) { Raw = (0, 4095), SI = (0, 4175), Symbol = "mA" }),
            Acceleration);
        Distance.SetValue(0, 300);
        Acceleration.SetValue(0, 0, 0, 1000); // it stands on the table
        LinkEnded += () => Split(PairId); // ports are joined only for the app that asked for it
        Changed += MeasureVoltage;
        MeasureVoltage();
        eachFrame = Loop.Every(Phase.Routines, EachFrame);
    }

    public Motor MotorA { get; } = new(0, IOType.ZEIOTypeMekronAngularMotorM);
    public Motor MotorB { get; } = new(1, IOType.ZEIOTypeMekronAngularMotorM);

    /// <summary>The lamp's brightness in percent.</summary>
    public Port Lamp { get; } = new(2, IOType.ZEIOTypeLight, new PortMode("LUMI") { IsInput = false, IsOutput = true, Symbol = "PCT" });

    /// <summary>The distance to an obstacle in millimetres; the last mode controls the sensor's four lights.</summary>
    public Port Distance { get; } = new(3, IOType.ZEIOTypeMekronDistanceSensor,
        Millimetres("DISTL", 2500), Millimetres("DISTS", 320), Millimetres("SINGL", 2500),
        new PortMode("LISTN") { Raw = (0, 1), SI = (0, 1) },
        Millimetres("TRAW", 14577), new PortMode("LIGHT", 4) { IsInput = false, IsOutput = true, Symbol = "PCT" });

    /// <summary>The lamp in the middle of the hub.</summary>
    public RgbLight Light { get; } = new(50);

    /// <summary>In thousandths of the earth's pull, along three axes.</summary>
    public Port Acceleration { get; } = new(97, IOType.ZEIOTypeMekron3AxisAccelerometer,
        new PortMode("GRV", 3, ModeInformationValueFormatType.TYPE_16BIT) { Raw = (-8000, 8000), SI = (-8000, 8000), Symbol = "mG" });

    /// <summary>Whether the hub has no firmware to run and waits for some.</summary>
    public bool IsInFlashLoader { get; private set; }

    /// <summary>The last firmware that was stored, with the empty memory behind it.</summary>
    internal byte[]? Accepted { get; private set; }

    public override IReadOnlyList<RadioService> Services => IsInFlashLoader ? [flashLoader] : base.Services;
    public override bool IsWriting => IsInFlashLoader && flashLoader.IsWriting;
    protected override double GoodbyeSeconds => 1;

    public void Dispose() => eachFrame.Dispose();

    public override Advertisement Advertise() =>
        IsInFlashLoader ? new(Name, flashLoader.Uuid, [.. Firmware.unparse(), TypeByte, 0]) : base.Advertise();

    protected override void SayGoodbye()
    {
        if (!IsInFlashLoader) base.SayGoodbye();
    }

    internal override void EnterFlashLoader()
    {
        base.EnterFlashLoader();
        Later.In(GoodbyeSeconds, () =>
        {
            if (IsOn) RestartInto(flashLoader: true);
        });
    }

    internal void StartFirmware() => RestartInto(flashLoader: false);

    /// <summary>New firmware knows nothing of the hub's name and network.</summary>
    internal void StartFirmware(ZEKORevision version, byte[] image)
    {
        (Firmware, Accepted) = (version, image);
        Reset(HubProperty.NAME);
        Reset(HubProperty.HARDWARE_NETWORK_ID);
        StartFirmware();
    }

    internal void StayInFlashLoader() => RestartInto(flashLoader: true);

    internal void HangUp() => Disconnect();

    /// <summary>Leaves the hub as a failed update does.</summary>
    internal void LoseFirmware() => IsInFlashLoader = true;

    internal override bool Join(byte portA, byte portB)
    {
        if (pair is not null || (portA, portB) is not (0, 1)) return false;
        Attach(pair = new MotorPair(PairId, MotorA, MotorB));
        return true;
    }

    internal override bool Split(byte port)
    {
        if (pair is null || port != PairId) return false;
        Detach(pair);
        pair.Dispose();
        pair = null;
        return true;
    }

    private static PortMode Millimetres(string name, int furthest) =>
        new(name, 1, ModeInformationValueFormatType.TYPE_16BIT) { Raw = (0, furthest), SI = (0, furthest), Symbol = "MM" };

    private void RestartInto(bool flashLoader)
    {
        Vanish();
        IsInFlashLoader = flashLoader;
        SwitchOn();
    }

    private void EachFrame()
    {
        MotorA.EachFrame();
        MotorB.EachFrame();
    }

    private void MeasureVoltage()
    {
        const int emptyMillivolts = 6000, fullMillivolts = 8400;
        voltage.SetValue(0, (emptyMillivolts + (fullMillivolts - emptyMillivolts) * Battery / 100) * 4095f / 9615);
    }
}
