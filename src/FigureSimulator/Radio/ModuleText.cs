using System.Text;

namespace FigureSimulator.Radio;

/// <summary>One text between the app and the Bluetooth module.</summary>
public readonly record struct ModuleText(bool FromApp, string Text);

/// <summary>How the module writes what a text cannot hold as it stands; "%" is nothing at all.</summary>
internal static class Encoded
{
    public static string Text(string? text) => text is null ? "%" : Convert.ToBase64String(Encoding.UTF8.GetBytes(text));

    public static string Bytes(byte[]? bytes) => bytes is null ? "%" : Convert.ToBase64String(bytes);
}
