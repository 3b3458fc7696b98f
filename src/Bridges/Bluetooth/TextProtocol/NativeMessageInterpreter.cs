/*
 * Turns one text into one call on toPlovo. HandleMessage is the entry that catches failures;
 * DecodeAndInvoke picks the case by the event's name, checks the parameter count, decodes the
 * fields and raises the event. The names, field order and counts must match those that
 * ModuleEvents writes. Subscribers run inside the same call, so their exceptions end up in
 * HandleMessage too.
 */
using Engine;
using Foundation.Logging;

namespace Bridges.Bluetooth.TextProtocol;

/// <summary>Decodes the native module's texts. A text that cannot be read, or whose subscribers throw, is logged and dropped.</summary>
internal sealed class NativeMessageInterpreter(NativeToPlovo toPlovo)
{
    private static readonly ILog log = LogManager.GetLogger<NativeMessageInterpreter>();

    public void HandleMessage(string message)
    {
        try { DecodeAndInvoke(message, toPlovo); }
        catch (Exception error)
        {
            log.Error($"Interpreting failed for the N2P message <{message}>", error);
            // The text was valid, so a subscriber has failed. That must be reported even while this log is switched off.
            if (error is not (FormatException or OverflowException)) EngineLog.Error(error, this);
        }
    }

    /// <summary>
    /// Lets exceptions through to the caller. Parameters are decoded before the event is raised, so
    /// a text with one unreadable field raises no event at all.
    /// </summary>
    internal static void DecodeAndInvoke(string messageStr, NativeToPlovo toPlovo)
    {
        var message = new MessageToPlovo(messageStr);
        switch (message.MessageType)
        {
            case "ReceivedPacket":
                message.AssertParameterCount(4);
                // A "%" in the last field gives null data, which the event carries on to its
                // subscribers.
                toPlovo.OnPacketReceived(new(message.Token(1), message.UUID(2), message.UUID(3), message.Bytes(4)));
                break;
            case "PacketSent":
                message.AssertParameterCount(3);
                // This text has only three parameters, so there is no number to pass on.
                toPlovo.OnPacketSent(new(message.Token(1), message.UUID(2), message.UUID(3), SequenceNumber: 0));
                break;
            case "PacketTransmitted":
                message.AssertParameterCount(4);
                toPlovo.OnPacketTransmitted(new(message.Token(1), message.UUID(2), message.UUID(3), message.Int(4)));
                break;
            case "PacketDropped":
                message.AssertParameterCount(4);
                toPlovo.OnPacketDropped(new(message.Token(1), message.UUID(2), message.UUID(3), message.Int(4)));
                break;
            case "ScanStateChanged":
                message.AssertParameterCount(1);
                toPlovo.OnAdapterScanStateChanged(new(message.Member<AdapterScanState>(1)));
                break;
            case "DeviceStateChanged":
                message.AssertParameterCount(6);
                // The name and the manufacturer data are Base64 or "%", the service is a plain
                // GUID, and an empty or "%" service becomes null.
                toPlovo.OnDeviceStateChanged(new(message.Token(1), message.Member<DeviceVisibilityState>(2), message.String(3),
                    message.OptionalGuid(4), message.Int(5), message.Bytes(6)));
                break;
            case "DeviceDisappeared":
                message.AssertParameterCount(1);
                toPlovo.OnDeviceDisappeared(new(message.Token(1)));
                break;
            case "DeviceConnectionStateChanged":
                message.AssertParameterCount(3);
                // "DeviceConnectionStateChanged|a|Connected|%" gives Connected with a null error
                // message.
                toPlovo.OnDeviceConnectionStateChanged(new(message.Token(1), message.Member<DeviceConnectionState>(2), message.String(3)));
                break;
            case "WriteMTUSize":
                // Logged before the count is checked, so a malformed text leaves this trace as
                // well.
                EngineLog.Info("NativeMessageInterpreter: WriteMTUSize:");
                message.AssertParameterCount(4);
                toPlovo.OnWriteMTUSize(new(message.Token(1), message.UUID(2), message.UUID(3), message.Int(4)));
                break;
            case "MtuSizeChanged":
                message.AssertParameterCount(2);
                toPlovo.OnMtuSizeChanged(new(message.Token(1), message.Int(2)));
                break;
            case "Log":
                message.AssertParameterCount(2);
                // Both fields are Base64, including the level, so "warn" does not appear in the
                // text as such.
                toPlovo.OnLog(message.String(1), LogLevelFromString(message.String(2)));
                break;
            case "Error":
                message.AssertParameterCount(1);
                toPlovo.OnError(new(message.String(1)));
                break;
            default:
                // An unknown name becomes an Error event rather than an exception, so the bridge's
                // subscribers hear of it, with the whole text.
                toPlovo.OnError(new($"Unhandled message-from-native: <{messageStr}>"));
                break;
        }
    }

    internal static LogLevel LogLevelFromString(string? logLevel)
    {
        // Case does not matter: "Warn" and "warn" both give WARN. A null level, sent as "%", falls
        // through to the default.
        switch (logLevel?.ToLowerInvariant())
        {
            case "verbose": return LogLevel.VERBOSE;
            case "debug": return LogLevel.DEBUG;
            case "info": return LogLevel.INFO;
            case "warn": return LogLevel.WARN;
            case "error": return LogLevel.ERROR;
            case "fatal": return LogLevel.FATAL;
            default:
                log.Warn($"{logLevel} is not a recognized log category (check the names of log-categories send from the native side)");
                // An unknown level must not cost the message itself, so it is still passed on, as
                // DEBUG.
                return LogLevel.DEBUG;
        }
    }
}
