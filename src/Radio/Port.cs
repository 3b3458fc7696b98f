using Tmds.DBus.Protocol;

namespace Radio;

/// <summary>A characteristic of a device, and which direct lines the Bluetooth service has for it.</summary>
internal sealed record Port(string Path, string Service, string Uuid, bool HasLineIn, bool HasLineOut)
{
    /// <summary>Whether a program listened to it when it was first seen.</summary>
    public bool HasListener { get; private init; }

    public static Port Read(string path, string service, string uuid, Dictionary<string, VariantValue> properties) =>
        new(path, service, uuid, properties.ContainsKey("NotifyAcquired"), properties.ContainsKey("WriteAcquired"))
        {
            HasListener = properties.IsTrue("Notifying") || properties.IsTrue("NotifyAcquired"),
        };
}

internal static class PropertyExtensions
{
    public static bool IsTrue(this Dictionary<string, VariantValue> properties, string name) =>
        properties.TryGetValue(name, out var value) && value.Type == VariantValueType.Bool && value.GetBool();
}
