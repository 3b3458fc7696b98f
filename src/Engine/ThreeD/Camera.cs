using System.Numerics;
using Engine.Devices;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Time;

namespace Engine.ThreeD;

public enum ClearMode { Color, DepthOnly, Nothing }

/// <summary>
/// Looks along its place's forward axis. All its calculations work without a window. In view space x points right, y up and z towards the
/// viewer; clip depth runs from −1 to 1.
/// </summary>
public sealed class Camera : Component
{
    private static readonly List<Camera> all = [];

    static Camera() => StaticState.Cleared += all.Clear;

    [Designed] private bool isOrthographic;
    [Designed] private float fieldOfView = 60, halfHeight = 5, near = 0.3f, far = 1000;
    [Designed] private float? aspect;
    [Designed] private Vector4 viewport = new(0, 0, 1, 1);
    [Designed] private ClearMode clear;
    [Designed] private Color background = new(0.19f, 0.3f, 0.47f);
    [Designed] private int mask = Layers.All;
    [Designed] private float order;
    [Designed] private RenderTarget? target;
    private readonly List<Canvas> canvases = [];
    private Matrix4x4? ownProjection;

    /// <summary>
    /// All enabled cameras, ordered by <see cref="Order"/>; with the same order, those that were enabled first come first.
    /// </summary>
    public static IReadOnlyList<Camera> All => all;

    /// <summary>The first camera that draws on the screen.</summary>
    public static Camera? Main => all.Find(static camera => camera.target is null);

    public bool IsOrthographic { get => isOrthographic; set => Set(ref isOrthographic, value); }

    /// <summary>The vertical field of view, in degrees.</summary>
    public float FieldOfView { get => fieldOfView; set => Set(ref fieldOfView, value); }

    /// <summary>Half the height of the visible area of an orthographic camera ("orthographic size").</summary>
    public float HalfHeight { get => halfHeight; set => Set(ref halfHeight, value); }
    public float Near { get => near; set => Set(ref near, value); }
    public float Far { get => far; set => Set(ref far, value); }

    /// <summary>The width divided by the height; follows the viewport until it is set.</summary>
    public float Aspect
    {
        get => aspect ?? PixelSize.X / MathF.Max(PixelSize.Y, 1);
        set => Set(ref aspect, value);
    }

    /// <summary>The drawn area of the target, relative to its size: x and y of the lower left corner, width, height.</summary>
    public Vector4 Viewport { get => viewport; set => Set(ref viewport, value); }
    public ClearMode Clear { get => clear; set => Set(ref clear, value); }
    public Color Background { get => background; set => Set(ref background, value); }

    /// <summary>The layers that the camera sees, one bit for each.</summary>
    public int Mask { get => mask; set => Set(ref mask, value); }

    /// <summary>The target to draw into; null for the screen.</summary>
    public RenderTarget? Target { get => target; set => Set(ref target, value); }

    public float Order
    {
        get => order;
        set
        {
            Set(ref order, value);
            if (all.Remove(this)) Join();
        }
    }

    /// <summary>The canvases that are drawn into the camera's target, over the scene, instead of on the screen.</summary>
    public IReadOnlyList<Canvas> Canvases => canvases;

    /// <summary>Moves a canvas from the screen to the camera's target, until it is given back.</summary>
    public void Take(Canvas canvas)
    {
        if (target is null) throw new InvalidOperationException($"{this} draws on the screen, where all canvases are.");
        canvas.PictureSize = target.Size;
        canvases.Add(canvas);
    }

    public void GiveBack(Canvas canvas)
    {
        if (canvases.Remove(canvas)) canvas.PictureSize = null;
    }

    internal void DrawCanvases()
    {
        canvases.RemoveAll(static canvas => !canvas.Exists());
        if (canvases.Count == 0 || target is null) return;
        foreach (var canvas in canvases)
        {
            canvas.PictureSize = target.Size;
            if (canvas.IsActiveAndOn) Guard.Run(canvas.DrawOn, target.Surface.Canvas, canvas);
        }
        target.Surface.Flush();
    }

    public Vector2 TargetSize => target?.Size ?? Device.Pixels;
    public Vector2 PixelLow => new Vector2(viewport.X, viewport.Y) * TargetSize;
    public Vector2 PixelSize => new Vector2(viewport.Z, viewport.W) * TargetSize;

    /// <summary>
    /// The projection. It is calculated from the properties above until it is set; <see cref="ResetProjection"/> returns to that.
    /// </summary>
    public Matrix4x4 Projection
    {
        get => ownProjection
            ?? (isOrthographic ? Orthographic(halfHeight * Aspect, halfHeight, near, far) : Perspective(fieldOfView, Aspect, near, far));
        set
        {
            ownProjection = value;
            Redraw.Ask();
        }
    }

    /// <summary>The matrix from world to view space.</summary>
    public Matrix4x4 View
    {
        get
        {
            Matrix4x4.Invert(Matrix4x4.CreateFromQuaternion(Place.Rotation) with { Translation = Place.Position }, out var back);
            return back * Matrix4x4.CreateScale(1, 1, -1);
        }
    }

