using DeviceSdk.Figures;
using DeviceSdk.Messages;
using Engine.Time;

namespace FigureSimulator.Tests;

public sealed class RemarkTests : IDisposable
{
    private readonly Phone phone = new();

    public void Dispose() => phone.Dispose();

    [Fact]
    public void Logged_messages_are_readable()
    {
        var lines = new List<string>();
        phone.Box.Remarked += remark => lines.Add($"{(remark.FromApp ? ">" : "<")} {remark.Toy.Name} {remark.Words} [{remark.Bytes}]");
        var pelto = phone.Box.Pelto;
        pelto.Battery = 82;
        phone.Connect(pelto);
        HandClock.Advance(0.1);
        Assert.Equal(["< Pelto calls the app []", "> Pelto connect []", "< Pelto is connected []"], lines[..3]);
        Assert.Equal("< Pelto port 50: MOSKGameEngine [0F 00 04 32 01 46 00 00 00 00 12 00 00 00 10]", lines[3]);
        lines.Clear();
        phone.Ask(pelto, new MessageHubProperty(0, HubProperty.BATTERY_VOLTAGE, HubPropertyOperation.REQUEST_UPDATE, []),
            new MessagePortInputFormatSetupSingle(0, 50, mode: 2, deltaInterval: 1, notificationEnabled: true));
        pelto.Costume = OutfitValue.FoxOutfit;
        phone.Devices[pelto.Id].SendPacket("00001623-1212-efde-1623-785feabcd123", "00001624-1212-efde-1623-785feabcd123", [1], 0, 0, -1);
        HandClock.Advance(0.1);
        Assert.Equal(
        [
            "> Pelto battery? [05 00 01 06 05]", "< Pelto battery 82% [06 00 01 06 06 52]",
            "> Pelto port 50, report mode 2 [0A 00 41 32 02 01 00 00 00 01]",
            "< Pelto port 50 reports mode 2 [0A 00 47 32 02 01 00 00 00 01]",
            "< Pelto costume Fox [08 00 45 32 15 01 03 00]", "> Pelto packet [01]", "< Pelto error [05 00 05 00 05]",
        ], lines.Where(line => !line.Contains("signal")));
    }
}
