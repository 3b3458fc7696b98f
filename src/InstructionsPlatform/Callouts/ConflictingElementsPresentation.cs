/*
 * Shows a part and its look-alikes as pictures in a row on a card over a veil. Opening builds
 * temporary bricks, photographs them together in one texture, arranges the pictures and then
 * animates the part from its place in the panel to its place on the card. Closing plays a shorter
 * animation and ends in the immediate hide, which does the cleaning up and calls the stored
 * callback. That callback also serves as the sign that the card is open, and a stored animation as
 * the sign that it is moving.
 */
using System.Globalization;
using System.Numerics;
using DesignSystem.Tokens;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using InstructionsPlatform.Agents;
using InstructionsPlatform.PartsPanel;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.Utilities;
using ModelToolkit.Drafts;
using ModelToolkit.Model;
using Button = Engine.Controls.Button;

namespace InstructionsPlatform.Callouts;

/// <summary>
/// A card on which the part appears out of the panel, with its look-alikes beside it at the same scale. However the card is
/// closed, its callback is called once.
/// </summary>
public sealed class ConflictingElementsPresentation : Presentation
{
    private const double FlightSeconds = 0.35, FadeSeconds = 0.25, Apart = 0.2;
    private const float MostHeight = 388, DividerWidth = 3, MarkRise = 50, VeilOpacity = 0.75f;

    /// <summary>
    /// Null until an image service with a host camera is set. Without it no pictures can be made,
    /// and opening ends at once through the callback.
    /// </summary>
    private BrickGroupBatchSnapshotController? camera;
    /// <summary>
    /// The picture of the part itself, the one that flies to and from the panel.
    /// </summary>
    private TexturePicture? asked;
    /// <summary>
    /// The part's place in the panel on the screen: X and Y are the low corner, Z the width and W
    /// the height. With a width of zero the flight is left out and the card only fades.
    /// </summary>
    private Vector4 panelPlace;
    private Tween? motion;

    /// <summary>What comes in last: the marks, which rise to their places, and the number beside the part.</summary>
    private readonly List<(UiGroup Group, float Rise)> marks = [];
    private Action? onGone;

    [field: Designed] internal StepVeil Veil { get; set; } = null!;
    [field: Designed] internal UiGroup Shade { get; set; } = null!;

    /// <summary>The card, the parts on it, and the area whose touch closes it.</summary>
    [field: Designed] internal UiGroup Front { get; set; } = null!;
    [field: Designed] internal UiGroup Card { get; set; } = null!;
    [field: Designed] internal UiRectHolder Parts { get; set; } = null!;
    [field: Designed] internal Button Surface { get; set; } = null!;

    private static float Scale => Device.IsTablet ? 1 : 0.6f;

    public override bool IsShowing() => onGone is not null;
    public override bool IsHidden() => !IsShowing();

    public void SetImageService(IImageService? images) =>
        // Takes pictures of its own, because the panel goes on drawing.
        camera = images is { HostCamera: { } host } ? new(host, host.LocalCamera, null) : null;

    public void SetVeilColor(Color color) => Shade.Get<Shape>()!.Tint = color.WithOpacity(VeilOpacity);

    public void Open(IReadOnlyList<BrickInfo> lookAlikes, ConflictingElementsEventArgument request, Action onClosed)
    {
        // Closes a card that is still open and calls its callback before the new one is stored.
        HideImmediate();
        // Stored before the pictures are tried, so that the hide in the failing branch finds it
        // and calls it.
        onGone = onClosed;
        if (request.EopBrick is not { } brick || !PutPictures([new(brick.Brick, brick.Draft), .. lookAlikes], request.Counter))
        {
            HideImmediate();
            return;
        }
        panelPlace = request.EopBrickScreenSpaceRect;
        Veil.Object.Active = Front.Object.Active = true;
        Surface.SetClick(() =>
        {
            // A touch during an animation is ignored. Calling the hide there would cut the
            // animation off.
            if (motion is null) Hide();
        });
        Enter();
    }

