using System.Numerics;
using App.UI.Texts;
using App.Utility;
using Engine.Controls;
using Engine.Devices;
using Engine.Input;
using Engine.Layout;
using Engine.Media;
using Engine.Motion;
using Engine.Objects;
using Engine.Time;
using Foundation.Logging;

namespace App.UI.Navigation.Screens;

/// <summary>A screen with the live picture of the device's camera. The picture fades in once the camera is open.</summary>
public abstract class NavigationScreenCamera<T> : NavigationScreenGeneric<T> where T : ScreenParameter
{
    protected const int Width = 1280, Height = 720;
    private const double FadeDuration = 0.2;
    private const int SmallestWidth = 100;
    private const double SecondsBetweenLooks = 2;

    private readonly IMoskLogger logger = new MoskLogger<NavigationScreenCamera<T>>();

    private double nextLook;

    [field: Designed] public CameraView View { get; set; } = null!;

    protected Vector2 CameraSize => View.Rect.Size;
    protected bool IsTransitionedIn => View.Foreground.Tint.A == 0;

    /// <summary>Null unless the camera is running.</summary>
    protected CameraFeed? CameraTexture { get; private set; }

    public override void OnCleanUp() => CloseCamera();

    /// <summary>Shows the camera's picture, or a message if there is no camera.</summary>
    protected virtual void Look()
    {
        StartCamera();
        View.NoCamera.Active = CameraTexture is not { IsPlaying: true };
        nextLook = Clock.RealNow + SecondsBetweenLooks;
        if (!View.NoCamera.Active) View.Foreground.FadeTo(0, FadeDuration).On(View.Foreground);
    }

    /// <summary>Restarts a camera that was unplugged and may be plugged in again.</summary>
    protected void LookAgain()
    {
        var isPulledOut = IsTransitionedIn && CameraTexture is { IsPlaying: false };
        if (!isPulledOut && (!View.NoCamera.Active || Clock.RealNow < nextLook)) return;
        CloseCamera();
        Look();
    }

    private void CloseCamera()
    {
        View.NoCamera.Active = false;
        View.Feed.Texture = null;
        CameraTexture?.Dispose();
        CameraTexture = null;
        View.Foreground.Tint = View.Foreground.Tint.WithOpacity(1);
    }

    protected void StartCamera()
    {
        if (CameraTexture is not null) return;
        CameraTexture = new(CameraFeed.Devices.FirstOrDefault(name => !name.Contains("Virtual Camera", StringComparison.Ordinal)) ?? "",
            Width, Height);
        View.Feed.Texture = CameraTexture.Texture;
        CameraTexture.Start();
        logger.Info($"Activating camera. Camera: {CameraTexture.Device}. Is active?: {CameraTexture.IsPlaying}.");
    }

    protected override void EachFrame()
    {
        if (CameraTexture is not { IsPlaying: true, Width: > SmallestWidth } camera) return;
        View.Feed.Place.LocalScale = new(camera.IsMirrored ? -1 : 1, 1, 1);
        View.Aspect.Ratio = (float)camera.Width / camera.Height;
        if (Touches.All is [{ Phase: TouchPhase.Ended } touch, ..] && Canvases.At(touch.Position)?.Object == Object)
            FocusOn(camera, touch.Position / Device.Pixels);
    }

    private void FocusOn(CameraFeed camera, Vector2 point)
    {
        camera.FocusPoint = point;
        logger.Debug($"Setting Auto Focus Point. Point: {point}.");
    }
}

/// <summary>Displays the camera's picture.</summary>
public sealed class CameraView : Component
{
    [field: Designed] public TexturePicture Feed { get; set; } = null!;

    /// <summary>Covers the picture until the camera delivers one.</summary>
    [field: Designed] public Shape Foreground { get; set; } = null!;

    /// <summary>The message that there is no camera.</summary>
    [field: Designed] public SceneObject NoCamera { get; set; } = null!;
    [field: Designed] public KeepAspect Aspect { get; set; } = null!;
}

[Template]
internal static class CameraViewTemplate
{
    /// <summary>Has the camera's aspect ratio of 16 to 9.</summary>
    public static Vector2 Size => Device.IsTablet ? new(1040, 585) : new(533, 300);

    internal static CameraView Make()
    {
        var root = SceneObject.NewUi("Camera");
        root.Rect.Pin(new(0.5f, 1), new(0, Device.IsTablet ? -108 : -74), Size);
        root.Add<Shape>(shape =>
        {
            shape.Corners = Device.IsTablet ? 24 : 16;
            shape.Tint = ColorLibrary.Black;
            shape.CatchesTouches = false;
        });
        root.Add<Mask>();
        var feed = root.Put<TexturePicture>("Feed", picture => picture.CatchesTouches = false);
        var aspect = feed.Object.Add<KeepAspect>(keep => (keep.Kind, keep.Ratio) = (AspectKind.Around, 16f / 9));
        var cover = root.Put<Shape>("Foreground", shape => (shape.Tint, shape.CatchesTouches) = (ColorLibrary.Night, false));
        cover.Rect.Fill();
        var none = root.PutText("NoCamera", "MOSK_CREATIONS/No Camera", Device.IsTablet ? 28 : 18, 700);
        (none.Tint, none.Align, none.CatchesTouches) = (ColorLibrary.White, TextAlign.Centre, false);
        none.Rect.Fill(20, 0, 20);
        none.Object.Active = false;
        return root.Add<CameraView>(view =>
        {
            view.Feed = feed;
            view.Foreground = cover;
            view.Aspect = aspect;
            view.NoCamera = none.Object;
        });
    }
}
