using System.Numerics;
using Engine;
using Engine.Maths;
using Engine.Objects;
using Engine.ThreeD;
using InstructionsPlatform.Arrows;
using InstructionsPlatform.Steps;
using ModelToolkit.Rendering;
using RenderingCore.Quality;

namespace InstructionsPlatform.StepView;

/// <summary>Shows developers the boxes that determined the position of a step's camera, and the screen area that was used.</summary>
public sealed class PlatformCameraDebugTools : Component
{
    private const float Width = 0.05f, CornerSize = 0.2f;

    private static readonly (FittingType Type, Color Color)[] colors =
    [
        (FittingType.InBricks, new(0, 0.6f, 0)), (FittingType.SubBuilds, new(0, 0, 1)), (FittingType.Range, new(0.8f, 0.5f, 0)),
        (FittingType.Visible, new(0, 0.6f, 0.8f)), (FittingType.Actual, new(1, 0, 1)),
    ];

    private static readonly Color paddingColor1 = new(1, 0, 0), paddingColor2 = new(0, 0, 1), paddingColor3 = new(0, 1, 1);

    private readonly Material debugVisualizationMaterial = new(StepCameraArea.Shader);
    private StepCameraData? cameraData;
    private SceneObject? shown;

    /// <summary>The boxes to show.</summary>
    public FittingType FittingTypeVisualizationFilter { get; set; } = FittingType.Actual;

    public void SetCameraData(StepCameraData? data)
    {
        if (shown.Exists()) shown.Destroy();
        (shown, cameraData) = (null, data);
        if (data is null) return;
        shown = new("Fittings");
        foreach (var (type, color) in colors)
            if (FittingTypeVisualizationFilter.HasFlag(type)
                && (type == FittingType.Actual ? data.ActualFitting : data.GetFittingForType(type)) is { IsValid: true } fitting)
                Put(fitting, color);
    }

    public Material? GetDebugVisualizationMaterial() => cameraData is null ? null : debugVisualizationMaterial;

    /// <summary>Computes the frames around the visible box, the area beside the panels, and the padding in it.</summary>
    public void SetupPaddingVisualizationData()
    {
        if (cameraData is not { ActualFitting: { } fitting } data) return;
        var corners = fitting.Corners.Select(Get<Camera>()!.WorldToViewport).ToArray();
        var (width, height) = QualityManager.GetBaseScreenSize();
        Frame(1, paddingColor1, new(corners.Min(static at => at.X), corners.Min(static at => at.Y), corners.Max(static at => at.X),
            corners.Max(static at => at.Y)));
        Frame(2, paddingColor2, Within(data.Padding));
        Frame(3, paddingColor3, Within(data.Padding + data.PaddingExtra));

        void Frame(int number, Color color, Vector4 edges)
        {
            debugVisualizationMaterial.Set($"_Color{number}", color);
            debugVisualizationMaterial.Set($"_Rect{number}", edges);
        }

        Vector4 Within(Vector4 padding) => new(padding.X / width, padding.Y / height, 1 - padding.Z / width, 1 - padding.W / height);
    }

    protected override void Destroyed()
    {
        SetCameraData(null);
        debugVisualizationMaterial.Destroy();
    }

    /// <summary>
    /// Draws the box as one continuous line, which follows some edges twice, and a cube at each of its two given corners.
    /// </summary>
    private void Put(Fitting fitting, Color color)
    {
        var (low, high) = (fitting.Bounds.Min, fitting.Bounds.Max);
        Vector3 At(int corner) =>
            new((corner & 1) == 0 ? low.X : high.X, (corner & 2) == 0 ? low.Y : high.Y, (corner & 4) == 0 ? low.Z : high.Z);
        var material = new Material(ArrowShaders.Line);
        material.Set(Material.MainColor, color);
        Draw("Fitting", [.. new[] { 0, 1, 3, 2, 0, 4, 5, 1, 5, 7, 3, 7, 6, 2, 6, 4 }.Select(At)], Width);
        foreach (var corner in new[] { fitting.Min, fitting.Max })
            Draw("Corner", [corner - Vector3.UnitX * CornerSize / 2, corner + Vector3.UnitX * CornerSize / 2], CornerSize);

        void Draw(string name, Vector3[] points, float width) =>
            new SceneObject(name, shown) { Layer = RenderConstants.LINE_LAYER }.Add<LineView>(line =>
            {
                line.Points = points;
                line.Width = width;
                line.Material = material;
            });
    }
}

/// <summary>Draws three frames on the screen, each given by its left, bottom, right and top from 0 to 1.</summary>
[OutlivesRun("shaders are the same in every run")]
internal static class StepCameraArea
{
    public static Shader Shader { get; } = PlainShaders.OnScreen("Hidden/ZRP/StepCameraArea", """
        in vec2 vUv;
        uniform vec4 _Color1, _Color2, _Color3, _Rect1, _Rect2, _Rect3;
        out vec4 oColor;
        bool IsOnEdge(vec4 frame)
        {
            vec2 from = (vUv - frame.xy) * _ScreenSize.xy, to = (frame.zw - vUv) * _ScreenSize.xy;
            float inside = min(min(from.x, from.y), min(to.x, to.y));
            return inside >= 0.0 && inside < 2.0;
        }
        void main()
        {
            if (IsOnEdge(_Rect1)) oColor = _Color1;
            else if (IsOnEdge(_Rect3)) oColor = _Color3;
            else if (IsOnEdge(_Rect2)) oColor = _Color2;
            else discard;
        }
        """);
}
