using App.Audio;
using App.Field.Training;
using App.UI.Buttons;
using App.Utility;
using App.Utility.Texts;
using Engine;
using Engine.Controls;
using Engine.Input;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Time;
using static App.UI.Buttons.ButtonIcon;
using static App.UI.Buttons.ButtonStyle;

namespace App.Tests.UI;

public sealed class ButtonTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly SceneObject canvas;

    public ButtonTests()
    {
        LocalizationManagerFacade.Use(new(["en_GB", "de_DE"]));
        canvas = Canvas.New("Canvas").Object;
    }

    public void Dispose() => run.Dispose();

    /// <summary>Without a sound a child would tap again.</summary>
    [Fact]
    public void Every_button_has_a_sound()
    {
        string[] others =
        [
            "Darken", "FullscreenInput", "VideoGround", // backgrounds around other content
            "Message", "Stack", // pass the tap on to another button
            // only heard if the tap has an effect
            "SkuTemplate(Clone)", "LocalUserCreationContent(Clone)/Photo", "RemoteUserCreationContent(Clone)/Frame",
        ];
        var hidden = new SceneObject("Hidden", canvas) { Active = false };
        var silent = Templates.NamesBelow("").ToArray().Select(static name => Templates.Find(name)!)
            .Where(static template => template.Type.Assembly == typeof(ButtonAudio).Assembly
                && template.Type.IsAssignableTo(typeof(Component)))
            .Select(template => template.Copy(hidden))
            .SelectMany(static made => made.AllBelow<Button>(Inactive.Include).Where(static button => button.Get<ButtonAudio>() is null)
                .Select(button => $"{made.Name}/{button.Name}"))
            .Where(path => !others.Any(other => path.EndsWith(other, StringComparison.Ordinal)));
        Assert.Empty(silent);
    }

    [Fact]
    public void A_labelled_button_runs_its_action_once_despite_repeated_taps()
    {
        var (clicks, sounds) = (0, 0);
        var data = new ButtonData { TextTerm = "MOSK_UI/Ok", Action = () => clicks++ };
        var made = canvas.PutExpandableButton(data);
        data.Action += () => clicks += 10; // as a popup adds its way back
        using var heard = FeedbackEventBus.ButtonPressed.Subscribe(() => sounds++);
        HandClock.Advance(0.1);

        for (var tap = 0; tap < 5; tap++) Hand.Tap(made.Button.Rect);
        Assert.Equal((11, 1), (clicks, sounds));
        HandClock.Advance(1);
        Hand.Tap(made.Button.Rect);
        Assert.Equal((22, 2), (clicks, sounds));
    }

    [Fact]
    public void A_labelled_button_takes_on_another_style_and_stays_grey_while_it_cannot_be_used()
    {
        var made = canvas.PutExpandableButton(new()
        {
            TextTerm = "MOSK_UI/Ok",
            IconLeft = ButtonIconType.Checkmark,
            IconRight = ButtonIconType.Link,
            IconRightColor = Color.Black,
        });
        var view = made.ButtonView;
        var face = view.BackgroundColorIfDisabled.Get<Shape>()!;
        HandClock.Advance(0.1);
        Assert.Equal((ColorLibrary.AlmostBlack, Color.Black), (view.IconLeft.Tint, view.IconRight.Tint));

        made.Button.Usable = false;
        HandClock.Advance(0.1);
        view.UpdateStyle(ButtonStyleType.Login);
        HandClock.Advance(0.1);
        Assert.Equal((ColorLibrary.Silver, false), (face.Tint, view.HardShadow.Object.ActiveInScene));

        made.Button.Usable = true;
        HandClock.Advance(0.1);
        Assert.Equal((ColorLibrary.DarkBlue, Color.White, true),
            (face.Tint, view.Text.Get<Label>()!.Tint, view.HardShadow.Object.ActiveInScene));

        var width = made.Rect.Width;
        view.SetText("MOSK_UI/Cancel");
        HandClock.Advance(0.1);
        Assert.True(made.Rect.Width > width);
    }

    [Fact]
    public void A_pressed_button_always_returns_to_its_resting_position()
    {
        var made = canvas.PutExpandableButton(new() { TextTerm = "MOSK_UI/Ok" });
        var face = made.ButtonView.BackgroundColorIfDisabled.Place;
        HandClock.Advance(0.1);
        var (rest, middle) = (face.LocalPosition.Y, Hand.Middle(made.Button.Rect));

        Hand.Press(middle);
        HandClock.Advance(0.2);
        Assert.Equal(rest - 4, face.LocalPosition.Y, 3);

        made.Button.Usable = false; // while it is pressed
        Hand.Release(middle);
        HandClock.Advance(0.2);
        Assert.Equal(rest, face.LocalPosition.Y, 3);

        Hand.Press(middle);
        HandClock.Advance(0.2);
        Assert.Equal(rest, face.LocalPosition.Y, 3);
        Hand.Release(middle);

        made.Button.Usable = true;
        HandClock.Advance(0.1);
        for (var i = 0; i < 4; i++) // faster than its animation
        {
            Hand.Press(middle);
            HandClock.Advance(HandClock.FrameTime * 2);
            Hand.Release(middle);
            HandClock.Advance(HandClock.FrameTime);
        }
        Hand.Press(middle);
        HandClock.Advance(HandClock.FrameTime * 2);
        made.Object.Active = false;
        Assert.Equal(rest, face.LocalPosition.Y, 3);
    }

    [Fact]
    public void Parts_follow_their_curves_while_a_button_is_held()
    {
        var button = canvas.PutButton("Button", "");
        var part = new SceneObject("Part", button.Object);
        var presses = 0;
        var animation = button.Object.Add<ButtonAnimation>(animation =>
        {
            animation.AnimationLength = 0.1f;
            animation.AnimationGroups = [new(part, Curve.Line(to: -8), Curve.Line(from: 1, to: 0.5f))];
        });
        animation.OnPointerDownEvent += () => presses++;
        HandClock.Advance(0.1);

        var middle = Hand.Middle(button.Rect);
        Hand.Press(middle);
        HandClock.Advance(0.05);
        Assert.InRange(part.Place.LocalScale.X, 0.6f, 0.9f);
        HandClock.Advance(0.1);
        Assert.Equal((0.5f, -8), (part.Place.LocalScale.X, part.Place.LocalPosition.Y));
        Hand.Release(middle);
        HandClock.Advance(0.2);
        Assert.Equal((1, 0), (part.Place.LocalScale.X, part.Place.LocalPosition.Y));

        button.Usable = false;
        Hand.Press(middle);
        HandClock.Advance(0.1);
        Assert.Equal((1, 1), (part.Place.LocalScale.X, presses));
    }

    [Fact]
    public void Graphics_keep_their_opacity_when_they_turn_grey()
    {
        var button = canvas.PutButton("Button", "");
        button.Usable = false; // from the start
        var graphic = button.Object.Put<Shape>("Graphic", shape => shape.Tint = ColorLibrary.Red.WithOpacity(0.5f));
        var observer = graphic.Object.Add<ColorIfDisabled>();
        var shownIfUsable = new SceneObject("Shown", button.Object);
        shownIfUsable.Add<DeactivateIfDisabled>();
        Assert.Equal((ColorLibrary.Silver.WithOpacity(0.5f), false), (graphic.Tint, shownIfUsable.Active));

        observer.NormalColor = ColorLibrary.Green;
        Assert.Equal(ColorLibrary.Silver.WithOpacity(0.5f), graphic.Tint);

        button.Object.Active = false;
        button.Usable = true; // takes effect when the button is shown again
        HandClock.Advance(0.1);
        button.Object.Active = true;
        Assert.Equal((ColorLibrary.Green.WithOpacity(0.5f), true), (graphic.Tint, shownIfUsable.Active));
    }

    [Fact]
    public void A_switch_is_as_wide_as_its_longer_word_in_every_language()
    {
        var made = Templates.Copy<ToggleAnimator>(canvas);
        var (label, knob) = (made.TextLabelComponent, made.KnobRectTransform);
        HandClock.Advance(0.1);
        var english = made.Rect.Width;
        Assert.Equal(label.PreferredSize("Yes").X + knob.Width + 28, english);
        Assert.Equal(("No", 4), (label.Text, knob.Position2.X));

        Hand.Tap(made.Rect);
        Assert.Equal(("Yes", english - knob.Width - 4), (label.Text, knob.Position2.X));

        LocalizationManagerFacade.ChangeLanguage(new("de", "DE"));
        Assert.Equal("Ja", label.Text);
        Assert.Equal(label.PreferredSize("Nein").X + knob.Width + 28, made.Rect.Width);
        Assert.Equal(made.Rect.Width - knob.Width - 4, knob.Position2.X);
    }

    [Fact]
    public void Help_is_offered_once_and_can_be_withdrawn_at_any_moment()
    {
        var help = Templates.Copy<HelpButton>(canvas);
        var (message, calls) = (help.HelpMessageRectTransform, 0);
        help.SetOnClick(() => calls++);
        help.EnableHelp();
        HandClock.Advance(1);
        help.EnableHelp(); // must not restart the wait
        HandClock.Advance(1.3);
        Assert.Equal(-12, message.Position2.X);
        HandClock.Advance(0.2);
        Assert.Equal(1, help.Button.Place.LocalScale.X, 3);
        Hand.Tap(message);
        Assert.Equal(1, calls);

        help.DisableHelp();
        HandClock.Advance(1.3);
        Assert.False(message.Object.Active);
        for (var tap = 0; tap < 3; tap++) Hand.Tap(help.Button.Rect);
        Assert.Equal(2, calls);

        help.EnableHelp();
        HandClock.Advance(3);
        help.Object.Active = false;
        help.Object.Active = true; // the next visit begins without the message
        Assert.False(message.Object.Active);
    }

    [Fact]
    public void The_progress_ring_shows_what_is_left_to_do_once_the_button_has_slid_in()
    {
        var training = Templates.Copy<TrainingProgressButtonController>(canvas);
        training.SetProgress(new(3, 4), animate: false);
        Assert.Equal(0.25f, training.ProgressImage.Filled);
        training.SetProgress(new(0, 0), animate: false);
        Assert.Equal(0, training.ProgressImage.Filled);

        training.SetProgress(new(1, 4), animate: true);
        HandClock.Advance(1);
        Assert.Equal(0, training.ProgressImage.Filled);
        training.LocalPositionTweener.TweenIn();
        HandClock.Advance(2);
        Assert.Equal(0.75f, training.ProgressImage.Filled);

        training.SetChecked();
        HandClock.Advance(1);
        Assert.True(training.ScaleAnimation.IsPlaying);
        training.SetDefault();
        HandClock.Advance(1);
        Assert.False(training.ScaleAnimation.IsPlaying);
    }
}
