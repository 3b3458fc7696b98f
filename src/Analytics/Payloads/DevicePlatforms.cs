namespace Analytics.Payloads;

public sealed class DevicePlatforms
{
    private DevicePlatforms(string value) => Value = value;

    public string Value { get; set; }

    public static DevicePlatforms Desktop => new("pc");
    public static DevicePlatforms Mobile => new("mob");
    public static DevicePlatforms General => new("app");
}

public sealed class StorageMechanism
{
    private StorageMechanism(string value) => Value = value;

    public string Value { get; set; }

    public static StorageMechanism LocalStorage => new("LOCAL_STORAGE");
}
