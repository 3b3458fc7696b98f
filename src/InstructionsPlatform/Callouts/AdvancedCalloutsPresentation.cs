/*
 * Shows a toggle button at a point of the model and a window with a picture taken once from
 * another camera position. Setup stores the step, takes the picture and notes where camera and
 * button stand; Open then slides the button down and lets the window grow. After that, Late
 * compares the camera with those first positions in each frame and fades everything out or in.
 * Arrange does the positioning, and each animation goes through Move, which stops the one before.
 * Close releases the picture and forgets the step, so Open needs another Setup.
 */
using System.Numerics;
using DesignSystem.Tokens;
using Engine;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.ThreeD;
using Foundation.Logging;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Snapshots;
using UiTools.Display;

namespace InstructionsPlatform.Callouts;

/// <summary>
/// A button at a point of the model that opens and closes a window with another view of it. Both fade out when the builder turns
/// the model away, and come back with the step's own view.
/// </summary>
public sealed class AdvancedCalloutsPresentation : Presentation
{
    private const double SlideSeconds = 0.3, WindowSeconds = 0.35, ButtonSeconds = 0.2, FadeSeconds = 0.25;
    /// <summary>
    /// Lift is the height from which the button slides down, before scaling. LeastPart is the
    /// smallest share of the screen for each side of the window. FarPart and FarPixels are the
    /// limits for IsNear.
    /// </summary>
    private const float Lift = 20, ClosedButtonScale = 0.8f, LeastPart = 0.3f, FarPart = 0.4f, FarPixels = 100;

    /// <summary>
    /// Null while closed; Open and Arrange do nothing then.
    /// </summary>
    private AdvCalloutsStep? data;
    /// <summary>
    /// Owned here: made in TakePicture, disposed of in Close or when the object is destroyed.
    /// </summary>
    private RenderTarget? picture;
    /// <summary>
    /// The two first positions stay fixed from Setup on and serve as the reference for IsNear. The
    /// last camera position just tells Late whether the camera has moved.
    /// </summary>
    private Vector3 firstCameraPosition, lastCameraPosition, firstButtonPosition;
    /// <summary>
    /// isWindowOpen holds the builder's choice and is not changed by fading, so the window comes
    /// back open or closed as it was left.
    /// </summary>
    private bool isOpen, isWindowOpen, isInView;
    private float lifted;
    private Tween? motion;

    [field: Designed] internal UiGroup All { get; set; } = null!;
    [field: Designed] internal UiGroup Window { get; set; } = null!;
    [field: Designed] internal TexturePicture Picture { get; set; } = null!;
    [field: Designed] internal Toggle Button { get; set; } = null!;

    public FocusAreaManager FocusAreas { get; } = new();
    public Camera? Camera { get; private set; }
    public Vector3 CameraPosition => Camera.Exists() ? Camera!.Place.Position : Vector3.Zero;

    /// <summary>
    /// A negative id means that there is no button. Known turns positive ids into 0, so these still
    /// get one.
    /// </summary>
    private bool HasButton => data is { ButtonPrefabId: >= 0, WidgetView: not null };
    private bool HasWindow => data is { WindowPrefabId: >= 0, WidgetView: not null };

    public void Setup(Camera camera, AdvCalloutsStep step, IImageService? images)
    {
        // Has to come first, because it drops the data and picture of the step before and sets the
        // lift back to 0.
        Close();
        Camera = camera;
        data = step;
        firstCameraPosition = camera.Place.Position;
        lastCameraPosition = camera.Place.Position;
        // The result is written back into the step itself, so the step's own data changes here.
        step.ButtonPrefabId = Known(step.ButtonPrefabId, "button");
        step.WindowPrefabId = Known(step.WindowPrefabId, "window");
        Window.Object.Active = HasWindow && images is not null;
        Button.Object.Active = HasButton;
        if (Window.Object.Active) TakePicture(step, images!);
        Arrange();
        // Read after Arrange and with no lift, so that it is the button's resting place. A lifted
        // position would shift the limit in IsNear.
        firstButtonPosition = Button.Rect.Position;
    }

    /// <summary>
    /// Puts all pieces into their starting state, then runs two stages: the button slides down, and
    /// after it the window grows and fades in.
    /// </summary>
    public void Open()
    {
        if (data is null) return;
        (isOpen, isWindowOpen, isInView) = (true, true, true);
        All.Object.Active = true;
        All.Opacity = 1;
        Window.Opacity = 0;
        Window.Rect.LocalScale = Vector3.Zero;
        Button.Rect.LocalScale = Vector3.One;
        // The state is set above already, so ToggleWindow has nothing to do; it would also return
        // because isWindowOpen is true.
        Button.SetSilently(true);
        lifted = Lift;
        Move(new Sequence()
            .Append(Tween.To(() => lifted, value =>
            {
                // Positions are computed only in Arrange, so each new lift needs a call of it.
                lifted = value;
                Arrange();
            }, 0, SlideSeconds).With(Ease.OutQuad))
            .Append(WindowTo(1)));
    }

