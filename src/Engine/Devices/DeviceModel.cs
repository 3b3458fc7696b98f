using System.Numerics;

namespace Engine.Devices;

/// <summary>A device to simulate; its screen is measured in landscape orientation.</summary>
public sealed record DeviceModel(string Name, Vector2 Points, bool IsTablet)
{
    public static readonly DeviceModel Tablet = new("tablet", new(1280, 800), true);
    public static readonly DeviceModel Phone = new("phone", new(844, 390), false);

    public static IReadOnlyList<DeviceModel> All { get; } = [Tablet, Phone];

    public static DeviceModel? ByName(string name) =>
        All.FirstOrDefault(model => model.Name.Equals(name, StringComparison.OrdinalIgnoreCase));

    public override string ToString() => Name;
}
