/*
 * Splits the native module's answers at '|' into a name part and a truth value, and leaves it to
 * the enum extensions to find the matching type.
 */
namespace Bridges.Permissions;

public interface INativeMessageParser
{
    (bool Granted, PermissionType Type) ParsePermissionMessage(string data);
    (bool Enabled, FeatureType Type) ParseFeatureMessage(string data);
}

internal sealed class AndroidMessageParser : INativeMessageParser
{
    /// <summary>
    /// For "a,b|true" the names are a and b, in that order. A text without '|' or with something
    /// other than true or false throws.
    /// </summary>
    public (bool Granted, PermissionType Type) ParsePermissionMessage(string data)
    {
        var parts = data.Split('|');
        // Older systems do not ask for Bluetooth permissions, so their answer names none.
        string[] permissions = parts[0] == "" ? [] : parts[0].Split(',');
        return (bool.Parse(parts[1]), PermissionTypeExtensions.FromString(permissions));
    }

    public (bool Enabled, FeatureType Type) ParseFeatureMessage(string data)
    {
        var parts = data.Split('|');
        return (bool.Parse(parts[1]), FeatureTypeExtensions.FromString(parts[0]));
    }
}
