using Engine.Graphics;
using Engine.Pictures;
using Silk.NET.OpenGL;
using Texture = Engine.Pictures.Texture;

namespace Engine.ThreeD;

/// <summary>Small resources that all draws share, created at first use.</summary>
internal static unsafe class GpuState
{
    private static readonly Dictionary<(Wrap, Wrap, bool Smooth, bool Levels, bool Compares), GpuThing> samplers = [];
    private static GpuThing? white, empty;

    static GpuState() => StaticState.Cleared += Forget;

    /// <summary>A texture with a single white pixel, for shaders whose texture is not set.</summary>
    public static uint White => (white is { IsThere: true } ? white : white = MakeWhite()).Name;

    /// <summary>A vertex array without data, for shaders that calculate their own vertices.</summary>
    public static uint Empty =>
        (empty is { IsThere: true } ? empty : empty = Gpu.Keep(GpuKind.VertexArray, Gpu.Gl.CreateVertexArray())).Name;

    public static uint SamplerFor(AnyTexture? texture, bool compares)
    {
        var key = (texture?.WrapX ?? Wrap.Clamp, texture?.WrapY ?? Wrap.Clamp, texture?.IsSmooth ?? true,
            texture is Texture { HasLevels: true }, compares);
        if (samplers.TryGetValue(key, out var there) && there.IsThere) return there.Name;
        var gl = Gpu.Gl;
        var made = gl.CreateSampler();
        var (wrapX, wrapY, smooth, levels, _) = key;
        Set(SamplerParameterI.WrapS, (int)(wrapX == Wrap.Repeat ? GLEnum.Repeat : GLEnum.ClampToEdge));
        Set(SamplerParameterI.WrapT, (int)(wrapY == Wrap.Repeat ? GLEnum.Repeat : GLEnum.ClampToEdge));
        Set(SamplerParameterI.MagFilter, (int)(smooth ? GLEnum.Linear : GLEnum.Nearest));
        Set(SamplerParameterI.MinFilter, (int)(levels ? GLEnum.LinearMipmapLinear : smooth ? GLEnum.Linear : GLEnum.Nearest));
        if (compares)
        {
            Set(SamplerParameterI.CompareMode, (int)GLEnum.CompareRefToTexture);
            Set(SamplerParameterI.CompareFunc, (int)GLEnum.Lequal);
        }
        samplers[key] = Gpu.Keep(GpuKind.Sampler, made);
        return made;

        void Set(SamplerParameterI parameter, int value) => gl.SamplerParameter(made, parameter, value);
    }

    private static GpuThing MakeWhite()
    {
        var gl = Gpu.Gl;
        var made = gl.CreateTexture(TextureTarget.Texture2D);
        gl.TextureStorage2D(made, 1, SizedInternalFormat.Rgba8, 1, 1);
        var pixel = uint.MaxValue;
        gl.TextureSubImage2D(made, 0, 0, 0, 1, 1, PixelFormat.Rgba, PixelType.UnsignedByte, &pixel);
        return Gpu.Keep(GpuKind.Texture, made);
    }

    private static void Forget()
    {
        samplers.Clear();
        (white, empty) = (null, null);
    }
}
