namespace App.Toys;

/// <summary>The parts of a figure's advertised name. Missing parts are empty.</summary>
/// <param name="DeviceID">Four characters that identify the figure.</param>
public readonly record struct DeviceNameInfo(string DeviceName, string ColorKey, string IconKey, string DeviceID);

/// <summary>
/// Reads and writes the sign that the child has chosen, which is part of the figure's name: "Pelto Ab3x_a_r" consists of the
/// name, the figure's id, the key of the symbol and the key of the colour.
/// </summary>
public static class DeviceInfoSerializer
{
    private const int NameLength = 5, IdLength = 4;
    private const string DeviceDefaultName = "Pelto", OldName = "ZEKO Pelto";

    public static string SerializedDeviceInfo(DeviceNameInfo info)
    {
        var name = info.DeviceName.Length > NameLength ? DeviceDefaultName : info.DeviceName;
        return info is { IconKey.Length: > 0, ColorKey.Length: > 0 }
            ? $"{name} {info.DeviceID}_{info.IconKey}_{info.ColorKey}" : $"{name} {info.DeviceID}";
    }

    public static DeviceNameInfo DeserializedDeviceInfo(string? name)
    {
        var text = name ?? "";
        var info = IsOldConventionDeviceName(text) ? DeserializedDeviceInfoOldImpl(text) : DeserializedDeviceInfoNewImpl(text);
        return IsValidId(info.DeviceID) ? info : info with { DeviceID = "" };
    }

    public static bool IsOldConventionDeviceName(string text) => text.Contains(OldName, StringComparison.Ordinal);

    public static bool IsValidId(string? text) => text?.Length == IdLength;

    private static DeviceNameInfo DeserializedDeviceInfoOldImpl(string text) =>
        text.Split('_', 3) is [_, var icon, var color] ? new(DeviceDefaultName, color, icon, "") : new(DeviceDefaultName, "", "", "");

    private static DeviceNameInfo DeserializedDeviceInfoNewImpl(string text)
    {
        var pieces = text.Split(' ');
        var (icon, color) = GetIconColorData(text);
        return new(pieces[0], color, icon, pieces.Length > 1 ? pieces[1].Split('_')[0] : "");
    }

    /// <summary>Returns the characters after the first and after the second underscore.</summary>
    private static (string Icon, string Color) GetIconColorData(string text)
    {
        var first = text.IndexOf('_');
        var second = first < 0 ? -1 : text.IndexOf('_', first + 1);
        return second < 0 ? ("", "") : (text.Substring(first + 1, 1), second + 1 < text.Length ? text.Substring(second + 1, 1) : "");
    }
}

public static class DeviceIdGenerator
{
    private const string Chars = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";

    public static string GenerateRandomString(int length) =>
        string.Create(length, 0, static (text, _) => Random.Shared.GetItems(Chars, text));
}
