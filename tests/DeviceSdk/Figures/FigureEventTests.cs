using DeviceSdk.Figures;

namespace DeviceSdk.Tests.Figures;

/// <summary>
/// The figures' events as bytes. The app and the simulated figures share the codec, so only these bytes tie it to real figures.
/// </summary>
public sealed class FigureEventTests
{
    [Theory]
    [InlineData("1501 0300", EventSystemType.Commands, 21, 3)]
    [InlineData("1301 4D01", EventSystemType.Commands, 19, 333)]
    [InlineData("0318 0400", EventSystemType.States, 3, 4)]
    [InlineData("1119 0000", EventSystemType.DisconnectedData, 17, 0)]
    [InlineData("0520 0A00", EventSystemType.ConnectedCoinCollection, 5, 10)]
    [InlineData("0130 FFFF", EventSystemType.AppGameModeCommonEgress, 1, -1)]
    [InlineData("0431 0200", EventSystemType.AppGameModeSpecifics, 4, 2)]
    [InlineData("0332 0100", EventSystemType.RaceModeEgress, 3, 1)]
    [InlineData("6B38 2C01", EventSystemType.LevelPlay, 107, 300)]
    [InlineData("0340 0600", EventSystemType.TagEvents, 3, 6)]
    [InlineData("0750 0300", EventSystemType.FriendshipMoment, 7, 3)]
    public void Events_are_read_and_written_as_figures_send_them(string text, EventSystemType type, int descriptor, int value)
    {
        var bytes = Convert.FromHexString(text.Replace(" ", ""));
        var read = FigureEgressEventWrapper.Read([.. bytes, 0x77]);
        Assert.Equal(new(type, descriptor, value), read);
        Assert.Equal(bytes, read!.ToBytes());
        Assert.Null(FigureEgressEventWrapper.Read(bytes.AsSpan(0, 3)));
        Assert.Equal(type == EventSystemType.DisconnectedData, read.IsGameEngineReadyEvent);
    }

    [Fact]
    public void Numbers_without_a_name_are_values_too_unless_they_do_not_fit()
    {
        Assert.Equal((GamePlayStateValue)9,
            new FigureEgressEventWrapper(EventSystemType.States, 3, 9).GetValueAsEnum<GamePlayStateValue>());
        Assert.Equal(TagId.NOT_A_TAG, new FigureEgressEventWrapper(EventSystemType.Commands, 19, -1).GetValueAsEnum<TagId>());
        var error = Assert.Throws<InvalidCastException>(() =>
            new FigureEgressEventWrapper(EventSystemType.States, 3, 300).GetValueAsEnum<StateDescriptor>());
        Assert.Equal("Failed to cast 300 to StateDescriptor", error.Message);
    }
}
