using Engine.Objects;
using InstructionsPlatform.Steps;
using ModelToolkit.Rendering;

namespace InstructionsPlatform.Arrows;

/// <summary>Shows the lines that were added to a step by hand.</summary>
public sealed class AlignmentLinesManager(SceneObject root)
{
    private readonly LineController lines = new(root, "AlignmentLines");

    public void CreateAlignmentLines(BiStep step)
    {
        foreach (var model in step.MiscData?.Lines ?? [])
        {
            foreach (var (from, to) in model.Points.Zip(model.Points.Skip(1)))
                lines.AddLine<LineConfigureRenderer>(model,
                    new(from, to, from, to) { Size = model.Size, Color = model.Color, Style = model.Style, DepthAware = model.DepthAware },
                    model.DepthAware ? RenderConstants.LINE_LAYER : RenderConstants.TOP_LINE_LAYER);
            lines.Show(model);
        }
    }

    public void Cleanup() => lines.Clear();
}
