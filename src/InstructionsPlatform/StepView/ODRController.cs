using System.Numerics;
using Engine.Maths;
using Engine.Objects;
using Engine.ThreeD;
using Engine.Time;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Settings;
using ModelToolkit.Rendering;
using RenderingCore.Cameras;
using RenderingCore.Settings;

namespace InstructionsPlatform.StepView;

/// <summary>
/// Reuses the step's picture while nothing in it changes, and has it drawn again in the same frame in which something does. It
/// checks for changes when all positions of the frame are final.
/// </summary>
public sealed class ODRController : Component
{
    /// <summary>The number of frames without a change after which the picture is reused.</summary>
    public const int MaxGraceFrames = 30;

    private static readonly int unseen = Layers.Mask(RenderConstants.INVISIBLE_LAYER, RenderConstants.EOP_LAYER,
        RenderConstants.EOP_TRANSPARENT_LAYER,
        RenderConstants.SNAPSHOT_LAYER, RenderConstants.SNAPSHOT_TRANSPARENT_LAYER, Layers.Ui);

    private Sight last;
    private int graceFrameCounter, stillFrames;
    private bool? isResting;

    /// <summary>Called with true when nothing on the screen moves any more, and with false when something moves again.</summary>
    public Action<bool>? OnOdrActive { get; set; }

    /// <summary>Called in each frame in which the view is checked.</summary>
    public Action? Checked { get; set; }
    public HighRefreshRateManager? HighRefreshRateManager { get; set; }
    public DebugSettingsController? DebugSettings { get; set; }

    /// <summary>Whether the picture is drawn in every frame.</summary>
    public bool IsODRActive { get; private set; }

    private ZRPCamera Camera => field ??= Get<ZRPCamera>()!;

    protected override void Created() => Own(Loop.Every(Phase.BeforeDraw, Watch));

    private void Watch()
    {
        if (!IsActiveAndOn) return;
        var isAskedFor = DebugSettings is { DataModel.disableOdr: true }
            || HighRefreshRateManager is { } rates && rates.NeedsHighRefreshRate(HighRefreshRateType.ThreeDimensional);
        var isFlatMoving = HighRefreshRateManager?.NeedsHighRefreshRate(HighRefreshRateType.TwoDimensional) ?? false;
        var now = See();
        var isMoving = isAskedFor || now != last;
        // The plain picture is never reused; as long as nothing moves, the screen is not drawn at all.
        graceFrameCounter = isMoving || Camera.CameraType == ZRPCameraType.SimpleBypassCamera
            ? 0
            : Math.Min(graceFrameCounter + 1, MaxGraceFrames);
        last = now;
        if (isMoving) Redraw.Ask();
        IsODRActive = graceFrameCounter < MaxGraceFrames;
        Camera.RenderMode = IsODRActive ? ZRPCameraRenderMode.Generate : ZRPCameraRenderMode.Reuse;
        // Refining the picture takes time, which would slow down panels that are moving.
        stillFrames = isMoving ? 0 : isFlatMoving ? Math.Max(stillFrames, 1) : Math.Min(stillFrames + 1, MaxGraceFrames);
        Camera.StillFrames = stillFrames;

        var rests = !isFlatMoving && !IsODRActive;
        if (rests != isResting)
        {
            isResting = rests;
            OnOdrActive?.Invoke(rests);
        }
        Checked?.Invoke();
    }

    private Sight See()
    {
        var camera = Camera.LocalCamera;
        // The content is compared only if a redraw was requested; otherwise it cannot have changed.
        var content = Redraw.IsAsked ? Content() : last.Content;
        return new(camera.Place.Position, camera.Place.Rotation, camera.Projection, camera.PixelSize, Camera.Look,
            Light.Ambient, Light.AmbientStrength, content);
    }

    /// <summary>A hash of everything that the camera can see: the objects with their positions, meshes and materials.</summary>
    private long Content()
    {
        var content = 0L;
        foreach (var light in Light.All) content = Mix(content, (long)light.Version << 32 ^ light.Place.Version);
        foreach (var view in MeshView.All)
        {
            var layer = view.Object.Layer;
            if ((unseen & 1 << layer) != 0) continue;
            content = Mix(content, (long)view.Object.Id << 32 ^ (long)layer << 24 ^ view.Place.Version);
            content = Mix(content, view.Mesh?.Version ?? 0);
            foreach (var material in view.Materials)
                content = Mix(content, material is null ? 0 : (long)material.GetHashCode() << 32 ^ material.Version);
        }
        return content;

        static long Mix(long all, long one) => (all ^ one) * 0x100000001B3 ^ all >>> 29;
    }

    private readonly record struct Sight(Vector3 Position, Quaternion Rotation, Matrix4x4 Projection, Vector2 PixelSize, int Look,
        Color Ambient, float AmbientStrength, long Content);
}
