using DeviceSdk.Commands;
using DeviceSdk.Messages;

namespace DeviceSdk.Services;

public enum ZEPiezoTonePlayerNote
{
    ZEPiezoTonePlayerNoteC = 1,
    ZEPiezoTonePlayerNoteCis = 2,
    ZEPiezoTonePlayerNoteD = 3,
    ZEPiezoTonePlayerNoteDis = 4,
    ZEPiezoTonePlayerNoteE = 5,
    ZEPiezoTonePlayerNoteF = 6,
    ZEPiezoTonePlayerNoteFis = 7,
    ZEPiezoTonePlayerNoteG = 8,
    ZEPiezoTonePlayerNoteGis = 9,
    ZEPiezoTonePlayerNoteA = 10,
    ZEPiezoTonePlayerNoteAis = 11,
    ZEPiezoTonePlayerNoteB = 12,
}

public sealed class ZEKOPiezoTonePlayer(ZEKOService.Builder builder) : ZEKOService(builder)
{
    public override string ServiceName => "Piezo Tone Player";

    /// <summary>Hubs of this generation take no tones: sending one throws.</summary>
    public abstract class PiezoTonePlayerCommand : ZEKOServiceCommand
    {
        /// <summary>Hertz.</summary>
        public const int PIEZO_TONE_MAX_FREQUENCY = 1500;

        /// <summary>Milliseconds.</summary>
        public const int PIEZO_TONE_MAX_DURATION = 65536;

        public override IReadOnlyCollection<IOType> SupportedIOTypes => [IOType.ZEIOTypePiezoTone];

        protected internal sealed override CommandPayload MakeCommandPayload() =>
            throw new NotImplementedException("Piezo commands are not supported in V.3.x of the ZEKO BLE SDK");
    }

    public sealed class PlayNoteCommand : PiezoTonePlayerCommand
    {
        public ZEPiezoTonePlayerNote Note { get; set; }
        public int Octave { get; set; }
        public int Milliseconds { get; set; }
    }

    public sealed class PlayFrequencyCommand : PiezoTonePlayerCommand
    {
        public int Frequency { get; set; }
        public int Milliseconds { get; set; }
    }

    public sealed class StopPlayingCommand : PiezoTonePlayerCommand;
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

    public abstract class SoundPlayerCommand : ZEKOServiceCommand
    {
        public override IReadOnlyCollection<IOType> SupportedIOTypes => [IOType.ZEIOTypeSoundPlayer];
    }

    public sealed class PlayToneIndexCommand : SoundPlayerCommand
    {
        public ZESoundPlayerTone Value { get; set; }
        protected internal override CommandPayload MakeCommandPayload() => WriteMode((int)ZESoundPlayerMode.Tone, (byte)Value);
    }

    public sealed class PlaySoundIndexCommand : SoundPlayerCommand
    {
        public ZESoundPlayerSound Value { get; set; }
        protected internal override CommandPayload MakeCommandPayload() => WriteMode((int)ZESoundPlayerMode.Sound, (byte)Value);
    }
}
