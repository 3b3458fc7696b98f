namespace Radio;

/// <summary>How the machine's own Bluetooth is, as far as a person must know.</summary>
public enum RadioStatus
{
    /// <summary>The machine has no adapter, or no service for it.</summary>
    Absent,

    /// <summary>The program may not use it.</summary>
    Refused,
    Off,
    On,
}
