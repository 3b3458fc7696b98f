using Engine.Injection;
using Engine.Layout;
using Engine.Objects;
using Engine.ThreeD;

namespace App.UI.CanvasCamera;

/// <summary>The app's canvas and its camera, for screens that place 3D views into the user interface.</summary>
public sealed record CanvasCameraContainer(Camera CanvasCamera, UiRect CanvasRect, Canvas UiRaycaster);

/// <summary>Sits on the app's canvas and names the camera that draws it.</summary>
public sealed class CanvasCameraSource : Component
{
    [field: Designed] public Camera CanvasCamera { get; set; } = null!;

    internal CanvasCameraContainer Container => new(CanvasCamera, Rect, Get<Canvas>()!);
}

internal sealed class CanvasCameraInstaller : Installer
{
    public override void InstallBindings() => Bind<CanvasCameraContainer>().From(_ =>
        Scenes.FindAny<CanvasCameraSource>(Inactive.Include)?.Container ?? throw new InvalidOperationException("No canvas has a camera."));
}
