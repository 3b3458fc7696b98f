using System.Collections;
using System.Globalization;
using System.Numerics;
using DesignSystem.Tokens;
using Engine;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;
using Engine.Time;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Bricks;
using InstructionsPlatform.Services;
using InstructionsPlatform.Steps;
using ModelToolkit.Drafts;
using RenderingCore.Cameras;

namespace InstructionsPlatform.Moments.Bags;

/// <summary>
/// Shows a bag in front of real bricks, which are visible through clear film. The closed bag is placed in the view of the step's camera.
/// </summary>
public sealed class BagVisualizerPresentation : Presentation
{
    public const double BagMoveDuration = 0.6;

    private const string ShakeSound = "PlasticBagAudio.shakeClip", TapSound = "PlasticBagAudio.tapClip";
    private const double ArrivalDuration = 0.4, ReturnDuration = 0.3, BeforeTear = 0.4, Flight = 1.5;

    /// <summary>Half the height of the view for the bag alone, and for the bag with loose parts beside it.</summary>
    private const float InitialOrthographicSize = 10, LooseOrthographicSize = 12, DistanceToCamera = 20, BagAside = -8.5f, Height = 0.7f;

    /// <summary>Points of the drawn bag per centimetre.</summary>
    private const float Drawn = 40;

    /// <summary>What still moves of the shown bag. It must not go on with the next one.</summary>
    private readonly List<Tween> effects = [];
    private BagBricks? bricks;
    private Action? onOpened;
    private Tween? arriving, moving;
    private Routine? opening;
    private IDisposable? request;
    private bool isClosed, isTransparent;

    /// <summary>Raised to place the step's camera elsewhere at once.</summary>
    public event Action<StepCameraData>? RequestCameraChange;

    public IAudioManager? AudioManager { get; set; }
    public ZRPCamera? Camera { get; set; }
    public bool HasLooseBricks { get; private set; }

    [field: Designed] internal UiGroup Bag { get; set; } = null!;
    [field: Designed] internal Picture Film { get; set; } = null!;
    [field: Designed] internal Picture Burst { get; set; } = null!;
    [field: Designed] internal Picture Scrap { get; set; } = null!;
    [field: Designed] internal Label Number { get; set; } = null!;
    [field: Designed] internal UiGroup Loose { get; set; } = null!;
    [field: Designed] internal Grid LooseContent { get; set; } = null!;

    public static StepCameraData GetStartingStepCameraData() => Seen(InitialOrthographicSize);
    public static StepCameraData GetLooseBricksStepCameraData() => Seen(LooseOrthographicSize);

    public void Show(int number, bool isTransparent, IEnumerable<BrickInfo> brickInfos, IReadOnlyList<LooseElementViewInfo> looseElements,
        Action onOpened)
    {
        HideImmediate();
        this.isTransparent = isTransparent;
        (this.onOpened, isClosed, HasLooseBricks) = (onOpened, true, looseElements.Count > 0);
        Object.Active = true;
        request = BeginHighRefreshRate(HighRefreshRateType.ThreeDimensional);
        VisibilityManager.IsBagVisible = true;
        bricks = new SceneObject("Bag").Add<BagBricks>();
        bricks.Place.Position = new(0, Height, 0);
        bricks.Fill(brickInfos);
        bricks.Place.LocalScale = new(0.05f);
        arriving = bricks.Place.ScaleTo(1, ArrivalDuration).With(Ease.OutBack);
        effects.Add(arriving);

        Number.Text = number.ToString(CultureInfo.InvariantCulture);
        Film.Sprite = LoadFilm("Closed");
        Burst.Object.Active = Scrap.Object.Active = false;
        Bag.Opacity = 1;
        FillLoose(looseElements);
        AudioManager?.PlaySfx(ShakeSound);
    }

    /// <summary>Moves the bag aside for the parts that lie beside it in the box.</summary>
    public void ShowLooseBricks()
    {
        Loose.Object.Active = true;
        Loose.Opacity = 0;
        MoveBag(BagAside, BagMoveDuration);
        Fade(Loose, 1, BagMoveDuration).After(BagMoveDuration / 2);
    }

    public void Proceed()
    {
        if (!HasLooseBricks) opening ??= Run(Open());
        else
        {
            Fade(Loose, 0, ReturnDuration);
            MoveBag(0, ReturnDuration, () => opening ??= Run(Open()));
        }
    }

