using System.Runtime.CompilerServices;

namespace RenderingCore.Settings;

/// <summary>
/// A number that stands for the values of an object's settings. It changes with each of them, and returns to its old value with the old
/// settings, which snapshots change for a moment. The setters of the properties keep it up to date.
/// </summary>
internal struct SettingsLook
{
    public int Value { get; private set; }

    public void Set<T>(ref T setting, T value, [CallerMemberName] string name = "")
    {
        Value ^= HashCode.Combine(name, setting) ^ HashCode.Combine(name, value);
        setting = value;
    }
}
