using System.Numerics;
using DesignSystem.Resources;
using DesignSystem.Tokens;
using Engine.Controls;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;
using InstructionsPlatform.Agents;
using InstructionsPlatform.StepView.Fingers;
using ModelToolkit.Utilities;

namespace InstructionsPlatform.Media;

/// <summary>
/// Shows a picture on the whole screen. It can be zoomed and moved with the fingers, and the point below them stays in place.
/// </summary>
public sealed class ImagePlayerPresentation : Presentation
{
    private const float ZoomInLimit = 10;
    private const double ZoomAnimationDuration = 1;

    private readonly GestureStateMachine fingers = new();
    private Tween? zooming;

    [field: Designed] internal TexturePicture Image { get; set; } = null!;
    [field: Designed] internal KeepAspect Aspect { get; set; } = null!;
    [field: Designed] internal Label ContentName { get; set; } = null!;
    [field: Designed] internal GestureInputField Field { get; set; } = null!;

    /// <summary>The zoom factor; 1 shows the whole picture.</summary>
    internal float Zoom => Image.Place.LocalScale.X;

    private bool IsWhole => Zoom < 1.00001f;

    public void Set(AnyTexture? texture)
    {
        Image.Texture = texture;
        if (texture is not null) Aspect.Ratio = (float)texture.Width / texture.Height;
    }

    public void SetName(string name) => ContentName.Text = name;

    public override void ShowImmediate() => Object.Active = true;
    public override void HideImmediate() => Object.Active = false;

    protected override void Created()
    {
        Field.TouchEvent += input => fingers.SetGestureInput(input);
        var events = fingers.Events;
        events.PinchStartedEvent += _ => zooming?.Kill();
        events.PinchEvent += (at, _) => ShowAt(Zoom * fingers.PinchScale, at);
        events.PanEvent += Pan;
        events.SwipeEvent += Pan;
        events.DoubleTapEvent += at => ZoomTo(IsWhole ? ZoomInLimit : 1, at);
    }

    protected override void Disabled()
    {
        fingers.Forget();
        zooming?.Kill();
        (Image.Place.LocalScale, Image.Rect.Position2) = (Vector3.One, default);
    }

    protected override void InternalOnDestroy() => fingers.Dispose();

    private void ZoomTo(float zoom, Vector2 pixel)
    {
        zooming?.Kill();
        var moving = BeginHighRefreshRate(HighRefreshRateType.TwoDimensional);
        var from = Zoom;
        zooming = Tween.Over(ZoomAnimationDuration, part => ShowAt(float.Lerp(from, zoom, part), pixel)).With(Ease.InOutQuad).On(this)
            .WhenEnded(moving.Dispose);
    }

    private void Pan(Vector2 pixel, Vector2 inches)
    {
        if (IsWhole) return;
        zooming?.Kill();
        MoveTo(Image.Rect.Position2 + PlaceOf(pixel) - PlaceOf(pixel - inches * Utils.GetScreenDpi()));
    }

    /// <summary>Zooms so that the point of the picture below the finger stays in place.</summary>
    private void ShowAt(float zoom, Vector2 pixel)
    {
        var before = Zoom;
        zoom = Math.Clamp(zoom, 1, ZoomInLimit);
        var finger = PlaceOf(pixel);
        Image.Place.LocalScale = new(zoom, zoom, 1);
        MoveTo(finger + (Image.Rect.Position2 - finger) * (zoom / before));
    }

    private Vector2 PlaceOf(Vector2 pixel) =>
        Image.Rect.ParentRect!.PointToLocal(new(pixel, 0)) is var place ? new(place.X, place.Y) : default;

    /// <summary>
    /// Moves the picture as far as its edge, but never so far that the edge is inside the screen. As a whole picture stands in the middle,
    /// a hardly enlarged one has less room.
    /// </summary>
    private void MoveTo(Vector2 position)
    {
        TriggerHighRefreshRate(HighRefreshRateType.TwoDimensional);
        var size = Image.Rect.Size;
        var most = Vector2.Min((size * Zoom - Rect.Size) / 2, size * (Zoom - 1));
        Image.Rect.Position2 = Vector2.Clamp(position, -most, most);
    }
}

[Template(Label = PresentationFactory.DefaultPresentationDirectory)]
internal static class ImagePlayerTemplate
{
    public static ImagePlayerPresentation Make()
    {
        var root = SceneObject.NewUi("ImagePlayer");
        root.Rect.Fill();
        root.Add<Canvas>();
        var field = root.Put<GestureInputField>("Fingers");
        field.Rect.Fill();
        var frame = SceneObject.NewUi("Frame", root);
        frame.Rect.Fill();
        var aspect = frame.Add<KeepAspect>(static keep => keep.Kind = AspectKind.Around);
        var image = frame.Put<TexturePicture>("Image", static image => image.CatchesTouches = false);
        image.Rect.Fill();
        var safe = new SceneObject("Safe", root);
        safe.Rect.Fill();
        safe.Add<TessaroMarginSafeZoneComponent>();
        var name = safe.PutLabel("Name", "", 20, 700);
        (name.Align, name.Tint, name.CatchesTouches) = (TextAlign.Centre, Colors.Text.Strong, false);
        name.Rect.Pin(new(0.5f, 1), default, new(480, 32));
        return root.Add<ImagePlayerPresentation>(one =>
        {
            one.Field = field;
            one.Aspect = aspect;
            one.Image = image;
            one.ContentName = name;
        });
    }
}