    public void Close()
    {
        // Stopped first, so that no running animation goes on changing pieces that are being
        // reset.
        motion?.Kill();
        motion = null;
        data = null;
        isOpen = false;
        lifted = 0;
        All.Object.Active = false;
        // The control lets go of the texture before it is disposed of. Camera is kept, so focus
        // areas can still be created after closing.
        Picture.Texture = null;
        picture?.Dispose();
        picture = null;
    }

    protected override void Created() => Button.Changed += ToggleWindow;

    /// <summary>Runs after everything that moves the camera in this frame.</summary>
    protected override void Late()
    {
        // Positions are compared exactly, and turning the camera on the spot does not count as a
        // move.
        if (!isOpen || !Camera.Exists() || CameraPosition == lastCameraPosition) return;
        lastCameraPosition = CameraPosition;
        // Has to run before IsNear, which reads the button's new position.
        Arrange();
        FadeTo(IsNear());
    }

    protected override void InternalOnDestroy()
    {
        FocusAreas.Clear();
        picture?.Dispose();
    }

    /// <summary>
    /// Returns zero and negative numbers unchanged and replaces positive ones by 0 with a warning.
    /// So -1 still means none, while 3 becomes 0 and the button or window is shown all the same.
    /// </summary>
    private static int Known(int number, string what)
    {
        if (number <= 0) return number;
        ZEKOLogger.LogWarning(ZORVPlatformLogCategories.BiPlayer, $"Advanced callouts contains missing {what} prefab id {number}!");
        return 0;
    }

    /// <summary>Takes the window's picture with the camera position and the window size that the step defines.</summary>
    private void TakePicture(AdvCalloutsStep step, IImageService images)
    {
        // The sign is dropped and each side is limited to 0.3 to 1 of the screen: (-0.5, 0.1)
        // becomes (0.5, 0.3).
        var part = Vector2.Min(Vector2.Max(Vector2.Abs(step.WindowSize), new(LeastPart)), Vector2.One);
        var (width, height) = SnapshotController.GetDefaultResolution();
        // The picture gets the same share of the default resolution as the window gets of the
        // screen. With a share of (0.5, 0.3), 1000 by 500 pixels give 500 by 150.
        picture = images.GetCustomCameraTransformSnapshot(null, new(0, 0, 1, 1), step.CameraPosition, Turn.FromAngles(step.CameraRotation),
            ((int)(part.X * width), (int)(part.Y * height)));
        Picture.Texture = picture;
        Window.Rect.ExtraSize = part * Device.Points;
    }

    /// <summary>The height in pixels at which the window stands just above the bags on the slider.</summary>
    private float LeastHeight => DisplayUtility.GetDisplayScaleFactor() * (Window.Rect.Pivot.Y * Window.Rect.Height
        + StepNavigationPresentation.ComputeSliderOffset(ProgressVisuals.ProgressSlider) + SliderControl.BagSize + Space.Around.Xs3);

    /// <summary>
    /// Places button and window anew from the step, the camera and the current lift. It is called
    /// on setup, for each step of the slide and after camera moves.
    /// </summary>
    private void Arrange()
    {
        if (data is not { } step || !Camera.Exists()) return;
        // A point in world space is projected by the camera and so follows the model. Otherwise
        // the position is a share of the screen: (0.5, 0.5) on 1000 by 800 pixels is (500, 400).
        var at = step.WidgetPositionInWorldSpace
            ? Camera!.WorldToScreen(step.WidgetPosition)
            : step.WidgetPosition * new Vector3(Device.Pixels, 0);
        // Set before LeastHeight is read, as that depends on the window's pivot.
        Window.Rect.Pivot = step.WidgetPivot;
        // A point in world space is not raised, as it would then come away from its place on the
        // model.
        if (step is { IsWindowLinkedToButton: true, WidgetPositionInWorldSpace: false }) at.Y = MathF.Max(at.Y, LeastHeight);
        // The lift applies to the button alone; the window waits at the final position.
        Button.Rect.Position = at with { Y = at.Y + lifted * Button.Rect.WorldScale.Y, Z = 0 };
        Window.Rect.Position = step.IsWindowLinkedToButton ? at with { Z = 0 } : new(step.WindowPosition * Device.Pixels, 0);
    }

    /// <summary>
    /// The camera may move by up to 40% of its first distance from the origin: from 50 units away,
    /// by up to 20. If there is a button, it must also lie within 100 pixels of its first place.
    /// </summary>
    private bool IsNear() => Vector3.Distance(CameraPosition, firstCameraPosition) <= firstCameraPosition.Length() * FarPart
        && (!HasButton || Vector3.Distance(Button.Rect.Position, firstButtonPosition) <= FarPixels);

