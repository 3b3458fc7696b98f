using Engine.Injection;
using Engine.Layout;
using Engine.Objects;
using Engine.ThreeD;

namespace App.UI.CanvasCamera;

/// <summary>For screens that place 3D views into the user interface.</summary>
public sealed record CanvasCameraContainer(Camera CanvasCamera, UiRect CanvasRect, Canvas UiRaycaster);

/// <summary>Stands on the app's canvas and says which camera sees it.</summary>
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
