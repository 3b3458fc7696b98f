using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Devices;
using Engine.Graphics;
using Engine.Pictures;
using Silk.NET.OpenGL;

namespace Engine.ThreeD;

/// <summary>
/// Draws into targets or onto the screen; called by pipelines while cameras draw. A null target stands for the screen, whose pixels are
/// counted as the device counts them, whatever the size of the window.
/// </summary>
public static unsafe class Painter
{
    private static GpuThing? matrices, picked;
    private static int matrixRoom;
    private static Vector2 pixelScale = Vector2.One;
    private static Vector4 area; // in physical pixels: x, y, width, height
    private static Material? copy;

    static Painter() => StaticState.Cleared += Forget;

    /// <summary>The screen's target while a frame is being drawn.</summary>
    internal static RenderTarget? Screen { get; set; }

    /// <summary>The size in pixels of the present target.</summary>
    public static Vector2 Size { get; private set; }

    /// <summary>Sets the targets for the next draws, over their whole size.</summary>
    public static void Into(RenderTarget? color, RenderTarget? depth = null, RenderTarget? second = null)
    {
        var gl = Gpu.Gl;
        var isScreen = color is null && depth is null;
        if (isScreen)
        {
            color = Screen ?? throw new InvalidOperationException("The screen is not being drawn.");
            depth = color.Depth;
        }
        gl.BindFramebuffer(FramebufferTarget.Framebuffer,
            GpuFrames.For(color?.GpuName ?? 0, second?.GpuName ?? 0, depth?.GpuName ?? 0));
        var shown = (color ?? depth)!;
        Size = isScreen ? Device.Pixels : shown.Size;
        pixelScale = shown.Size / Size;
        Area(Vector2.Zero, Size);
    }

    /// <summary>Limits drawing and clearing to an area, in pixels from the lower left corner.</summary>
    public static void Area(Vector2 low, Vector2 size)
    {
        var gl = Gpu.Gl;
        var (from, to) = (low * pixelScale, (low + size) * pixelScale);
        var (x, y) = ((int)MathF.Round(from.X), (int)MathF.Round(from.Y));
        var (wide, high) = ((uint)Math.Max(MathF.Round(to.X) - x, 0), (uint)Math.Max(MathF.Round(to.Y) - y, 0));
        area = new(x, y, wide, high);
        gl.Viewport(x, y, wide, high);
        gl.Scissor(x, y, wide, high);
        Material.Global.Set("_ScreenSize", new Vector4(size, 1 / MathF.Max(size.X, 1), 1 / MathF.Max(size.Y, 1)));
    }

    /// <summary>Limits drawing and clearing to a part of the present area, from 0 to 1, without changing the viewport.</summary>
    public static void Within(Vector2 low, Vector2 high)
    {
        var (from, to) = (Vector2.Clamp(low, Vector2.Zero, Vector2.One), Vector2.Clamp(high, Vector2.Zero, Vector2.One));
        var (x, y) = (MathF.Floor(from.X * area.Z), MathF.Floor(from.Y * area.W));
        var (right, top) = (MathF.Ceiling(to.X * area.Z), MathF.Ceiling(to.Y * area.W));
        Gpu.Gl.Scissor((int)(area.X + x), (int)(area.Y + y), (uint)MathF.Max(right - x, 0), (uint)MathF.Max(top - y, 0));
    }

    public static void Clear(Maths.Color? color, bool depth = true)
    {
        var gl = Gpu.Gl;
        gl.ColorMask(true, true, true, true);
        gl.DepthMask(true);
        if (color is { } c) gl.ClearColor(c.R * c.A, c.G * c.A, c.B * c.A, c.A);
        gl.ClearDepth(1.0);
        gl.Clear((color is null ? 0 : ClearBufferMask.ColorBufferBit) | (depth ? ClearBufferMask.DepthBufferBit : 0));
    }

