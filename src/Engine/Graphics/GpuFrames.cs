using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>The framebuffers through which textures are drawn into, one for each combination of them.</summary>
internal static unsafe class GpuFrames
{
    private static readonly Dictionary<(uint, uint, uint), GpuThing> all = [];

    static GpuFrames() => StaticState.Cleared += all.Clear;

    /// <summary>Returns the framebuffer of up to two colour textures and a depth texture, each given by its name or 0.</summary>
    public static uint For(uint color, uint second, uint depth)
    {
        if (all.TryGetValue((color, second, depth), out var kept)) return kept.Name;
        var gl = Gpu.Gl;
        var frame = gl.CreateFramebuffer();
        all[(color, second, depth)] = Gpu.Keep(GpuKind.Frame, frame);
        if (color != 0) gl.NamedFramebufferTexture(frame, FramebufferAttachment.ColorAttachment0, color, 0);
        if (second != 0) gl.NamedFramebufferTexture(frame, FramebufferAttachment.ColorAttachment1, second, 0);
        if (depth != 0) gl.NamedFramebufferTexture(frame, FramebufferAttachment.DepthAttachment, depth, 0);
        ReadOnlySpan<ColorBuffer> both = [ColorBuffer.ColorAttachment0, ColorBuffer.ColorAttachment1];
        fixed (ColorBuffer* start = both) gl.NamedFramebufferDrawBuffers(frame, color == 0 ? 0u : second == 0 ? 1u : 2u, start);
        return frame;
    }

    /// <summary>Drops the framebuffers of a texture before its name is reused for another one.</summary>
    public static void Forget(uint texture)
    {
        foreach (var (key, frame) in all)
        {
            if (key.Item1 != texture && key.Item2 != texture && key.Item3 != texture) continue;
            all.Remove(key);
            frame.Dispose();
        }
    }
}
