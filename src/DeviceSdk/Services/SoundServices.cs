using DeviceSdk.Devices;
using DeviceSdk.Services.Commands;

namespace DeviceSdk.Services;

/// <summary>This generation of hubs takes no tones for it, so it has no commands.</summary>
public sealed class ZEKOPiezoTonePlayer(ZEKOService.Builder builder) : ZEKOService(builder)
{
    public override string ServiceName => "Piezo Tone Player";
}

public enum ZESoundPlayerMode
{
    Tone = 0,
    Sound = 1,
    Unknown = 2,
}

public enum ZESoundPlayerTone
{
    Stop = 0,
    Low = 3,
    Medium = 9,
    High = 10,
}

public enum ZESoundPlayerSound
{
    Stop = 0,
    Sound1 = 3,
    Sound2 = 5,
    Sound3 = 7,
    Sound4 = 9,
    Sound5 = 10,
}

public sealed class ZEKOSoundPlayer(ZEKOService.Builder builder) : ZEKOService(builder)
{
    public override string ServiceName => "Sound Player";
    public ZESoundPlayerMode SoundPlayerMode => (ZESoundPlayerMode?)InputFormat?.Mode ?? ZESoundPlayerMode.Unknown;

    public sealed class PlayToneIndexCommand : ZEKOServiceCommand
    {
        public ZESoundPlayerTone Value { get; set; }
        public override IReadOnlyCollection<IOType> SupportedIOTypes => [IOType.ZEIOTypeSoundPlayer];
        protected internal override CommandPayload MakeCommandPayload() => WriteMode((int)ZESoundPlayerMode.Tone, (byte)Value);
    }

    public sealed class PlaySoundIndexCommand : ZEKOServiceCommand
    {
        public ZESoundPlayerSound Value { get; set; }
        public override IReadOnlyCollection<IOType> SupportedIOTypes => [IOType.ZEIOTypeSoundPlayer];
        protected internal override CommandPayload MakeCommandPayload() => WriteMode((int)ZESoundPlayerMode.Sound, (byte)Value);
    }
}
