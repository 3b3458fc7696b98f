/*
 * Shows a choice between paths and checks the dealing of the cards, the one allowed choice and the
 * release of the pictures. The test class is itself the mediator and the source of the pictures,
 * so the control calls back into it. Tracking events and decisions go into the one list told,
 * which therefore also shows their order. The engine runs by hand, and the clock has to be
 * advanced for the cards to move.
 */
using Engine;
using Engine.Layout;
using Engine.Pictures;
using Engine.Time;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Moments.Choices;
using InstructionsPlatform.Tracking;

namespace InstructionsPlatform.Tests.Moments;

public sealed class ChoiceMomentTests : IMediator, IChoiceData, IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly List<Texture> pictures = [];
    private readonly List<string> told = [];
    private readonly ChoiceMomentPresentation shown = ChoiceMomentTemplate.Make();
    private readonly ChoiceMomentControl choice;
    private string[] ways = ["a", "b", "c"];

    public ChoiceMomentTests()
    {
        shown.Object.MoveUnder(Canvas.New("Choices").Object);
        var tracking = new TrackingService();
        tracking.SetContext(new ProductTrackingContext { Sku = "1", SubModel = "m" });
        tracking.SetContext(new TimelineTrackingContext { TimelineName = "p" });
        tracking.SetContext(new StepTrackingContext(static _ => { }));
        tracking.TrackingEvent += heard =>
            told.Add($"{heard.Event.TrackingData()["chosen_model_name"]} after {heard.Event.TrackingData()["choice_time_spent"]}");
        choice = new(shown, this, tracking);
    }

    public void Dispose() => run.Dispose();
    void IMediator.Notify(EventArgument argument) => told.Add(((ChoiceMomentDecisionEventArgument)argument).Choice);
    Texture IChoiceData.GetBackgroundTexture() => New();
    /// <summary>
    /// Reads the field ways at each call, so a test can change it between two calls of Show to get
    /// other cards.
    /// </summary>
    IReadOnlyDictionary<string, Texture?> IChoiceData.GetChoiceImageSets() => ways.ToDictionary(static way => way, Texture? (_) => New());

    [Fact]
    public void Cards_are_dealt_and_then_one_can_be_chosen_once()
    {
        choice.Show(this);
        HandClock.Advance(0.5);
        shown.Cards[0].Button.Click();
        Assert.Empty(told); // the chosen card is still moving to its place
        // With the half second before it this makes ten seconds since Show, the time reported in
        // "b after 10".
        HandClock.Advance(9.5);
        Assert.Equal([-341, 0, 341], shown.Cards.Select(static card => MathF.Round(card.Rect.Position2.X)));
        Assert.Single(shown.Cards, static card => card.Outline.Object.Active);

        shown.Cards[1].Button.Click();
        // The tracking event must come before the decision.
        Assert.Equal(["b after 10", "b"], told);
        Assert.Equal((0, true), (shown.Cards.Count, choice.IsVisible)); // the view stays open until the next path begins
        choice.Hide();
        Assert.All(pictures, static picture => Assert.False(picture.Exists()));
    }

    [Fact]
    public void Leaving_the_choice_chooses_nothing()
    {
        choice.Show(this);
        HandClock.Advance(1);
        ways = ["only"];
        choice.Show(this); // shows the choice again
        HandClock.Advance(2);
        choice.Hide();
        choice.Hide();
        HandClock.Advance(5);
        // The second Show starts the time anew: the one second before it is not counted, or this
        // would say 3. The second Hide reports nothing more.
        Assert.Equal([" after 2"], told);
        Assert.Equal((false, HighRefreshRateType.None), (shown.IsShowing(), shown.GetHighRefreshRateType()));
        Assert.All(pictures, static picture => Assert.False(picture.Exists()));
    }

    /// <summary>
    /// Keeps a record of each picture handed out, so that the tests can check afterwards that none
    /// of them still exists.
    /// </summary>
    private Texture New()
    {
        pictures.Add(new(29, 56));
        return pictures[^1];
    }
}
