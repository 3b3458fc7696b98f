/*
 * Joins a command's name and its encoded parameters into one text, which the subclass delivers
 * through SendMessageToNative.
 */
using System.Text;

namespace Bridges.Bluetooth.TextProtocol;

/// <summary>Sends the commands to the native module.</summary>
public interface IPlovoToNativeBridge
{
    void SendToNative(string messageName, params ReadOnlySpan<Parameter> parameters);
}

public abstract class AbstractPlovoToNativeBridge : IPlovoToNativeBridge
{
    public virtual void SendToNative(string messageName, params ReadOnlySpan<Parameter> parameters) =>
        SendMessageToNative(CreateMessage(messageName, parameters));

    protected abstract void SendMessageToNative(string message);

    internal static string CreateMessage(string messageName, params ReadOnlySpan<Parameter> parameters)
    {
        var text = new StringBuilder(messageName, capacity: 256);
        // A name with two parameters becomes "name|first|second"; without parameters it stays
        // bare. Nothing is escaped here, so Encode must not return a '|'.
        foreach (var parameter in parameters) text.Append('|').Append(parameter.Encode());
        return text.ToString();
    }
}
