/*
 * Builds and animates the row of cards from which the builder picks an option. Show makes a card
 * for each entry, lays the row out, and chains the cards' movements into one sequence; when that
 * completes, the buttons become usable and PassOutline starts to run. A tap raises ChoiceSelected
 * with the entry's key. HideImmediate undoes all this and also runs at the start of Show, so a new
 * choice begins without old cards. The textures are borrowed: the cards and the background display
 * them, but nothing here disposes them. ChoiceMomentTemplate creates the objects that the
 * presentation expects to find in its properties.
 */
using System.Collections;
using System.Numerics;
using DesignSystem.Tokens;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;
using Engine.Time;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Media;
using Button = Engine.Controls.Button;

namespace InstructionsPlatform.Moments.Choices;

/// <summary>
/// Shows a card for each option: the card comes in from the right, stops in the middle, and moves to its place in the row.
/// </summary>
public sealed class ChoiceMomentPresentation : Presentation
{
    private const float MarginsRatio = 0.8f, HorizontalPadding = 0.85f, VerticalPadding = 0.85f, FinalHeight = 0.7f;
    private const double AppearSeconds = 0.25, SlideInSeconds = 0.5, MoveSeconds = 0.4, PauseSeconds = 0.25, BlinkSeconds = 0.8;

    private readonly List<ChoiceCardItem> cards = [];
    /// <summary>
    /// The running sequence of Show, kept so that HideImmediate can stop it; null once it has
    /// completed.
    /// </summary>
    private Tween? dealing;

    public event Action<string>? ChoiceSelected;

    /// <summary>Everything, which fades in over the finished model.</summary>
    [field: Designed] internal UiGroup Whole { get; set; } = null!;
    [field: Designed] internal TexturePicture Background { get; set; } = null!;
    [field: Designed] internal KeepAspect BackgroundAspect { get; set; } = null!;
    [field: Designed] internal SceneObject Content { get; set; } = null!;

    internal IReadOnlyList<ChoiceCardItem> Cards => cards;

    /// <summary>The horizontal position of a card relative to the middle of the screen.</summary>
    /// <param name="index">The number of the card, from the left.</param>
    internal static float PlaceInRow(int index, int count, float width) => width * MarginsRatio * ((index + 0.5f) / count - 0.5f);

    public void Show(Texture? backgroundTexture, IReadOnlyDictionary<string, Texture?> choicesWithImages)
    {
        // Without options, the method leaves the view as it is.
        if (choicesWithImages.Count == 0) return;
        HideImmediate();
        Object.Active = true;
        (Background.Texture, Background.Object.Active) = (backgroundTexture, backgroundTexture is not null);
        if (backgroundTexture is not null) BackgroundAspect.Ratio = (float)backgroundTexture.Width / backgroundTexture.Height;

        var sequence = new Sequence();
        foreach (var (identifier, picture) in choicesWithImages)
        {
            var card = ChoiceCardItem.Make(Content, identifier, picture);
            // The loop variable is new in each round, so every button reports its own key.
            card.Button.Clicked += () => ChoiceSelected?.Invoke(identifier);
            cards.Add(card);
        }
        // Deal divides by the height of the card, so the layout has to be set first.
        UpdateLayout();
        // The movements are appended to one sequence, so the cards come one after another. Each
        // takes 0.5 + 0.25 + 0.4 + 0.125 = 1.275 seconds, which makes about 3.8 seconds for three
        // cards.
        foreach (var (index, card) in cards.Index()) Deal(sequence, card, PlaceInRow(index, cards.Count, Device.Points.X));
        Whole.Opacity = 0;
        // Inserted at the start, so the fade runs while the first card is already sliding in.
        sequence.Insert(0, Tween.To(() => Whole.Opacity, value => Whole.Opacity = value, 1, AppearSeconds));
        dealing = sequence.On(this).WhenEnded(BeginHighRefreshRate(HighRefreshRateType.TwoDimensional).Dispose).WhenCompleted(() =>
        {
            dealing = null;
            // Cards are made with unusable buttons, so a tap during the dealing does not choose
            // anything.
            foreach (var card in cards) card.Button.Usable = true;
            Run(PassOutline());
        });
    }

