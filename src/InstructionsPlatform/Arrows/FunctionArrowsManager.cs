using Engine.Objects;
using Engine.ThreeD;
using InstructionsLibrary.Instructions;
using ModelToolkit.Materials;
using ModelToolkit.Rendering;

namespace InstructionsPlatform.Arrows;

/// <summary>Shows arrows for the movements of what the step has built.</summary>
public sealed class FunctionArrowsManager(SceneObject root)
{
    private readonly SceneObject arrows = new("FunctionArrows", root);

    public void CreateFunctionArrows(IEnumerable<FunctionArrow> functionArrows)
    {
        foreach (var arrow in functionArrows)
        {
            var made = new SceneObject(arrow.GetType().Name) { Layer = RenderConstants.LINE_LAYER.GetMask() };
            made.Add<ArrowView>(view => view.Show(arrow));
            made.Place.Rotation = arrow.Transformation.Rotation.PlovoValue;
            made.Place.Position = arrow.Transformation.Position.PlovoValue;
            made.MoveUnderInPlace(arrows);
        }
    }

    public void DestroyFunctionArrows()
    {
        while (arrows.ChildCount > 0) arrows.Children[^1].DestroyNow(); // the camera may leap to the next step within this frame
    }

    public void Cleanup() => arrows.Destroy();

    /// <summary>The shader's number for the tips of the arrow.</summary>
    internal static int GetArrowMode(FunctionArrow arrow) =>
        arrow.TailTip != FunctionArrow.TipStyle.Pointed ? 0 : arrow.HeadTip == FunctionArrow.TipStyle.Pointed ? 2 : 1;

    /// <summary>The object of one arrow, which owns its mesh and its material.</summary>
    private sealed class ArrowView : Component
    {
        private readonly Material material = new(ArrowShaders.FunctionArrow);
        private Mesh? mesh;

        public void Show(FunctionArrow arrow)
        {
            mesh = FunctionArrowMesh.Create(arrow);
            material.SetMainColor(ArrowColors.Of(arrow.ColorId));
            material.Set("_Length", FunctionArrowMesh.LengthOf(arrow));
            material.Set("_Width", arrow.WidthScale * FunctionArrowMesh.TipLength);
            material.Set("_Mode", (float)GetArrowMode(arrow));
            Object.Add<MeshView>(view => (view.Mesh, view.Material, view.CastsShadows) = (mesh, material, false));
        }

        protected override void Destroyed()
        {
            mesh?.Dispose();
            material.Destroy();
        }
    }
}