    public override void HideImmediate()
    {
        moving?.Kill();
        foreach (var effect in effects) effect.Kill();
        effects.Clear();
        StopRoutines();
        moving = null;
        opening = null;
        onOpened = null;
        isClosed = false;
        request?.Dispose();
        request = null;
        if (bricks.Exists())
        {
            bricks.Object.DestroyNow(); // the step's camera may look at them within this frame
            VisibilityManager.IsBagVisible = false;
        }
        bricks = null;
        Object.Active = false;
    }

    protected override void Late()
    {
        if (isClosed) FollowBricks();
    }

    protected override void InternalOnDestroy()
    {
        request?.Dispose();
        if (!bricks.Exists()) return;
        bricks.Object.Destroy();
        VisibilityManager.IsBagVisible = false;
    }

    private static StepCameraData Seen(float halfHeight) => At(new(0, 0, -DistanceToCamera), halfHeight);

    private static StepCameraData At(Vector3 position, float halfHeight)
    {
        var nothing = new Fitting(default(Engine.Maths.Bounds));
        return new()
        {
            Position = position,
            Target = position + Vector3.UnitZ * DistanceToCamera,
            RotationPoint = position + Vector3.UnitZ * DistanceToCamera,
            FocusPointDistance = DistanceToCamera,
            Orthographic = halfHeight > 0, OrthographicSize = halfHeight, Fov = 60,
            VisibleFitting = nothing, InbricksFitting = nothing, SubbuildFitting = nothing, RangeFitting = nothing, ActualFitting = nothing,
        };
    }

    private Sprite? LoadFilm(string name) => Packaged.Load<Sprite>($"DesignSystem/Bag/{name}{(isTransparent ? "" : "Opaque")}");

    private IEnumerator Open()
    {
        yield return Wait.While(() => arriving is { IsActive: true }); // a quick tap opens the bag as soon as it is there
        AudioManager?.PlaySfx(TapSound);
        // The bag swells before it tears.
        var swelling = Bag.Place.LocalScale;
        isClosed = false;
        var swell = Bag.Place.ScaleTo(swelling * new Vector3(1.12f, 0.94f, 1), BeforeTear).With(Ease.InBounce);
        effects.Add(swell);
        yield return Wait.Seconds(BeforeTear);

        swell.Kill();
        Bag.Place.LocalScale = swelling;
        Film.Sprite = LoadFilm("Torn");
        Burst.Object.Active = Scrap.Object.Active = true;
        Burst.Place.LocalScale = new(0.3f);
        Burst.Tint = Colors.White;
        (Scrap.Rect.Position2, Scrap.Place.LocalAngles) = (new(0, 250), default);
        effects.AddRange(Burst.Place.ScaleTo(1.15f, 0.3).With(Ease.OutQuad), Burst.FadeTo(0, 0.3).After(0.1),
            Scrap.Rect.SlideTo(new(-420, 460), 0.9).With(Ease.OutQuad), Scrap.Place.TurnTo(Engine.Maths.Turn.FromAngles(0, 0, 70), 0.9));
        Fade(Bag, 0, 0.5).After(0.7);

        RequestCameraChange?.Invoke(At(Vector3.Zero, 0));
        bricks!.Burst();
        yield return Wait.Seconds(Flight);
        onOpened?.Invoke();
    }

    private Tween Fade(UiGroup group, float to, double seconds)
    {
        var fade = Tween.To(() => group.Opacity, value => group.Opacity = value, to, seconds).On(group);
        effects.Add(fade);
        return fade;
    }

    private void MoveBag(float x, double seconds, Action? onArrived = null)
    {
        moving?.Kill();
        var place = bricks!.Place;
        moving = place.MoveTo(place.Position with { X = x }, seconds).With(Ease.InOutQuad);
        if (onArrived is not null) moving.WhenCompleted(onArrived);
    }

    private void FollowBricks()
    {
        if (Camera is not { IsGone: false, LocalCamera: var camera } || !bricks.Exists()) return;
        var (middle, above) = (camera.WorldToScreen(bricks.Place.Position), camera.WorldToScreen(bricks.Place.PointToWorld(Vector3.UnitY)));
        Bag.Place.Position = new(middle.X, middle.Y, 0);
        Bag.Place.LocalScale = new((above.Y - middle.Y) / Device.Density / Drawn);
    }

