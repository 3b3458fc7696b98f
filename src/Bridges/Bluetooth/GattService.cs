namespace Bridges.Bluetooth;

/// <param name="Uuid">The UUID in the spelling of the scanner's filter; events spell it in lower case.</param>
public sealed record GattService(string Uuid, GattCharacteristic[] Characteristics)
{
    /// <summary>The hub service, the boot loader's and the one for image downloads over the air, in this order.</summary>
    public static readonly GattService[] AllServices =
    [
        new("00001623-1212-efde-1623-785feabcd123", [new("00001624-1212-efde-1623-785feabcd123", NotifyValue: true)]),
        new("00001625-1212-efde-1623-785feabcd123", [new("00001626-1212-efde-1623-785feabcd123", NotifyValue: true)]),
        new("F000FFC0-0451-4000-B000-000000000000",
        [
            new("F000FFC1-0451-4000-B000-000000000000", NotifyValue: true),
            new("F000FFC2-0451-4000-B000-000000000000", NotifyValue: true),
            new("F000FFC3-0451-4000-B000-000000000000", NotifyValue: false),
            new("F000FFC4-0451-4000-B000-000000000000", NotifyValue: false),
            new("F000FFC5-0451-4000-B000-000000000000", NotifyValue: true),
        ]),
    ];
}

/// <param name="NotifyValue">Whether the native module subscribes to the characteristic's notifications.</param>
public sealed record GattCharacteristic(string Uuid, bool NotifyValue);
