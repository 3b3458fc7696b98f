using Engine.Devices;
using Engine.Pictures;
using Silk.NET.OpenGL;
using Texture = Engine.Pictures.Texture;

namespace Engine.ThreeD;

/// <summary>Small things that all draws share, made once for each context.</summary>
internal static unsafe class GpuState
{
    private static GL? owner;
    private static uint white, empty;
    private static readonly Dictionary<(Wrap, Wrap, bool Smooth, bool Levels, bool Compares), uint> samplers = [];

    /// <summary>One white pixel, for shaders that get no texture.</summary>
    public static uint White
    {
        get
        {
            Refresh();
            return white;
        }
    }

    /// <summary>An array without numbers, for shaders that make up their own corners.</summary>
    public static uint Empty
    {
        get
        {
            Refresh();
            return empty;
        }
    }

    public static uint SamplerFor(AnyTexture? texture, bool compares)
    {
        Refresh();
        var key = (texture?.WrapX ?? Wrap.Clamp, texture?.WrapY ?? Wrap.Clamp, texture?.IsSmooth ?? true, texture is Texture { HasLevels: true }, compares);
        if (samplers.TryGetValue(key, out var there)) return there;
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
        return samplers[key] = made;

        void Set(SamplerParameterI parameter, int value) => gl.SamplerParameter(made, parameter, value);
    }

    private static void Refresh()
    {
        var gl = Gpu.Gl;
        if (owner == gl) return;
        owner = gl;
        samplers.Clear();
        empty = gl.CreateVertexArray();
        white = gl.CreateTexture(TextureTarget.Texture2D);
        gl.TextureStorage2D(white, 1, SizedInternalFormat.Rgba8, 1, 1);
        var pixel = uint.MaxValue;
        gl.TextureSubImage2D(white, 0, 0, 0, 1, 1, PixelFormat.Rgba, PixelType.UnsignedByte, &pixel);
    }
}
