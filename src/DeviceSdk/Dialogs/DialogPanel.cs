using System.Numerics;
using Engine.Controls;
using Engine.Objects;

namespace DeviceSdk.Dialogs;

/// <summary>Holds one dialog.</summary>
[Template]
public sealed class DialogPanel : Component
{
    private Shape? background;

    public void OpenDialog(bool showBackground)
    {
        Rect.AnchoredPosition = Vector3.Zero;
        if (background is not null) background.On = showBackground;
    }

    public void CloseDialog() => Object.Destroy();

    private static DialogPanel Make()
    {
        var made = SceneObject.NewUi("DialogPanel");
        var background = made.Add<Shape>(shape => (shape.Corners, shape.Shadow) = (32, 8));
        return made.Add<DialogPanel>(panel => panel.background = background);
    }
}
