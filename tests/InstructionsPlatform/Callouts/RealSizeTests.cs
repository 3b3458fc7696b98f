/*
 * Checks the card that shows a part beside a ruler, in real size where the screen allows it. The
 * constructor opens a window and creates the card, and each test then shows one or more parts
 * through Show. Results are read from the named shapes below the canvas, and the shared counter
 * tells how often the card has reported its closing. Tests that need a real size must call
 * MeasureGlass before Show, because the card otherwise does not know how large the screen's dots
 * are.
 */
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Machine;
using Engine.Objects;
using InstructionsPlatform.Callouts;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Tests.Chrome;
using InstructionsPlatform.Themes;
using InstructionsPlatform.Utilities;
using ModelToolkit.Model;

namespace InstructionsPlatform.Tests.Callouts;

public sealed class RealSizeTests : ChromeTest
{
    /// <summary>
    /// Density of the screen in the ruler test. At 160 dots per inch, 2.4 centimetres are 2.4 /
    /// 2.54 * 160, or about 151 pixels.
    /// </summary>
    private const float DotsOfInch = 160;

    private readonly IAlignmentElementsControl card;
    private readonly SceneBrick brick;
    /// <summary>
    /// Counts the calls of the closing callback. The test framework makes a new object for each
    /// test, so it starts at zero.
    /// </summary>
    private int closed;

    public RealSizeTests()
    {
        Window.Open("Ruler", offscreen: true);
        brick = new SceneObject("Brick").Add<SceneBrick>();
        card = Children.Create<IAlignmentElementsControl, CreateAlignmentElementsOptions>(new(null, FranchiseData.Default()), new(),
            Canvas.Rect);
    }

    /// <summary>
    /// One unit is 0.8 centimetres long, so length 15 gives 12. The ruler has at least 6 units in
    /// these rows, and length 15 gets 16 of them.
    /// </summary>
    [Theory]
    [InlineData("3", 6, 2.4, true)]
    [InlineData("2.5", 6, 2, true)]
    [InlineData("10", 10, 8, true)]
    [InlineData("15", 16, 12, true)]
    [InlineData("32", 32, 0, false)] // a part longer than the screen is drawn smaller, but the ruler still says 32 units
    public void The_ruler_on_the_screen_has_the_real_length_of_the_part(string length, int units, double centimetres, bool isReal)
    {
        Window.MeasureGlass(DotsOfInch, 1);
        Show(false, length);
        Wait(5);
        var covered = Assert.Single(Shapes("Covered")).Rect.GetScreenCoordinates().Size.X;
        var all = Shapes("Unit").Select(static one => one.Rect.GetScreenCoordinates()).ToArray();
        Assert.Equal(units, all.Length);
        Assert.Equal(isReal ? 1 : 0, Shapes("RealSize").Count());
        // The right end of each unit must lie on the screen, even for the part that has to be
        // drawn smaller.
        Assert.All(all, static one => Assert.InRange(one.Low.X + one.Size.X, 0, Device.Pixels.X));
        // A part drawn smaller has no real length to compare, so the row's centimetres are not
        // used.
        if (!isReal) return;
        Assert.Equal(centimetres, covered / DotsOfInch * 2.54, 0.05);
    }

    [Fact]
    public void A_part_keeps_its_size_when_the_window_shows_the_device_smaller()
    {
        Window.MeasureGlass(100, 1);
        Show(false, "15");
        Wait(1);
        Window.BesideWidth = 700;
        Wait(2);
        Assert.True(Window.GlassDpi > 130); // the device is shown smaller, so its dots lie closer together
        // Divides by the density that the window reports now, not by the 100 set above. The part
        // must cover more pixels than before to remain 12 centimetres long.
        Assert.Equal(12, Assert.Single(Shapes("Covered")).Rect.GetScreenCoordinates().Size.X / Window.GlassDpi * 2.54, 0.05);
        Assert.Single(Shapes("RealSize"));
    }

