using App.Figures.Connecting;
using App.Toys;
using Engine;
using Engine.Time;

namespace App.Tests.Figures;

/// <summary>Two connected figures that are not friends yet.</summary>
public sealed class FriendshipTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly FigureModelManager figures = new(new([]));
    private readonly SampleConnections connections = new();
    private readonly SampleFigure pelto = new(FigureType.Pelto, "Pelto"), varno = new(FigureType.Varno, "Varno"),
        lirra = new(FigureType.Lirra, "Lirra");
    private readonly FriendshipManager friendship;
    private readonly List<FriendshipTrouble> troubles = [];
    private int disconnected;

    public FriendshipTests()
    {
        friendship = new(figures, connections, new(connections));
        foreach (var figure in (SampleFigure[])[pelto, varno, lirra]) figure.OnDisconnect += _ => disconnected++;
        friendship.OnFigureRefused += troubles.Add;
        connections.Connected(pelto);
        Assert.Equal((1, friendship.AppFriendshipCode), (figures.FigureModels.Count, pelto.FriendshipCode));
        connections.Connected(varno);
        Assert.True(friendship.AnotherFigureConnectingAsFriend);
        HandClock.Advance(2);
    }

    public void Dispose() => run.Dispose();

    [Fact]
    public void Both_figures_stay_connected_once_they_have_met_and_a_third_is_rejected()
    {
        varno.MeetAnother();
        Assert.Single(figures.FigureModels);
        pelto.MeetAnother();
        Assert.Equal((2, 0), (figures.FigureModels.Count, disconnected));
        connections.Connected(lirra);
        Assert.Equal((2, 1), (figures.FigureModels.Count, disconnected));
        Assert.Equal([FriendshipTrouble.TwoAreConnected], troubles);
    }

    [Fact]
    public void A_figure_that_is_reported_twice_is_not_paired_with_itself()
    {
        varno.MeetAnother();
        connections.Connected(pelto);
        Assert.True(friendship.AnotherFigureConnectingAsFriend);
        pelto.MeetAnother();
        connections.Connected(pelto);
        Assert.Equal(["Pelto", "Varno"], figures.FigureModels.Select(static figure => figure.DeviceName));
        Assert.Equal(0, disconnected);
    }

    [Fact]
    public void The_new_figure_is_disconnected_if_they_do_not_meet_in_time()
    {
        HandClock.Advance(31);
        Assert.Equal((1, 1), (figures.FigureModels.Count, disconnected));
        Assert.Equal([FriendshipTrouble.HaveNotMet], troubles);
    }

    [Fact]
    public void The_new_figure_stays_alone_if_the_first_one_leaves_before_they_have_met()
    {
        figures.Remove(pelto.Device.DeviceID);
        Assert.Equal(["Varno"], figures.FigureModels.Select(static figure => figure.DeviceName));
        Assert.Equal(friendship.AppFriendshipCode, varno.FriendshipCode);
        HandClock.Advance(31);
        Assert.Equal((1, 0), (figures.FigureModels.Count, disconnected));
    }

    [Fact]
    public void A_friendship_ends_with_its_last_figure()
    {
        varno.MeetAnother();
        pelto.MeetAnother();
        var code = friendship.AppFriendshipCode;
        figures.Remove(pelto.Device.DeviceID);
        Assert.Equal(code, friendship.AppFriendshipCode);
        figures.Remove(varno.Device.DeviceID);
        connections.Connected(lirra);
        Assert.NotEqual(code, lirra.FriendshipCode);

        pelto.FriendshipCode = code;
        connections.Connected(pelto);
        Assert.Equal([FriendshipTrouble.AreNotFriends], troubles);
    }

    /// <summary>Another app may have given it. Each of them would wait for the other for ever.</summary>
    [Fact]
    public void Friends_whose_code_cannot_be_advertised_get_another_one()
    {
        figures.Remove(pelto.Device.DeviceID);
        figures.Remove(varno.Device.DeviceID);
        lirra.FriendshipCode = varno.FriendshipCode = 0x12FF;
        connections.Connected(lirra);
        Assert.Equal((1, friendship.AppFriendshipCode), (figures.FigureModels.Count, lirra.FriendshipCode));
        connections.Connected(varno);
        HandClock.Advance(2);
        lirra.MeetAnother();
        varno.MeetAnother();
        Assert.Equal((2, lirra.FriendshipCode), (figures.FigureModels.Count, varno.FriendshipCode));
    }
}
