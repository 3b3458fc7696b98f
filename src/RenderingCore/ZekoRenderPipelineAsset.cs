using RenderingCore.Settings;

namespace RenderingCore;

/// <summary>Holds the settings with which the program creates its pipeline.</summary>
public sealed class ZekoRenderPipelineAsset
{
    public PipelineSettings Settings
    {
        get;
        set
        {
            field = value;
            value.OnValidate();
        }
    } = new();

    public ZekoRenderPipeline CreatePipeline() => new(this);
}
