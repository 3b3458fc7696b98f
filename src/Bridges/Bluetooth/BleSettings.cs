using Newtonsoft.Json;

namespace Bridges.Bluetooth;

public sealed class BleSettings(BleSettings.Filtering filter)
{
    public Filtering Filter { get; } = filter;

    /// <summary>Checks all traffic for violations of the native protocol and reports them; the traffic itself is not changed.</summary>
    public bool EnableSelfCheck { get; init; }

    /// <summary>The services that a device must offer to be reported.</summary>
    public sealed class Filtering
    {
        public GattService[] GattServices { get; init; } = [];

        /// <summary>The JSON that the native module reads; it takes "True" and "False" as texts only.</summary>
        public override string ToString() => JsonConvert.SerializeObject(new
        {
            GattServices = GattServices.Select(service => new
            {
                service.Uuid,
                Characteristics = service.Characteristics.Select(characteristic => new
                {
                    characteristic.Uuid,
                    NotifyValue = characteristic.NotifyValue.ToString(),
                }),
            }),
        });
    }
}