    /// <summary>Plays the opening animation backwards. If the card is still moving, it is hidden at once.</summary>
    public override void Hide(Action? onComplete = null)
    {
        if (onGone is null || motion is not null || asked is null)
        {
            HideImmediate();
            onComplete?.Invoke();
            return;
        }
        var leaving = new Sequence();
        leaving.Insert(0, Fade(Card, 0, FadeSeconds));
        leaving.Insert(0, Fade(Front, 0, FlightSeconds));
        leaving.Insert(0, Fade(Shade, 0, FlightSeconds));
        // The part flies back only if its place in the panel is known.
        if (panelPlace.Z > 0)
        {
            leaving.Insert(0, asked.Place.MoveTo(CentreInPanel, FlightSeconds).With(Ease.InOutQuad));
            leaving.Insert(0, asked.Place.ScaleTo(ScaleInPanel(asked), FlightSeconds).With(Ease.InOutQuad));
        }
        Move(leaving, () =>
        {
            HideImmediate();
            onComplete?.Invoke();
        });
    }

    public override void HideImmediate()
    {
        // The fields are copied and emptied before anything else runs. If the callback opens a
        // card or hides this one again, it finds a closed state, and the old callback cannot run a
        // second time.
        var (running, gone) = (motion, onGone);
        (motion, onGone, asked) = (null, null, null);
        running?.Kill();
        marks.Clear();
        while (Parts.Object.ChildCount > 0) Parts.Object.Children[0].DestroyNow();
        Veil.Object.Active = Front.Object.Active = false;
        // Hiding a closed card still tidies the objects, but there is no snapshot to give back and
        // nobody to tell.
        if (gone is null) return;
        // Comes after the pictures are destroyed, because they draw from the snapshot's texture.
        camera?.GiveBack();
        gone();
    }

    protected override void InternalOnDestroy() => Veil.LeaveOrder();

    private Vector3 CentreInPanel => new(panelPlace.X + panelPlace.Z / 2, panelPlace.Y + panelPlace.W / 2, 0);

    private static Tween Fade(UiGroup group, float to, double seconds) =>
        Tween.To(() => group.Opacity, value => group.Opacity = value, to, seconds).On(group);

    /// <summary>
    /// The local scale at which the picture is as wide as the part in the panel. A panel width of
    /// 120 and a picture 300 wide at scale 1 give 0.4. Multiplying by the present scale keeps the
    /// result right when the picture is already scaled.
    /// </summary>
    private float ScaleInPanel(TexturePicture picture) =>
        panelPlace.Z / picture.Rect.GetScreenCoordinates().Size.X * picture.Place.LocalScale.X;

    private void Move(Sequence sequence, Action onEnd)
    {
        motion = sequence.On(this).WhenEnded(BeginHighRefreshRate(HighRefreshRateType.TwoDimensional).Dispose).WhenCompleted(() =>
        {
            // Cleared before the end action, so that code called from there does not take the card
            // for a moving one.
            motion = null;
            onEnd();
        });
    }

    private void Enter()
    {
        var entering = new Sequence();
        (Shade.Opacity, Front.Opacity, Card.Opacity) = (0, 1, 0);
        entering.Insert(0, Fade(Shade, 1, FadeSeconds));
        entering.Insert(0, Fade(Card, 1, FadeSeconds));
        if (panelPlace.Z > 0)
        {
            // The place given by the layout is read before the picture is moved to the panel,
            // since it is the target of the flight.
            var home = asked!.Rect.Position2;
            var scale = ScaleInPanel(asked);
            (asked.Place.Position, asked.Place.LocalScale) = (CentreInPanel, new(scale));
            entering.Insert(0, asked.Rect.SlideTo(home, FlightSeconds).With(Ease.InOutQuad));
            entering.Insert(0, asked.Place.ScaleTo(1, FlightSeconds).With(Ease.InOutQuad));
        }
        // The line and the look-alikes start when the flight ends, one after another. With two
        // look-alikes they start at 0.35, 0.55 and 0.75 seconds, and all marks follow together at
        // 0.95.
        var at = FlightSeconds;
        foreach (var child in Parts.Object.Children)
        {
            // The part's own picture has no group and is therefore skipped, so it stays visible
            // during its flight. The marks have groups but wait for the loop below.
            if (child.Get<UiGroup>() is not { } group || marks.Exists(one => one.Group == group)) continue;
            group.Opacity = 0;
            entering.Insert(at, Fade(group, 1, Apart));
            at += Apart;
        }
        foreach (var (mark, rise) in marks)
        {
            // As above, the final place is read first; the mark is then lowered by its rise and
            // slides back up.
            var (rect, home) = (mark.Rect, mark.Rect.Position2);
            (mark.Opacity, rect.Position2) = (0, home - new Vector2(0, rise));
            entering.Insert(at, Fade(mark, 1, FadeSeconds));
            entering.Insert(at, rect.SlideTo(home, FadeSeconds).With(Ease.OutQuad));
        }
        Move(entering, static () => { });
    }