    /// <summary>Sets the camera matrices for the next meshes.</summary>
    public static void See(in Matrix4x4 view, in Matrix4x4 projection)
    {
        Matrix4x4.Invert(view, out var back);
        var global = Material.Global;
        global.Set("_View", view);
        global.Set("_Projection", projection);
        global.Set("_ViewProjection", view * projection);
        global.Set("_EyePosition", new Vector4(back.Translation, projection.M44 == 0 ? 1 : 0));
    }

    /// <summary>Moves surfaces away from the viewer, for shadow maps.</summary>
    public static void DepthBias(float slope, float constant)
    {
        var gl = Gpu.Gl;
        if (slope == 0 && constant == 0) gl.Disable(EnableCap.PolygonOffsetFill);
        else gl.Enable(EnableCap.PolygonOffsetFill);
        gl.PolygonOffset(slope, constant);
    }

    public static void Draw(DrawList list)
    {
        if (list.Count == 0) return;
        Upload(list.Matrices);
        foreach (ref readonly var batch in list.Batches) Draw(batch.Mesh, batch.Part, batch.Material, batch.Pass, batch.First, batch.Count);
    }

    public static void Draw(Mesh mesh, Material material, in Matrix4x4 toWorld, string tag = PlainShaders.Tag, int part = 0)
    {
        if (material.Shader.Pass(tag) is not { } pass) return;
        Upload(new(in toWorld));
        Draw(mesh, part, material, pass, 0, 1);
    }

    /// <summary>
    /// Draws only some triangles of a mesh, in this order, each given by three vertex indices. The mesh's positions are world coordinates.
    /// </summary>
    public static void Draw(Mesh mesh, ReadOnlySpan<int> corners, Material material, string tag)
    {
        if (corners.IsEmpty || mesh.IsGone || material.Shader.Pass(tag) is not { } pass || !Use(material, pass)) return;
        var nowhere = Matrix4x4.Identity;
        Upload(new(in nowhere));
        var gl = Gpu.Gl;
        if (picked is not { IsThere: true }) picked = Gpu.Keep(GpuKind.Buffer, gl.CreateBuffer());
        fixed (int* start = corners) gl.NamedBufferData(picked.Name, (nuint)corners.Length * 4, start, GLEnum.StreamDraw);
        GpuMesh.Of(mesh).Draw(picked.Name, corners.Length, matrices!.Name);
    }

    /// <summary>Fills the target with the material; <paramref name="picture"/> becomes its main texture.</summary>
    public static void Cover(Material material, AnyTexture? picture = null, int pass = 0)
    {
        if (picture is not null) material.Set(Material.MainTexture, picture);
        var gl = Gpu.Gl;
        if (!Use(material, material.Shader.Passes[pass])) return;
        gl.BindVertexArray(GpuState.Empty);
        gl.DrawArrays(PrimitiveType.Triangles, 0, 3);
    }

    /// <summary>
    /// Draws over the present target while reading from it: the material's shader may read only the pixel that it writes.
    /// </summary>
    public static void Refine(Material material, RenderTarget itself)
    {
        Gpu.Gl.TextureBarrier();
        Cover(material, itself);
    }

    /// <summary>Copies a picture to a target, optionally through a material.</summary>
    public static void Copy(AnyTexture picture, RenderTarget? to, Material? material = null)
    {
        Into(to);
        Cover(material ?? (copy ??= new(PlainShaders.Copy)), picture);
    }

    /// <summary>Runs drawing calls at once, outside of the frame's own drawing. Without a window there are none.</summary>
    public static void OutOfTurn(Action draw)
    {
        if (!Gpu.IsThere) return;
        Gpu.Skia.Flush();
        Begin();
        try { draw(); }
        finally { End(); }
    }

    /// <summary>Resets the context's state, which other code may have changed.</summary>
    internal static void Begin()
    {
        var gl = Gpu.Gl;
        gl.Disable(EnableCap.StencilTest);
        gl.Disable(EnableCap.FramebufferSrgb);
        gl.Disable(EnableCap.Multisample);
        gl.Disable(EnableCap.PolygonOffsetFill);
        gl.Enable(EnableCap.ScissorTest);
        gl.FrontFace(FrontFaceDirection.CW);
    }