    public void ResetProjection()
    {
        ownProjection = null;
        Redraw.Ask();
    }

    public void ResetAspect() => Set(ref aspect, null);

    public static Matrix4x4 Perspective(float fieldOfView, float aspect, float near, float far)
    {
        var scale = 1 / MathF.Tan(fieldOfView * Turn.ToRadians / 2);
        return new(
            scale / aspect, 0, 0, 0,
            0, scale, 0, 0,
            0, 0, (far + near) / (near - far), -1,
            0, 0, 2 * far * near / (near - far), 0);
    }

    public static Matrix4x4 Orthographic(float halfWidth, float halfHeight, float near, float far) => new(
        1 / halfWidth, 0, 0, 0,
        0, 1 / halfHeight, 0, 0,
        0, 0, 2 / (near - far), 0,
        0, 0, (far + near) / (near - far), 1);

    /// <summary>
    /// Makes a camera for canvases, which use device pixels as world coordinates: one world unit is one pixel of the picture.
    /// </summary>
    public static Camera ForUi(string name, SceneObject? parent = null)
    {
        var pixels = Device.Pixels;
        var made = new SceneObject(name, parent);
        made.Place.Position = new(pixels / 2, -1000);
        return made.Add<Camera>(camera =>
        {
            camera.isOrthographic = true;
            camera.halfHeight = pixels.Y / 2;
            camera.near = 0;
            camera.far = 2000;
            (camera.mask, camera.clear) = (Layers.Mask(Layers.Ui), ClearMode.DepthOnly);
        });
    }

    /// <summary>Takes over all settings of the other camera, including its projection, but not its place.</summary>
    public void CopyFrom(Camera other)
    {
        isOrthographic = other.isOrthographic;
        fieldOfView = other.fieldOfView;
        halfHeight = other.halfHeight;
        near = other.near;
        far = other.far;
        aspect = other.aspect;
        viewport = other.viewport;
        clear = other.clear;
        background = other.background;
        mask = other.mask;
        target = other.target;
        Order = other.order;
        ownProjection = other.ownProjection;
        Redraw.Ask();
    }

    /// <summary>Converts a world position to the viewport, from 0 to 1; z is the distance in front of the camera.</summary>
    public Vector3 WorldToViewport(Vector3 point)
    {
        var seen = Vector3.Transform(point, View);
        var clip = Vector4.Transform(new Vector4(seen, 1), Projection);
        var w = clip.W == 0 ? 1e-6f : clip.W;
        return new((clip.X / w + 1) / 2, (clip.Y / w + 1) / 2, -seen.Z);
    }

    public Vector3 ViewportToWorld(Vector3 point)
    {
        var projection = Projection;
        // Finds the clip depth for that distance on the view axis, so that skewed projections are inverted correctly too.
        var depth = Vector4.Transform(new Vector4(0, 0, -point.Z, 1), projection);
        var clip = new Vector4((point.X * 2 - 1) * depth.W, (point.Y * 2 - 1) * depth.W, depth.Z, depth.W);
        Matrix4x4.Invert(View * projection, out var back);
        var world = Vector4.Transform(clip, back);
        return new Vector3(world.X, world.Y, world.Z) / (world.W == 0 ? 1 : world.W);
    }

    /// <summary>Converts a world position to pixels of the target from the bottom left; z is the distance in front of the camera.</summary>
    public Vector3 WorldToScreen(Vector3 point) => ViewportToScreen(WorldToViewport(point));
    public Vector3 ScreenToWorld(Vector3 pixel) => ViewportToWorld(ScreenToViewport(pixel));

    public Vector3 ViewportToScreen(Vector3 point) => new(PixelLow + new Vector2(point.X, point.Y) * PixelSize, point.Z);
    public Vector3 ScreenToViewport(Vector3 pixel) => new((new Vector2(pixel.X, pixel.Y) - PixelLow) / PixelSize, pixel.Z);

    public Ray RayThrough(Vector2 pixel)
    {
        var (from, to) = (ScreenToWorld(new(pixel, near)), ScreenToWorld(new(pixel, far)));
        return new(from, Maths.Near.Unit(to - from));
    }

    /// <summary>
    /// Draws into the camera's target before it returns, whether the camera is enabled or not. Without a window nothing is drawn.
    /// </summary>
    public void DrawNow()
    {
        if (target is null) throw new InvalidOperationException($"{this} draws on the screen, which is drawn with the frame.");
        Pipeline.DrawOutOfTurn(this);
    }

    protected override void Enabled() => Join();
    protected override void Disabled() => all.Remove(this);

    private void Join()
    {
        var at = all.Count;
        while (at > 0 && all[at - 1].order > order) at--;
        all.Insert(at, this);
    }
}

public readonly record struct Ray(Vector3 From, Vector3 Direction)
{
    public Vector3 At(float distance) => From + Direction * distance;
}