    private void FillLoose(IReadOnlyList<LooseElementViewInfo> elements)
    {
        Loose.Object.Active = false;
        while (LooseContent.Object.ChildCount > 0) LooseContent.Object.Children[0].DestroyNow();
        var count = elements.Sum(static one => one.Amount);
        if (count == 0) return;
        var (columns, room) = ((int)MathF.Ceiling(MathF.Sqrt(count)), Device.Points * new Vector2(0.42f, 0.62f));
        LooseContent.Columns = columns;
        LooseContent.Cell = new Vector2(MathF.Min(room.X / columns, room.Y / MathF.Ceiling((float)count / columns))) - LooseContent.Spacing;
        foreach (var element in elements)
            for (var i = 0; i < element.Amount; i++) LooseBrickElement.Put(LooseContent.Object, element, LooseContent.Cell.X);
    }
}

/// <summary>A card that shows a part from beside the bag.</summary>
internal static class LooseBrickElement
{
    public static void Put(SceneObject parent, LooseElementViewInfo element, float side)
    {
        var card = parent.Put<Shape>("Part", card => (card.Corners, card.Tint, card.Shadow) = (side / 8, Colors.White, 4));
        var text = element.Text.Length > 0 ? side / 5 : 0;
        var picture = card.Object.Put<TexturePicture>("Picture");
        picture.Texture = element.Texture;
        // The texture is as wide as the screen, with the part in its middle.
        if (element.Texture is { Width: var width, Height: var height })
        {
            var shown = MathF.Min(width, height);
            picture.Part = new((width - shown) / 2 / width, (height - shown) / 2 / height, shown / width, shown / height);
        }
        picture.Rect.Pin(new(0.5f, 1), new(0, -side / 20), new(side * 0.9f - text));
        if (text == 0) return;
        var count = card.Object.PutLabel("Count", element.Text, text, 700);
        (count.Align, count.Stand) = (TextAlign.Centre, TextStand.Middle);
        count.Rect.Pin(new(0.5f, 0), new(0, side / 20), new(side, text));
    }
}

[Template(Label = PresentationFactory.DefaultPresentationDirectory)]
internal static class BagVisualizerTemplate
{
    public static BagVisualizerPresentation Make()
    {
        var root = SceneObject.NewUi("BagVisualizer");
        root.Rect.Fill();
        root.Add<Canvas>();
        var bag = root.Put<UiGroup>("Bag");
        bag.Rect.ExtraSize = new(452, 560);
        var burst = Part(bag.Object, "Burst", new(640, 560), new(0, 60));
        var film = Part(bag.Object, "Film", new(452, 640), new(0, -40));
        var disc = bag.Object.Put<Shape>("Number", static disc =>
        {
            disc.Corners = Corners.Pill;
            disc.Tint = Engine.Maths.Color.Hex("0070B4");
            disc.CatchesTouches = false;
        });
        disc.Rect.Pin(new(0.5f), new(0, -44), new(184));
        var number = disc.Object.Put<Label>("Text", static text =>
        {
            text.Size = 128;
            text.SmallestSize = 20;
            text.Weight = 700;
            text.Wraps = false;
            text.Align = TextAlign.Centre;
            text.Stand = TextStand.Capitals;
            text.Tint = Colors.White;
            text.CatchesTouches = false;
        });
        number.Rect.Fill(16, 16, 16, 16);
        var scrap = Part(bag.Object, "Scrap", new(400, 110), new(0, 250));
        var loose = root.Put<UiGroup>("Loose");
        (loose.Rect.AnchorLow, loose.Rect.AnchorHigh) = (new(0.46f, 0.14f), new(0.96f, 0.86f));
        loose.Rect.ExtraSize = default;
        var plus = loose.Object.PutLabel("Plus", "+", 96, 700);
        plus.Align = TextAlign.Centre;
        plus.Stand = TextStand.Capitals;
        plus.Tint = Engine.Maths.Color.Hex("004D7E");
        plus.CatchesTouches = false;
        plus.Rect.Pin(new(0, 0.5f), default, new(72, 96));
        var content = loose.Object.Put<Grid>("Parts", static grid => (grid.Spacing, grid.Align) = (new(16), Align.Middle));
        content.Rect.Fill(left: 80);
        return root.Add<BagVisualizerPresentation>(one =>
        {
            one.Bag = bag;
            one.Film = film;
            one.Burst = burst;
            one.Scrap = scrap;
            one.Number = number;
            one.Loose = loose;
            one.LooseContent = content;
        });
    }

    private static Picture Part(SceneObject parent, string name, Vector2 size, Vector2 at)
    {
        var picture = parent.Put<Picture>(name, one =>
        {
            one.Sprite = Packaged.Load<Sprite>("DesignSystem/Bag/" + (name == "Film" ? "Closed" : name));
            one.CatchesTouches = false;
        });
        picture.Rect.Pin(new(0.5f), at, size);
        return picture;
    }
}