    public override void HideImmediate()
    {
        // The tween and the routine work on the cards, so both have to stop before the cards are
        // destroyed.
        dealing?.Kill();
        dealing = null;
        StopRoutines();
        Object.Active = false;
        // Drops the reference without disposing the texture, which belongs to the caller.
        Background.Texture = null;
        foreach (var card in cards) card.Object.DestroyNow();
        cards.Clear();
    }

    public override void Hide(Action? onComplete = null)
    {
        // There is no closing animation, so the callback runs before this method returns.
        HideImmediate();
        onComplete?.Invoke();
    }

    /// <summary>Gives all cards the same size, as large as the row allows.</summary>
    protected override void UpdateLayout()
    {
        // The largest width and height for one card; Max avoids a division by zero while there are
        // no cards. On a screen of 1000 by 800 with three cards, this gives about 227 by 560. A
        // card with the ratio 0.52 then gets the height 227 / 0.52, about 436, because the width
        // is the tighter limit.
        var room = new Vector2(HorizontalPadding * MarginsRatio * Device.Points.X / Math.Max(1, cards.Count),
            FinalHeight * Device.Points.Y);
        foreach (var (index, card) in cards.Index())
            card.Arrange(new(PlaceInRow(index, cards.Count, Device.Points.X), 0), MathF.Min(room.X / card.Ratio, room.Y));
    }

    private static void Deal(Sequence sequence, ChoiceCardItem card, float place)
    {
        // The scale at which the card fills 85 % of the screen's height: for a card of 436 on a
        // screen of 800, it is 680 / 436, about 1.56.
        var large = Device.Points.Y * VerticalPadding / card.Rect.Height;
        // UpdateLayout has already put the card in its final place, so it stays transparent there
        // until its turn, when the call below moves it one screen width to the right.
        card.Group.Opacity = 0;
        sequence.AppendCall(() =>
        {
            (card.Group.Opacity, card.Rect.LocalScale, card.Rect.Position2) = (1, new(large), new(Device.Points.X, 0));
        });
        sequence.Append(card.Rect.SlideTo(Vector2.Zero, SlideInSeconds).With(Ease.OutCubic));
        sequence.AppendInterval(PauseSeconds);
        sequence.Append(card.Rect.SlideTo(new(place, 0), MoveSeconds).With(Ease.InOutQuad));
        // Joined to the move, so the card shrinks to its laid-out size on the way to its place.
        sequence.Join(card.Rect.ScaleTo(1, MoveSeconds).With(Ease.InOutQuad));
        sequence.AppendInterval(PauseSeconds / 2);
    }

    /// <summary>Highlights one card after another, to show that they can be tapped.</summary>
    private IEnumerator PassOutline()
    {
        // A single card gets no outline. The remainder makes three cards light up as 0, 1, 2, 0.
        // It would fail with a count of zero, so the routine must be stopped before the list is
        // cleared, as HideImmediate does.
        for (var lit = 0; cards.Count > 1; lit = (lit + 1) % cards.Count)
        {
            foreach (var (index, card) in cards.Index()) card.Outline.Object.Active = index == lit;
            yield return Wait.Seconds(BlinkSeconds);
        }
    }
}

/// <summary>A card with the picture of one option, which can be tapped.</summary>
public sealed class ChoiceCardItem : Component
{
    private static float Corner => Device.IsTablet ? 40 : 24;
    private static float Edge => Device.IsTablet ? 10 : 6;

    /// <summary>The aspect ratio for cards without a picture.</summary>
    private const float UsualRatio = 0.52f;


    [field: Designed] internal Button Button { get; set; } = null!;
    [field: Designed] internal UiGroup Group { get; set; } = null!;
    [field: Designed] internal Shape Outline { get; set; } = null!;
    [field: Designed] internal float Ratio { get; set; }

