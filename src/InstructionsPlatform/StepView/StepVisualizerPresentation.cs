using Engine;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;
using Engine.ThreeD;
using InstructionsPlatform.Agents;
using InstructionsPlatform.StepView.Fingers;
using ModelToolkit.Model;
using ModelToolkit.Rendering;

namespace InstructionsPlatform.StepView;

/// <summary>Contains the step's camera and the surface for gestures in front of it, and shows and hides bricks.</summary>
public sealed partial class StepVisualizerPresentation : Presentation
{
    private Texture? colorBackground;

    public event Action<GestureInputData>? TouchEvent;

    [field: Designed] internal GestureInputField GestureInputField { get; set; } = null!;
    internal PlatformMainCamera Camera { get; private set; } = null!;
    internal CameraPositioningBehaviour Positioning { get; private set; } = null!;
    internal ODRController OdrController { get; private set; } = null!;

    public override void EnableInput() => SetInput(true);
    public override void DisableInput() => SetInput(false);

    /// <summary>Prepares the camera for all bricks that will ever be shown.</summary>
    public void SetupCamera(IReadOnlyCollection<SceneBrick> bricks)
    {
        allBricks = bricks;
        OdrController.HighRefreshRateManager = HighRefreshRateManager;
        Camera.PrepareOutline(bricks);
    }

    public void ApplyCustomization(Sprite? sprite) => Camera.BackgroundTexture = sprite?.Texture;

    public void ApplyCustomization(Color color)
    {
        var before = colorBackground;
        colorBackground = new(1, 1) { [0, 0] = color };
        Camera.BackgroundTexture = colorBackground;
        before?.Dispose();
    }

    protected override void Created()
    {
        var eye = new SceneObject("Step camera");
        eye.Add<Camera>();
        Camera = eye.Add<PlatformMainCamera>();
        Camera.MainLight = new SceneObject("Main light", eye).Add<Light>(static light => light.Shadows = new(1));
        Camera.MainLight.Place.LocalAngles = new(RenderConstants.PERSPECTIVE_MAIN_LIGHT_ROTATION, 40, 0);
        OdrController = eye.Add<ODRController>();
        Positioning = eye.Add<CameraPositioningBehaviour>();
        GestureInputField.TouchEvent += input => TouchEvent?.Invoke(input);
    }

    protected override void Enabled()
    {
        base.Enabled();
        Camera.Object.Active = true;
    }

    protected override void Disabled()
    {
        if (Camera.Exists()) Camera.Object.Active = false;
    }

    protected override void InternalOnDestroy()
    {
        EndEffects();
        if (Camera.Exists()) Camera.Object.Destroy();
        colorBackground?.Dispose();
    }

    protected override DebugRequestResponse? OnHandleDebugRequest(DebugRequest request) =>
        request is DebugRequestIsOdrActive ? new DebugRequestResponse<bool>(OdrController.IsODRActive) : null;

    private void EndEffects()
    {
        Fade.Finish();
        SilhouetteFade.Finish();
        BrickAnimations.Finish();
        ForgetStickers();
        Shadows.Stop();
        ResetDarkenAnimation(); // the light is shared by all scenes
    }

    private void SetInput(bool on)
    {
        if (on) base.EnableInput();
        else base.DisableInput();
        GestureInputField.Object.Active = on;
    }
}

[Template(Label = PresentationFactory.DefaultPresentationDirectory)]
internal static class StepVisualizerTemplate
{
    public static StepVisualizerPresentation Make()
    {
        var root = SceneObject.NewUi("StepVisualizer");
        root.Rect.Fill();
        root.Add<Canvas>();
        var field = new SceneObject("Gestures", root).Add<GestureInputField>();
        field.Rect.Fill();
        return root.Add<StepVisualizerPresentation>(one => one.GestureInputField = field);
    }
}
