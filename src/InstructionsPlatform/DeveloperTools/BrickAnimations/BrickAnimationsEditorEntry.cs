using System.Globalization;
using Engine.Controls;
using Engine.Input;
using Engine.Objects;
using Engine.ThreeD;
using InstructionsPlatform.Steps;

namespace InstructionsPlatform.DeveloperTools.BrickAnimations;

/// <summary>The row of one brick, with its number in the order, its picture, and its direction.</summary>
internal sealed class BrickAnimationsEditorEntry : Component
{
    private const string Grip = "M10 16 H38 M10 24 H38 M10 32 H38";

    private BrickAnimationsEditorPresentation editor = null!;
    private RenderTarget picture = null!;
    private SceneBrickAnimationData animation = null!;
    private Label distance = null!;
    private int index;

    public void Setup(BrickAnimationsEditorPresentation editor, RenderTarget picture, int index, SceneBrickAnimationData animation)
    {
        this.editor = editor;
        this.picture = picture;
        this.index = index;
        this.animation = animation;
    }

    protected override void Created()
    {
        var handle = Object.Put<Shape>("Handle", static shape => shape.Tint = Engine.Maths.Color.Clear).At(0, 0, 64, 64);
        handle.Object.Put<LineIcon>("Grip", static icon => (icon.Path, icon.Width) = (Grip, 5)).At(10, 22, 20, 20);
        handle.Object.PutLine("Index", index.ToString(CultureInfo.InvariantCulture), 700, 16).At(38, 20, 24, 24);
        handle.Object.Add<IndexSelectorEntry>(one => (one.Row, one.Released) = (Rect, editor.IndexButtonReleased));
        Object.Put<TexturePicture>("Picture", shown => shown.Texture = picture).At(66, 8, 48, 48);
        BrickAnimationsEditorPresentation.PutDirection(Object, animation.AnimationDirection, () => editor.OpenDirectionSelector(index))
            .At(128, 14, 84, 36);
        distance = Object.PutLine("Distance", "", align: TextAlign.Right).At(216, 20, 44, 24);
        ShowDistance(animation.Distance);
    }

    public void ShowDistance(float units) => distance.Text = units.ToString("0.0", CultureInfo.InvariantCulture);
}

/// <summary>The handle that moves its row up and down.</summary>
internal sealed class IndexSelectorEntry : Component, ITakesDrags
{
    public UiRect Row { get; set; } = null!;
    public Action? Released { get; set; }

    // Draws the row in front of the others.
    void ITakesDrags.DragBegan(Pointer pointer) => Row.Object.ChildIndex = Row.Object.Parent!.ChildCount - 1;

    void ITakesDrags.Dragged(Pointer pointer) => Row.Position = Row.Position with { Y = pointer.Position.Y };
    void ITakesDrags.DragEnded(Pointer pointer) => Released?.Invoke();
}