    /// <summary>Returns false if the part itself cannot be shown.</summary>
    private bool PutPictures(IReadOnlyList<BrickInfo> infos, int count)
    {
        if (camera is null) return false;
        var bricks = new List<SceneBrick>();
        try
        {
            foreach (var (i, info) in infos.Index())
            {
                var made = SceneBrickFactory.CreateBrick(info.Draft, info.Brick, null, $"{info.Brick.Design.Id}+{i}", null,
                    useFirstPart: true, useDefaultGeometry: false, buildCollisionVolumes: false);
                // A look-alike that cannot be built is left out of the row. Only a failure of the
                // first entry, the part itself, stops the card from opening.
                if (made is not null) bricks.Add(made);
                else if (i == 0) return false;
            }
            BatchBrickEntry[] entries = [
                .. bricks.Select(static brick => new BatchBrickEntry(null, [brick], ElementOverviewGroupType.SingleBrick))];
            // About twice the pixels that the largest picture covers make its edges smooth; many more would not.
            var taken = camera.TakeGroupBatchSnapshot(entries, null, null, null,
                static sizes => MostHeight * Scale * Device.Density / sizes.Max(static one => one.Y));
            // Each entry is looked up by its data, so the pictures keep the order of the bricks
            // whatever the order of the result. The layout relies on the part being first.
            Arrange(taken, [.. entries.Select(entry => taken.SnapshotObjectEntries.First(one => one.Data == entry))], count);
            return true;
        }
        finally
        {
            // The bricks are needed only while the snapshot is taken. This also runs on an early
            // return or an exception.
            foreach (var brick in bricks) brick.Object.DestroyNow();
        }
    }

    /// <summary>Places the pictures in a row as large as the card allows: the part, a line, and the look-alikes.</summary>
    private void Arrange(BrickGroupBatchSnapshotResult taken, SnapshotObjectEntry[] shown, int count)
    {
        var left = ElementOverviewPresentation.ComputePaddingOffset() + 44 * Scale;
        var bar = Device.IsTablet ? 120 : 104;
        // At most 388 points high, and less on a low screen, where the bar and a margin are kept
        // free.
        var size = new Vector2(Device.Points.X - left - 24, MathF.Min(MostHeight, Device.Points.Y - bar - 40 * Scale));
        foreach (var rect in new[] { Card.Rect, Parts.Rect })
            rect.Pin(Vector2.Zero, new(left, bar + (Device.Points.Y - bar - size.Y) / 2), size);

        var gap = 40 * Scale;
        var sizes = Array.ConvertAll(shown, static one => new Vector2(one.ScreenRect.Z, one.ScreenRect.W));
        var gaps = gap * shown.Length; // one more than there are gaps between pictures: the line has one on both sides
        // One scale for all pictures keeps their sizes comparable, and the tighter of the width
        // and height limits decides. With a card of 800 by 388, pictures of 200 by 150 and 100 by
        // 100 and gaps of 80 in all, the width allows 2.03 and the height 1.09, so 1.09 is used.
        var scale = MathF.Min((size.X * 0.86f - gaps) / sizes.Sum(static one => one.X), size.Y * 0.42f / sizes.Max(static one => one.Y));
        // Everything is pinned to the centre of the card, so the row starts at minus half its
        // width.
        var (x, height, mark) = (-(sizes.Sum(static one => one.X) * scale + gaps) / 2, size.Y * 0.07f, 48 * Scale);
        for (var i = 0; i < shown.Length; i++)
        {
            var (own, middle) = (sizes[i] * scale, x + sizes[i].X * scale / 2);
            var picture = Parts.Object.Put<TexturePicture>("Picture", one =>
            {
                one.Texture = taken.RenderTexture;
                one.Part = shown[i].UVRect;
                one.CatchesTouches = false;
            });
            picture.Rect.Pin(new(0.5f), new(middle, height), own);
            // Having a group or not is what tells the opening animation which pictures to fade in.
            if (i == 0) asked = picture;
            else picture.Object.Add<UiGroup>();
            PutMark(i == 0, new(middle, size.Y * -0.34f), mark);
            x += own.X + gap;
            if (i > 0) continue;
            var number = Parts.Object.PutLabel("Count", string.Create(CultureInfo.InvariantCulture, $"{count}x"),
                Device.IsTablet ? 26 : 20, 700);
            number.Tint = Colors.OffBlack;
            number.Wraps = false;
            number.CatchesTouches = false;
            number.Stand = TextStand.Middle;
            number.Rect.Pin(new(0.5f), new(middle - own.X / 2 + 60, height - own.Y / 2 - 4), new(80, 32));
            // A rise of zero makes the number fade in where it stands.
            marks.Add((number.Object.Add<UiGroup>(), 0));
            var line = Parts.Object.Put<Shape>("Divider", static line => (line.Tint, line.CatchesTouches) = (Colors.OffBlack, false));
            // Here x is already one gap past the part, which is the place of the line; the step
            // after it adds the second gap before the first look-alike.
            line.Rect.Pin(new(0.5f), new(x, 0), new(DividerWidth, size.Y * 0.75f));
            line.Object.Add<UiGroup>();
            x += gap;
        }
    }

