/*
 * Shows controls that switch between pictures or states: animated toggles, favourite buttons,
 * tabs, a help button and a training progress button. BuildContent puts the first three kinds on
 * two cards, once on and once off, and keeps the help and training parts in fields for the state
 * actions. The current exercise is held in done, which ShowProgress alone writes, so the states,
 * the training button's listener and the opening value go through that method.
 */
using System.Numerics;
using App.Field.Training;
using App.UI.Buttons;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;

namespace Gallery.App;

public sealed class SwitchesPage : LocalizedPage
{
    private HelpButton help = null!;
    private TrainingProgressButtonController training = null!;
    private int done;

    public override string Title => "Switches, pictures that change, help and progress";

    /// <summary>
    /// training.SetChecked is bound when this list is read, while the lambdas look up their fields
    /// when they run. The list must therefore be read after BuildContent has set training.
    /// </summary>
    protected override IEnumerable<PageState> OwnStates =>
    [
        new("Offer help", () => help.EnableHelp()), new("No help", () => help.DisableHelp()),
        new("Next exercise", () => ShowProgress(done % 5 + 1)), new("All done", training.SetChecked), new("Start again", () =>
        {
            training.SetDefault();
            ShowProgress(0);
        }),
    ];

    protected override void BuildContent(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        var switches = Card(root, new(24, -24));
        foreach (var isOn in (bool[])[true, false])
        {
            var made = Templates.Copy<ToggleAnimator>(switches);
            made.Toggle.IsOn = isOn;
        }

        var toggles = Card(root, new(24, -144));
        foreach (var isToggled in (bool[])[true, false]) PutFavourite(toggles, isToggled);
        foreach (var isOpen in (bool[])[true, false]) PutTab(toggles, isOpen);

        help = Templates.Copy<HelpButton>(root);
        help.Rect.Pin(Vector2.One, new(-24, -24), new(Button.Height));
        help.HelpDelay = 0.2f;

        training = Templates.Copy<TrainingProgressButtonController>(root);
        training.LocalPositionTweener.InPosition = new(140, -30);
        // The way out is a full page height below the resting place: with a height of 800, from y
        // -30 to y -830.
        training.LocalPositionTweener.OutPosition = new(140, -30 - root.Rect.Height);
        // The next exercise comes round from 5 to 1: 3 % 5 + 1 is 4, and 5 % 5 + 1 is 1. Zero
        // can't come out of this, so only "Start again" shows it.
        training.AddListener(() => ShowProgress(done % 5 + 1));
        ShowProgress(3);
    }

    private void ShowProgress(int exercises)
    {
        // Stored first, because the bar, the text and the next step are worked out from it. The
        // total of 5 is repeated in the text and in both places that step on, and has to be
        // changed in all of them.
        done = exercises;
        training.SetProgress(new(done, 5), animate: true);
        training.SetInfo($"{done}/5");
        training.LocalPositionTweener.TweenIn();
    }

    private static SceneObject Card(SceneObject root, Vector2 place)
    {
        var card = root.Put<Shape>("Card", shape => (shape.Corners, shape.Shadow) = (24, 4));
        // Pins the card by the upper left corner. A card is 104 high, so the one at -24 ends at
        // -128, and the next at -144 leaves a gap of 16.
        card.Rect.Pin(Vector2.UnitY, place, new(344, 104));
        card.Object.Add<Row>(row =>
        {
            row.Padding = 20;
            row.Spacing = 16;
            row.Align = Align.Left;
            row.SizesWidth = false;
            row.SizesHeight = false;
        });
        return card.Object;
    }

    private static void PutFavourite(SceneObject card, bool isToggled)
    {
        var button = card.PutRoundButton("Favourite", "");
        var heart = button.Content!.Put<Picture>("Heart", picture => picture.Tint = ColorLibrary.Red);
        heart.Object.Add<SizeHints>(hints => (hints.Width, hints.Height) = (32, 32));
        // The round button comes with an icon of its own, which has to make way for the heart that
        // the toggle changes.
        button.Content!.Child("Icon")!.Destroy();
        var toggle = button.Object.Add<ToggleButton>(toggle =>
        {
            toggle.Button = button;
            toggle.Sprite = heart;
            toggle.ToggledSprite = Packaged.Load<Sprite>("icons/heart-filled");
            toggle.UntoggledSprite = Packaged.Load<Sprite>("icons/heart");
        });
        toggle.SetToggle(isToggled);
        toggle.OnClick(toggle.Toggle);
    }

    private static void PutTab(SceneObject card, bool isOpen)
    {
        var tab = card.Put<Shape>("Tab", shape => (shape.Corners, shape.Tint) = (20, ColorLibrary.PaleBlue)).Object;
        tab.Rect.ExtraSize = new(72, 64);
        var picture = tab.Put<Picture>("Picture", picture => picture.Tint = ColorLibrary.DarkBlue);
        picture.Rect.ExtraSize = new(40);
        var animation = tab.Add<NavigationButtonAnimation>(animation =>
        {
            animation.Target = picture.Object;
            animation.Scale = Curve.Smooth(from: 0.8f, to: 1.2f);
        });
        var switcher = tab.Add<ButtonSpriteStateSwitcher>(switcher =>
        {
            switcher.ButtonComponent = tab.Add<Button>();
            switcher.ButtonAnimation = animation;
            switcher.Image = picture;
            switcher.ActiveSprite = Packaged.Load<Sprite>("icons/heart-filled");
            switcher.InactiveSprite = Packaged.Load<Sprite>("icons/heart");
        });
        // The start state is set after the switcher has its image and both sprites, since these
        // calls choose between them. Later clicks lead to the active sprite.
        if (isOpen) switcher.SetActiveSprite();
        else switcher.SetInactiveSprite();
        switcher.ButtonComponent.Clicked += switcher.SetActiveSprite;
    }
}