    [Fact]
    public void On_a_screen_of_unknown_size_the_card_says_so()
    {
        // MeasureGlass has not been called here, so the card shows the note "AboutRealSize" in
        // place of "RealSize".
        Show(false, "4");
        Assert.Equal((1, 0), (Shapes("AboutRealSize").Count(), Shapes("RealSize").Count()));
    }

    [Fact]
    public void The_first_card_builds_itself_up_and_the_next_one_is_there_at_once()
    {
        Show(true, "3", "4");
        Wait(0.4);
        // Rounding up turns each piece that has begun to appear into 1, so the checks test the
        // order of the pieces and not their exact opacity at that moment.
        Assert.Equal([1, 1, 0, 0, 0], Pieces().Select(MathF.Ceiling));
        Wait(0.8);
        Assert.Equal([1, 1, 1, 1, 0], Pieces().Select(MathF.Ceiling));
        Wait(1);
        Assert.Equal([1, 1, 1, 1, 1], Pieces());

        // No time passes after this call or after the press, so a card that still built itself up
        // would show pieces below 1.
        Show(true, "5", "6");
        card.OnNextButtonClicked();
        Assert.Equal([1, 1, 1, 1, 1], Pieces());

        // The covered length grows in width instead of fading in. Its width is cut off at 1 so
        // that it can be compared like an opacity.
        float[] Pieces() => [Opacity("Length"), Opacity("Unit"), Shapes("Unit").Last().Get<UiGroup>()?.Opacity ?? 1,
            MathF.Min(Shapes("Covered").Single().Rect.Width, 1), Opacity("Right")];
        // A shape without a group has nothing that fades it and counts as fully visible.
        float Opacity(string name) => Shapes(name).First().Get<UiGroup>()?.Opacity ?? 1;
    }

    [Fact]
    public void The_card_closes_once_however_often_its_buttons_are_pressed()
    {
        var bar = Canvas.Object.FindBelow<StepNavigationPresentation>(Inactive.Include)!;
        Show(true, "3", "4", "5");
        Assert.False(card.HaveAllElementsBeenInspected(3));
        // Two presses lead from part 3 to part 5 and the press back to part 4, so the card is
        // still open.
        for (var press = 0; press < 2; press++) bar.NextButton.Click();
        bar.PreviousButton.Click();
        Assert.Equal((true, 0), (card.IsShowing(), closed));
        // From part 4, the first press shows part 5 and the second closes the card. The other
        // three must not call back again.
        for (var press = 0; press < 5; press++) bar.NextButton.Click();
        Assert.Equal((false, 1), (card.IsShowing(), closed));

        // With a single part, going back closes the card as well. The two calls after it find the
        // card closed and must leave the counter at 2.
        Show(false, "3");
        bar.PreviousButton.Click();
        card.HideImmediate();
        card.OnNextButtonClicked();
        Assert.Equal((false, 2), (card.IsShowing(), closed));

        Show(false, "3");
        // Clearing closes the card without the callback, so the counter stays at 2, yet the parts
        // count as inspected.
        card.ClearInspectedElements(); // the builder has gone to another step
        Assert.Equal((false, 2, true), (card.IsShowing(), closed, card.HaveAllElementsBeenInspected(1)));
    }

    /// <summary>
    /// Opens the card at the first length. All parts share one scene brick, since the tests only
    /// look at lengths, and each part is its own key in the dictionary.
    /// </summary>
    private void Show(bool autoShow, params string[] lengths)
    {
        var parts = lengths.Select(static length => new AlignmentBrick { DesignId = length, Text = length }).ToArray();
        card.ShowAlignmentElements(parts[0], parts.ToDictionary(static one => one, _ => brick), () => closed++, autoShow);
    }

    private IEnumerable<Shape> Shapes(string name) => Canvas.Object.AllBelow<Shape>().Where(one => one.Object.Name == name);
}
