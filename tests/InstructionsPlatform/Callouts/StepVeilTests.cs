/*
 * Checks the sorting orders that the veil, the top panel and the card for similar parts get on one
 * canvas, and that the card gives them back when it is disposed.
 */
using Engine.Controls;
using Engine.Objects;
using Engine.Time;
using InstructionsPlatform.Callouts;
using InstructionsPlatform.Chrome.TopPanel;
using InstructionsPlatform.Tests.Chrome;
using InstructionsPlatform.Themes;

namespace InstructionsPlatform.Tests.Callouts;

public sealed class StepVeilTests : ChromeTest
{
    [Fact]
    public void The_veil_lies_behind_the_close_button_and_its_card_in_front()
    {
        var top = Children.Create<ITopPanelControl>(null, Canvas.Rect).GetUIPresentationSortOrder();
        var card = Children.Create<IConflictingElementsControl, CreateConflictingElementsOptions>(new(new(FranchiseData.Default())),
            null, Canvas.Rect);
        var veil = Canvas.Object.AllBelow<StepVeil>(Inactive.Include).Single();
        // The top panel was created first and still ends up between the two: the veil is put below
        // it and the card above.
        Assert.Equal((1, 2, 3), (veil.GetSortOrder(), top.GetSortOrder(), card.GetUIPresentationSortOrder().GetSortOrder()));
        card.SetCustomization(new() { BxLight = new(1, 0, 0) });
        // Sets the opacity to 1 before comparing, because the veil may be translucent and only its
        // colour matters here.
        Assert.Equal(new(1, 0, 0), veil.Object.FindBelow<Shape>(Inactive.Include)!.Tint.WithOpacity(1));
        card.Dispose();
        HandClock.Advance(0.1);
        // With veil and card gone, the top panel moves from 2 down to 1 and no higher order
        // remains in use.
        Assert.Equal((1, 1), (top.GetSortOrder(), top.GetSortingManager()!.MaxSortingOrder));
    }
}
