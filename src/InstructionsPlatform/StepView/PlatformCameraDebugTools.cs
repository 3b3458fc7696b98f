using System.Numerics;
using Engine;
using Engine.Maths;
using Engine.Objects;
using Engine.ThreeD;
using InstructionsPlatform.Arrows;
using InstructionsPlatform.StepCameras;
using ModelToolkit.Rendering;

namespace InstructionsPlatform.StepView;

/// <summary>Shows developers the boxes by which a step's camera was placed.</summary>
public sealed class PlatformCameraDebugTools : Component
{
    private const float Width = 0.05f;

    private static readonly (FittingType Type, Color Color)[] colors =
    [
        (FittingType.InBricks, new(0, 0.6f, 0)), (FittingType.SubBuilds, new(0, 0, 1)), (FittingType.Range, new(0.8f, 0.5f, 0)),
        (FittingType.Visible, new(0, 0.6f, 0.8f)), (FittingType.Actual, new(1, 0, 1)),
    ];

    private SceneObject? shown;

    /// <summary>Which of them.</summary>
    public FittingType FittingTypeVisualizationFilter { get; set; } = FittingType.Actual;

    public void SetCameraData(StepCameraData? data)
    {
        if (shown.Exists()) shown.Destroy();
        shown = null;
        if (data is null) return;
        shown = new("Fittings");
        foreach (var (type, color) in colors)
            if (FittingTypeVisualizationFilter.HasFlag(type) && (type == FittingType.Actual ? data.ActualFitting : data.GetFittingForType(type)) is { IsValid: true } fitting) Put(fitting, color);
    }

    protected override void Destroyed() => SetCameraData(null);

    /// <summary>In one line, which goes along some edges twice.</summary>
    private void Put(Fitting fitting, Color color)
    {
        var (low, high) = (fitting.Bounds.Min, fitting.Bounds.Max);
        Vector3 At(int corner) => new((corner & 1) == 0 ? low.X : high.X, (corner & 2) == 0 ? low.Y : high.Y, (corner & 4) == 0 ? low.Z : high.Z);
        var material = new Material(ArrowShaders.Line);
        material.Set(Material.MainColor, color);
        new SceneObject("Fitting", shown) { Layer = RenderConstants.LINE_LAYER }
            .Add<LineView>(line => (line.Points, line.Width, line.Material) = ([.. new[] { 0, 1, 3, 2, 0, 4, 5, 1, 5, 7, 3, 7, 6, 2, 6, 4 }.Select(At)], Width, material));
    }
}
