using Engine.ThreeD;

namespace RenderingCore.FrameData;

/// <summary>The targets that a frame's passes have drawn so far, or that a single pass returns.</summary>
public struct TransientRenderPassData
{
    public RenderTarget? ResultColorBuffer { get; set; }
    public RenderTarget? ResultDepthBuffer { get; set; }

    /// <summary>The marks of the bricks; the outline runs between different marks.</summary>
    public RenderTarget? ResultAuxiliaryBuffer { get; set; }
    public RenderTarget? ResultShadowMap { get; set; }

    /// <summary>The picture without ghosts, while those are drawn separately.</summary>
    public RenderTarget? ResultAuxiliaryColorBuffer { get; set; }

    /// <summary>Takes over all targets that are set in <paramref name="newData"/>.</summary>
    public void Merge(in TransientRenderPassData newData)
    {
        ResultColorBuffer = newData.ResultColorBuffer ?? ResultColorBuffer;
        ResultDepthBuffer = newData.ResultDepthBuffer ?? ResultDepthBuffer;
        ResultAuxiliaryBuffer = newData.ResultAuxiliaryBuffer ?? ResultAuxiliaryBuffer;
        ResultAuxiliaryColorBuffer = newData.ResultAuxiliaryColorBuffer ?? ResultAuxiliaryColorBuffer;
        ResultShadowMap = newData.ResultShadowMap ?? ResultShadowMap;
    }
}
