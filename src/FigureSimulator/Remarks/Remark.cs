using DeviceSdk.Hubs;
using DeviceSdk.Messages;
using FigureSimulator.Figures;
using FigureSimulator.Radio;
using FigureSimulator.Toys;

namespace FigureSimulator.Remarks;

/// <summary>Describes a text between app and module for people: its direction, the toy, the meaning, and the bytes.</summary>
public sealed record Remark(bool FromApp, Toy Toy, string Words, string Bytes)
{
    /// <summary>Null for texts that say nothing about a toy, or nothing new.</summary>
    internal static Remark? Of(ModuleText text, IReadOnlyList<Toy> toys)
    {
        if (text.Text.Contains(UpgradeWords.ImageBlocks, StringComparison.Ordinal)) return null; // thousands, and all alike
        var parts = text.Text.Split('|');
        if (parts.Length < 3 || toys.FirstOrDefault(toy => toy.Id == parts[1]) is not { } toy) return null;
        return parts[0] switch
        {
            "SendPacket" or "ReceivedPacket" or "SendPacketNotifyOnDataTransmitted" =>
                OfPacket(text.FromApp, toy, parts[2], parts[3], Convert.FromBase64String(parts[4])),
            "ConnectToDevice" => new(true, toy, "connect", ""),
            "DisconnectFromDevice" => new(true, toy, "disconnect", ""),
            "DeviceConnectionStateChanged" when parts[2] != "Connecting" =>
                new(false, toy, parts[2] == "Connected" ? "is connected" : "is disconnected", ""),
            _ => null,
        };
    }

    /// <summary>A toy that begins to advertise.</summary>
    internal static Remark Calls(Toy toy) =>
        new(false, toy, toy is Figure { FriendshipCode: not Friendship.NoCode } ? "calls the app, with a friend" : "calls the app", "");

    private static Remark? OfPacket(bool fromApp, Toy toy, string service, string characteristic, byte[] data)
    {
        string? words;
        try
        {
            words = service == ZEKODevice.V3_SERVICE
                ? Describe(ZekoMessage.parse(data), toy)
                : UpgradeWords.Of(fromApp, service, characteristic, data);
        }
        catch (Exception error) when (error is ArgumentException or EndOfStreamException or FormatException) { words = "packet"; }
        return words is null ? null : new(fromApp, toy, words, BitConverter.ToString(data).Replace('-', ' '));
    }

    private static string Describe(ZekoMessage message, Toy toy) => message switch
    {
        MessageHubProperty property => Describe(property),
        MessageHubAlert alert => $"{Plain(alert.alert)}{alert.operation switch
        {
            HubAlertOperation.REQUEST_UPDATE => "?",
            HubAlertOperation.UPDATE => alert.payload is [not 0, ..] ? ": yes" : ": no",
            _ => ", tell me",
        }}",
        MessageHubAction action => Plain(action.action),
        MessageHubAttachedIODetached gone => $"port {gone.portID} is free",
        MessageHubAttachedIOAbstractAttached found => $"port {found.portID}: {found.ioType.ToString().Replace("ZEIOType", "")}",
        MessagePortInformationRequest { information: PortInformationType.VALUE } asked => $"port {asked.portID} value?",
        MessagePortInformationRequest asked => $"port {asked.portID} modes?",
        MessagePortInformation told => $"port {told.portID} modes",
        MessagePortModeInformationRequest asked => $"port {asked.portID}, mode {asked.mode} {Plain(asked.information)}?",
        MessagePortModeInformationName told => $"port {told.portID}, mode {told.mode} is {told.name}",
        MessagePortModeInformation told => $"port {told.portID}, mode {told.mode} {Plain(told.information)}",
        MessagePortInputFormatSetupSingle wish => $"port {wish.portID}, report mode {wish.mode}",
        MessagePortInputFormatSingle now => $"port {now.portID} reports mode {now.mode}",
        MessagePortValueSingle value when toy is Figure figure && figure.Understand(value) is { } happened => happened,
        MessagePortValueSingle value => $"port {value.portID} value",
        MessagePortOutputCommandFeedback done => $"port {done.portID} obeys",
        MessagePortRelated other => $"port {other.portID} {Plain(other.msgType)}",
        _ => Plain(message.msgType),
    };

    private static string Describe(MessageHubProperty message)
    {
        var name = message.property switch
        {
            HubProperty.BATTERY_VOLTAGE => "battery",
            HubProperty.SPEAKER_VOLUME => "sound",
            HubProperty.RSSI => "signal",
            HubProperty.MANUFACTURER_NAME => "maker",
            HubProperty.PRIMARY_MAC_ADDRESS => "address",
            var other => Plain(other),
        };
        var value = (message.property, message.payload) switch
        {
            (HubProperty.BATTERY_VOLTAGE, [var percent]) => $" {percent}%",
            (HubProperty.SPEAKER_VOLUME, [var volume]) => $" {volume}",
            (HubProperty.RSSI, [var signal]) => $" {(sbyte)signal}",
            (HubProperty.BUTTON, [var pressed]) => pressed != 0 ? " pressed" : " released",
            _ => "",
        };
        return message.operation switch
        {
            HubPropertyOperation.REQUEST_UPDATE => $"{name}?",
            HubPropertyOperation.ENABLE_UPDATES => $"{name}, tell me",
            _ => name + value,
        };
    }

    private static string Plain<T>(T member) where T : struct, Enum => member.ToString().ToLowerInvariant().Replace('_', ' ');
}