    private void PutMark(bool isRight, Vector2 at, float side)
    {
        var mark = Parts.Object.Put<Shape>(isRight ? "Right" : "Wrong", shape =>
        {
            shape.Tint = isRight ? Colors.Green900 : Colors.Red900;
            shape.Corners = Corners.Pill;
            shape.CatchesTouches = false;
        });
        mark.Rect.Pin(new(0.5f), at, new(side));
        marks.Add((mark.Object.Add<UiGroup>(), MarkRise * Scale));
        mark.Object.Put<LineIcon>("Sign", icon =>
        {
            icon.Path = isRight ? LineIcon.Check : LineIcon.Cross;
            icon.Tint = Color.White;
            icon.Size = side * 0.7f;
            icon.Width = 6;
            icon.CatchesTouches = false;
        })
            .Rect.Pin(new(0.5f), Vector2.Zero, new(side * 0.7f));
    }
}

[Template(Label = PresentationFactory.DefaultPresentationDirectory)]
internal static class ConflictingElementsTemplate
{
    public static ConflictingElementsPresentation Make()
    {
        var root = SceneObject.NewUi("ConflictingElements");
        root.Rect.Fill();
        root.Add<Canvas>();
        var veil = new SceneObject("Veil", root) { Active = false };
        veil.Rect.Fill();
        // A canvas of its own lets the veil be sorted apart from the card, behind the top panel.
        veil.Add<Canvas>();
        var shade = veil.Put<Shape>("Shade");
        shade.Rect.Fill();
        var front = new SceneObject("Front", root) { Active = false };
        front.Rect.Fill();
        front.Add<Shape>(static shape => shape.Tint = Color.Clear);
        var surface = front.Add<Button>();
        var card = front.Put<Shape>("Card", static shape => (shape.Tint, shape.Corners, shape.Shadow) =
            (Color.White, Device.IsTablet ? 40 : 24, 8));
        // Placed beside the card and not inside it, so that the part can be seen flying while the
        // card is still fading in. Both lie within the front group, which fades them together on
        // closing.
        var parts = front.Put<UiRectHolder>("Parts");
        return root.Add<ConflictingElementsPresentation>(one =>
        {
            one.Veil = veil.Add<StepVeil>();
            one.Shade = shade.Object.Add<UiGroup>();
            one.Front = front.Add<UiGroup>();
            one.Surface = surface;
            one.Card = card.Object.Add<UiGroup>();
            one.Parts = parts;
            one.SetVeilColor(Colors.Franchise.DefaultBxLight);
        });
    }
}