    /// <summary>Restores the state that Skia expects after it has been told of the change.</summary>
    internal static void End()
    {
        var gl = Gpu.Gl;
        gl.Disable(EnableCap.ScissorTest);
        gl.BindVertexArray(0);
        for (uint unit = 0; unit < 16; unit++) gl.BindSampler(unit, 0);
        Gpu.BackToSkia();
    }

    private static void Forget()
    {
        matrices = null;
        picked = null;
        matrixRoom = 0;
        pixelScale = Vector2.One;
        area = default;
        copy = null;
        Screen = null;
        Size = default;
    }

    private static void Upload(ReadOnlySpan<Matrix4x4> all)
    {
        var gl = Gpu.Gl;
        if (matrices is not { IsThere: true }) matrices = Gpu.Keep(GpuKind.Buffer, gl.CreateBuffer());
        // New memory is allocated each time, because the graphics card may still be reading the previous matrices.
        matrixRoom = Math.Max(matrixRoom, all.Length);
        gl.NamedBufferData(matrices.Name, (nuint)matrixRoom * 64, null, GLEnum.StreamDraw);
        fixed (byte* start = MemoryMarshal.AsBytes(all)) gl.NamedBufferSubData(matrices.Name, 0, (nuint)all.Length * 64, start);
    }

    private static void Draw(Mesh mesh, int part, Material material, ShaderPass pass, int first, int count)
    {
        if (mesh.IsGone || !Use(material, pass)) return;
        GpuMesh.Of(mesh).Draw(part, matrices!.Name, first, count);
    }

    private static bool Use(Material material, ShaderPass pass)
    {
        if (material.ProgramFor(pass) is not { } program) return false;
        program.Use(material);
        var gl = Gpu.Gl;
        Switch(EnableCap.Blend, pass.Blend != Blend.None);
        // Opacity is accumulated separately from colour, so that transparent objects on an empty ground can later be drawn over a
        // background.
        switch (pass.Blend)
        {
            case Blend.Alpha:
                gl.BlendFuncSeparate(BlendingFactor.SrcAlpha, BlendingFactor.OneMinusSrcAlpha, BlendingFactor.One,
                    BlendingFactor.OneMinusSrcAlpha); break;
            case Blend.Add:
                gl.BlendFuncSeparate(BlendingFactor.SrcAlpha, BlendingFactor.One, BlendingFactor.Zero, BlendingFactor.One); break;
            case Blend.OnlyOpacity:
                gl.BlendFuncSeparate(BlendingFactor.Zero, BlendingFactor.One, BlendingFactor.One, BlendingFactor.Zero); break;
            case Blend.Multiply:
                gl.BlendFuncSeparate(BlendingFactor.DstColor, BlendingFactor.Zero, BlendingFactor.Zero, BlendingFactor.One); break;
        }
        gl.BlendEquation(BlendEquationModeEXT.FuncAdd);
        Switch(EnableCap.CullFace, pass.Cull != Cull.None);
        gl.CullFace(pass.Cull == Cull.Front ? TriangleFace.Front : TriangleFace.Back);
        var depthTest = material.DepthTest ?? pass.DepthTest;
        Switch(EnableCap.DepthTest, depthTest != DepthTest.Always || pass.WritesDepth);
        gl.DepthFunc(depthTest switch
        {
            DepthTest.Less => DepthFunction.Less,
            DepthTest.Equal => DepthFunction.Equal,
            DepthTest.Greater => DepthFunction.Greater,
            DepthTest.Always => DepthFunction.Always,
            _ => DepthFunction.Lequal,
        });
        gl.DepthMask(pass.WritesDepth);
        gl.ColorMask(pass.WritesColor, pass.WritesColor, pass.WritesColor, pass.WritesColor);
        return true;

        void Switch(EnableCap what, bool on)
        {
            if (on) gl.Enable(what);
            else gl.Disable(what);
        }
    }
}
