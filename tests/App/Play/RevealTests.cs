using App.Play.Recap;
using App.Toys.Levels;
using Engine;
using Engine.Motion;
using Engine.Objects;

namespace App.Tests.Play;

/// <summary>The animation in which the cards of a recap appear one after the other.</summary>
public sealed class RevealTests : IDisposable
{
    private const double Frame = 0.04;

    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly SceneObject parent = SceneObject.NewUi("Cards");

    public void Dispose() => run.Dispose();

    /// <summary>The first width is that of the newest card.</summary>
    [Theory]
    [InlineData(0.5, new[] { 1 }, "0 at 0.04", 0.56)]
    [InlineData(0.5, new[] { 1, 2, 1 }, "2 at 0.04, 1 at 0.56, 0 at 1.08", 1.6)]
    [InlineData(0.3, new[] { 1, 1 }, "1 at 0.04, 0 at 0.36", 0.68)]
    public void The_oldest_card_is_revealed_first_and_all_end_in_place(double step, int[] widths, string expected, double end)
    {
        var (time, seen, over) = (0.0, new List<string>(), 0.0);
        var model = new RevealRecapModel(parent.Rect, step, Ease.Linear)
        {
            Revealing = index => seen.Add(FormattableString.Invariant($"{index} at {time:0.##}")), OnRevealEnd = () => over = time,
        };
        foreach (var width in widths)
            model.AddCurrentRecapElement(RecapElement.Put(parent, new(GameEvent.ColorBlue, 1, CustomBlockSetting.NotSet), gameMode: null,
                width * 168, 216, scale: 1));
        model.SetupRevealState();
        Assert.Equal(-widths.Sum(static width => width * 168 + 16), parent.Rect.Position2.X);
        while (over == 0 && time < 5)
        {
            time += Frame;
            model.TimeSinceReveal += Frame;
            model.UpdateRevealState(isRace: false);
        }
        Assert.Equal(expected, string.Join(", ", seen));
        Assert.Equal(end, over, precision: 3);
        Assert.Equal(0, parent.Rect.Position2.X, tolerance: 0.1f);
    }
}
