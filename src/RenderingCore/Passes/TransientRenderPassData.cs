using Engine.ThreeD;

namespace RenderingCore.Passes;

/// <summary>The pictures that exist of a frame so far, or that one pass has made.</summary>
public struct TransientRenderPassData
{
    public RenderTarget? ResultColorBuffer { get; set; }
    public RenderTarget? ResultDepthBuffer { get; set; }

    /// <summary>The marks between which the outline runs.</summary>
    public RenderTarget? ResultAuxiliaryBuffer { get; set; }
    public RenderTarget? ResultShadowMap { get; set; }

    /// <summary>The picture without ghosts, while those are drawn apart.</summary>
    public RenderTarget? ResultAuxiliaryColorBuffer { get; set; }

    /// <summary>Takes over what the newer ones have.</summary>
    public void Merge(in TransientRenderPassData newData)
    {
        ResultColorBuffer = newData.ResultColorBuffer ?? ResultColorBuffer;
        ResultDepthBuffer = newData.ResultDepthBuffer ?? ResultDepthBuffer;
        ResultAuxiliaryBuffer = newData.ResultAuxiliaryBuffer ?? ResultAuxiliaryBuffer;
        ResultAuxiliaryColorBuffer = newData.ResultAuxiliaryColorBuffer ?? ResultAuxiliaryColorBuffer;
        ResultShadowMap = newData.ResultShadowMap ?? ResultShadowMap;
    }
}
