using System.Numerics;
using Engine;
using Engine.Controls;
using Engine.Input;
using Engine.Maths;
using Engine.Objects;
using Engine.Time;

namespace DeviceSdk.Dialogs;

/// <summary>
/// Catches touches outside a dialog. A click on it, or the Return key, runs its action; not in the first frames, which
/// still belong to the click that opened the dialog.
/// </summary>
[Template]
public sealed class InputBlocker : Component, ITakesPresses, ITakesClicks
{
    private const int InputDelay = 2;
    private const float Overlap = 10;

    private Action? onClickCallback;
    private bool destroyAfterCallback;
    private bool followLifetime;
    private SceneObject? toBlockFor;
    private long instantiationFrame;

    public void Initialize(Action? callback, SceneObject? toBlockFor, bool destroyAfterCallback, bool attachToRoot)
    {
        onClickCallback += callback;
        (this.toBlockFor, this.destroyAfterCallback, followLifetime) = (toBlockFor, destroyAfterCallback, toBlockFor.Exists());
        if (toBlockFor is null) return;
        var parent = toBlockFor;
        while (attachToRoot && parent.Parent is { } above) parent = above;
        Object.MoveUnder(parent);
        Object.ChildIndex = 0;
        Place.LocalScale = Vector3.One;
        Rect.Fill(-Overlap, -Overlap, -Overlap, 0);
    }

    void ITakesPresses.Pressed(Pointer pointer) { }
    void ITakesPresses.Released(Pointer pointer) { }
    void ITakesClicks.Clicked(Pointer pointer) => Click();

    protected override void Created() => instantiationFrame = Clock.Frame;

    protected override void EachFrame()
    {
        if (followLifetime && !toBlockFor.Exists()) Object.Destroy();
        else if (Keys.WentDown(Key.Enter)) Click();
    }

    private void Click()
    {
        if (Clock.Frame < instantiationFrame + InputDelay) return;
        onClickCallback?.Invoke();
        if (destroyAfterCallback) Object.Destroy();
    }

    private static InputBlocker Make()
    {
        var made = SceneObject.NewUi("InputBlocker");
        made.Add<Shape>(shape => shape.Tint = Color.Clear);
        return made.Add<InputBlocker>();
    }
}
