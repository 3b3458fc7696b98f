using App.Data.UserData;
using App.Field.Training;
using App.Tests.Data;
using Engine.Controls;
using Engine.Objects;

namespace App.Tests.Field;

public sealed class RaceScoreTests : DataTestBase
{
    private readonly SceneObject screen = SceneObject.NewUi("screen");

    [Fact]
    public void Race_scores_are_up_to_date_when_they_are_shown_again()
    {
        var races = new RaceRoom(StartRooms().File);
        var (last, best) = (screen.PutLabel("last", ""), screen.PutLabel("best", ""));
        Lifecycle.Build(() =>
        {
            var view = screen.Add<RacingStatsView>(view => (view.LastRaceScoreText, view.BestRaceScoreText) = (last, best));
            view.InjectDependencies(races);
            return view;
        });
        races.SaveRaceStats(1200);
        Assert.Equal(("1200", "1200"), (last.Text, best.Text));
        screen.Active = false;
        races.SaveRaceStats(7);
        Assert.Equal("1200", last.Text);
        screen.Active = true;
        Assert.Equal(("7", "1200"), (last.Text, best.Text));
    }
}