    private void ToggleWindow(bool open)
    {
        if (!isOpen || open == isWindowOpen) return;
        isWindowOpen = open;
        Move(open ? Opening() : Closing());
    }

    private void FadeTo(bool inView)
    {
        // Acts only on a change; otherwise each frame of a camera move would start the fade again.
        if (inView == isInView || !HasButton && !HasWindow) return;
        isInView = inView;
        var fade = Tween.To(() => All.Opacity, value => All.Opacity = value, inView ? 1 : 0, FadeSeconds);
        // Takes effect at once, so a button that is still fading out no longer reacts.
        All.CatchesTouches = inView;
        // A window that the builder has closed is left out. An open one closes before everything
        // fades out, and opens after everything has faded in.
        if (!isWindowOpen || !HasWindow) Move(new Sequence().Append(fade));
        else if (inView) Move(new Sequence().Append(fade).Append(Opening()));
        else Move(Closing().Append(fade));
    }

    private Sequence Opening() => new Sequence().Append(Button.Rect.ScaleTo(1, ButtonSeconds)).Append(AreasTo(1)).Append(WindowTo(1));
    private Sequence Closing() =>
        new Sequence().Append(WindowTo(0)).Append(Button.Rect.ScaleTo(ClosedButtonScale, ButtonSeconds)).Append(AreasTo(0));
    private Tween AreasTo(float size) => Tween.To(() => FocusAreas.Size, value => FocusAreas.Size = value, size, ButtonSeconds);

    /// <summary>
    /// Size and opacity change together. Growing overshoots a little before it settles, shrinking
    /// speeds up towards the end.
    /// </summary>
    private Sequence WindowTo(float size) => new Sequence()
        .Append(Window.Rect.ScaleTo(size, WindowSeconds).With(size > 0 ? Ease.OutBack : Ease.InQuad))
        .Join(Tween.To(() => Window.Opacity, value => Window.Opacity = value, size, WindowSeconds));

    private void Move(Sequence next)
    {
        // Sequences share the lift, the opacities and the scales, so two at once would work
        // against each other.
        motion?.Kill();
        // Both high refresh rates are held until the sequence ends, as flat pieces and focus areas
        // can move in it.
        var flat = BeginHighRefreshRate(HighRefreshRateType.TwoDimensional);
        var deep = BeginHighRefreshRate(HighRefreshRateType.ThreeDimensional);
        motion = next.On(this).WhenEnded(() =>
        {
            flat.Dispose();
            deep.Dispose();
        });
    }
}

[Template(Label = PresentationFactory.DefaultPresentationDirectory)]
internal static class AdvancedCalloutsTemplate
{
    /// <summary>
    /// A circle of radius 13 with a handle. The arc ends at 20.9 instead of 21, because an arc with
    /// equal ends draws nothing.
    /// </summary>
    private const string Lens = "M21 8 A13 13 0 1 1 20.9 8 Z M31 31 L41 41";

    public static AdvancedCalloutsPresentation Make()
    {
        var root = SceneObject.NewUi("AdvancedCallouts");
        root.Rect.Fill();
        root.Add<Canvas>();
        // Inactive until Open, so nothing shows in between.
        var all = new SceneObject("All", root) { Active = false };
        all.Rect.Fill();
        var (frame, corners, side) = Device.IsTablet ? (8, 32, 72) : (6, 20, 48);
        var window = all.Put<Shape>("Window", shape =>
        {
            shape.Tint = Color.White;
            shape.Corners = corners;
            shape.Shadow = 8;
            shape.CatchesTouches = false;
        });
        var picture = window.Object.Put<TexturePicture>("Picture", static one => one.CatchesTouches = false);
        picture.Rect.Fill(frame, frame, frame, frame);
        // The inner radius is smaller by the frame's width, which keeps the frame equally wide
        // round the corners: 32 - 8 = 24 on tablets, 20 - 6 = 14 elsewhere.
        picture.Object.Add<Media.ImageWithRoundedCorners>(rounded => rounded.Radius = corners - frame);
        var face = all.Put<Shape>("Button", static shape => (shape.Tint, shape.Corners, shape.Shadow) = (Color.White, Corners.Pill, 6));
        face.Rect.ExtraSize = new(side);
        face.Object.Put<LineIcon>("Icon", icon =>
        {
            icon.Path = Lens;
            icon.Tint = Colors.OffBlack;
            icon.Size = side * 0.6f;
            icon.CatchesTouches = false;
        }).Rect.Pin(new(0.5f), Vector2.Zero, new(side * 0.6f));
        // Equal colours keep the button white in both states; its state shows in its size instead.
        var toggle = face.Object.Add<Toggle>(static toggle => toggle.OnColor = toggle.OffColor = Color.White);
        return root.Add<AdvancedCalloutsPresentation>(one =>
        {
            one.All = all.Add<UiGroup>();
            one.Window = window.Object.Add<UiGroup>();
            one.Picture = picture;
            one.Button = toggle;
        });
    }
}
