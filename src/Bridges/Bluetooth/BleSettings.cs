using Newtonsoft.Json;

namespace Bridges.Bluetooth;

public sealed class BleSettings(BleSettings.Filtering filter)
{
    public Filtering Filter { get; } = filter;

    /// <summary>Watches all traffic for breaches of the native protocol and reports them; changes nothing.</summary>
    public bool EnableSelfCheck { get; init; }

    /// <summary>Which services make a device worth reporting.</summary>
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