    /// <summary>
    /// The width follows from the height, so the picture keeps its proportions.
    /// </summary>
    internal void Arrange(Vector2 middle, float height) => Rect.Pin(new(0.5f), middle, new(height * Ratio, height));

    /// <summary>
    /// Puts the card together from the back to the front: shadow, outline, face and picture. The
    /// button stays unusable and the outline inactive until the presentation turns them on.
    /// </summary>
    internal static ChoiceCardItem Make(SceneObject parent, string identifier, Texture? picture)
    {
        var made = SceneObject.NewUi("Choice " + identifier, parent);
        var group = made.Add<UiGroup>();
        // The shadow lies below the outline, which stays white.
        made.Put<Shape>("Shadow", static shape =>
        {
            shape.Tint = Colors.Gray50;
            shape.Corners = Corner;
            shape.Shadow = 8;
            shape.CatchesTouches = false;
        }).Rect.Fill(1, 1, 1, 1);
        var outline = made.Put<Shape>("Outline", static shape =>
        {
            shape.Tint = Color.White;
            // The outline reaches beyond the card by Edge, so its radius grows by the same amount
            // to keep the border even in the corners: 24 + 6 = 30, or 40 + 10 = 50 on a tablet.
            shape.Corners = Corner + Edge;
            shape.CatchesTouches = false;
        });
        outline.Rect.Fill(-Edge, -Edge, -Edge, -Edge);
        outline.Object.Active = false;
        var face = made.Put<Shape>("Face", static shape => (shape.Tint, shape.Corners) = (Colors.Gray50, Corner));
        face.Rect.Fill(1, 1, 1, 1); // otherwise the face would be visible around the picture
        if (picture is not null)
        {
            var shown = face.Object.Put<TexturePicture>("Picture", one => (one.Texture, one.CatchesTouches) = (picture, false));
            // Cancels the inset of the face, so the picture covers the whole card.
            shown.Rect.Fill(-1, -1, -1, -1);
            shown.Object.Add<ImageWithRoundedCorners>().Radius = Corner;
        }
        var button = made.Add<Button>(one => (one.Face, one.Usable) = (face, false));
        made.Add<PressShrink>();
        var ratio = picture is null ? UsualRatio : (float)picture.Width / picture.Height;
        return made.Add<ChoiceCardItem>(card =>
        {
            card.Button = button;
            card.Group = group;
            card.Outline = outline;
            card.Ratio = ratio;
        });
    }
}

[Template(Label = PresentationFactory.DefaultPresentationDirectory)]
internal static class ChoiceMomentTemplate
{
    /// <summary>
    /// Builds the objects in drawing order, with the cards after the background. The aspect ratio
    /// of the background is left to Show, which knows the texture.
    /// </summary>
    public static ChoiceMomentPresentation Make()
    {
        var root = SceneObject.NewUi("ChoiceMoment");
        root.Rect.Fill();
        root.Add<Canvas>();
        root.Put<Shape>("Ground", static shape => shape.Tint = Color.Hex("B7DDF5")).Rect.Fill(); // catches the touches beside the cards
        var frame = SceneObject.NewUi("Frame", root);
        frame.Rect.Fill();
        var background = frame.Put<TexturePicture>("Background", static one => one.CatchesTouches = false);
        background.Rect.Fill();
        var aspect = background.Object.Add<KeepAspect>(static keep => keep.Kind = AspectKind.Around);
        var content = SceneObject.NewUi("Cards", root);
        content.Rect.Fill();
        // Sits on the root, so its opacity fades the ground, the background and the cards
        // together.
        var whole = root.Add<UiGroup>();
        return root.Add<ChoiceMomentPresentation>(one =>
        {
            one.Whole = whole;
            one.Background = background;
            one.BackgroundAspect = aspect;
            one.Content = content;
        });
    }
}
