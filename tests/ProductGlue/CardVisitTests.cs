using DesignSystem.Buttons;
using Engine.Controls;
using Engine.Input;
using Engine.Machine;
using Engine.Objects;
using Engine.Time;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Callouts;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.PartsPanel;
using InstructionsPlatform.Settings;
using InstructionsPlatform.Steps;
using InstructionsPlatform.TimelineView;

namespace ProductGlue.Tests;

/// <summary>Cards take over the buttons "next" and "back" and the slider, and have to give them back.</summary>
public sealed class CardVisitTests : BuildingVisit
{
    [Theory]
    [InlineData("Let flowers grow", "ConflictingElementsButton", 11)]
    [InlineData("Lay the belly", "AlignmentElementButton", 12)]
    public void Next_and_back_work_again_whatever_is_pressed_while_a_card_opens_or_closes(string name, string button, int seed)
    {
        Window.Open("Tests", offscreen: true);
        var visit = Begin("81304", "Meadow Dragon");
        var panel = (IElementOverviewControl)Answer<IControl>(visit,
            new DebugRequestControlActiveInstance { Type = typeof(ElementOverviewControl) })!;
        var (random, opened) = (new Random(seed), 0);
        for (var round = 0; round < 6; round++)
        {
            GoToStep(name);
            panel.Show(random.Next(4) == 0 ? ElementOverviewState.Fullscreen : ElementOverviewState.Open);
            HandClock.Advance(1.5);
            AskForCard();
            HandClock.Advance(random.NextDouble() * 0.5);
            if (IsCardShown()) opened++;
            for (var presses = random.Next(1, 6); presses > 0; presses--)
            {
                switch (random.Next(8))
                {
                    case < 3: Hand.Strike((int)Key.Right); break;
                    case < 5: Hand.Strike((int)Key.Left); break;
                    case 5: AskForCard(); break;
                    case 6 when IsCardShown(): Hand.Strike((int)Key.Escape); break;
                    default: Hand.Tap(new(random.Next(300, 1100), random.Next(120, 600))); break;
                }
                HandClock.Advance(random.NextDouble() * 0.3);
            }
            HandClock.Advance(5);
            for (var presses = 0; presses < 5 && IsCardShown(); presses++) // "next" closes the card
            {
                Hand.Strike((int)Key.Right);
                HandClock.Advance(2);
            }
            Assert.False(IsCardShown());

            GoToStep(name);
            panel.Show(ElementOverviewState.Open); // with the panel closed, "next" would only open it
            HandClock.Advance(1);
            var at = StepOf(visit).IndexInCurrentTimeline;
            Assert.True(Scenes.FindAny<SliderControl>()!.Get<ElementShowHideTween>()!.IsVisible);
            Tap("Next");
            Assert.NotEqual(at, Answer<BiStep>(visit, new DebugRequestCurrentStepInfo())?.IndexInCurrentTimeline);
            GoToStep(name);
            Tap("Previous");
            Assert.NotEqual(at, Answer<BiStep>(visit, new DebugRequestCurrentStepInfo())?.IndexInCurrentTimeline);
        }
        Assert.True(opened > 3, $"The card has opened {opened} times.");
        Leave(visit, () => Hand.Strike((int)Key.Escape));

        void GoToStep(string step)
        {
            visit.HandleDebugRequest(new DebugRequestGoToStep { StepName = step });
            HandClock.Advance(2);
        }

        void AskForCard()
        {
            if (Scenes.FindAll<Button>().FirstOrDefault(one =>
                one.Object.Name.StartsWith(button, StringComparison.Ordinal) && one.IsActiveAndOn) is { } found) Hand.Tap(found.Rect);
            // the button is shown only once
            else if (Answer<BiStep>(visit, new DebugRequestCurrentStepInfo()) is { } step
                && step.Bricks.FirstOrDefault(one => step.HasConflictingBrick(one)) is { } brick)
                visit.HandleDebugRequest(new DebugRequestControlSendEventArgument
                {
                    Type = typeof(ElementOverviewControl),
                    EventArgument = new ConflictingElementsEventArgument
                    {
                        EopBrick = brick,
                        Counter = 1,
                        EopBrickScreenSpaceRect = new(40, 400, 90, 60),
                    },
                });
        }

        static void Tap(string button)
        {
            var bar = Scenes.FindAll<StepNavigationPresentation>().First(static one => one.Object.FindBelow<SliderControl>() is not null);
            Hand.Tap(bar.Object.AllBelow<ConfigurableButton>().Find(one => one.Object.Name == button)!.Rect);
            HandClock.Advance(3);
        }

        static bool IsCardShown() =>
            Scenes.FindAny<ConflictingElementsPresentation>()!.IsShowing() || Scenes.FindAny<AlignmentElementsPresentation>()!.IsShowing();
    }
}
