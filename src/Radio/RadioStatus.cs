namespace Radio;

/// <summary>The state of the machine's own Bluetooth, as far as the user has to know it.</summary>
public enum RadioStatus
{
    /// <summary>The machine has no adapter, or no service for it.</summary>
    Absent,

    /// <summary>The program may not use it.</summary>
    Refused,
    Off,
    On,
}
