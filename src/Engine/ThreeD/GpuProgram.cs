using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Graphics;
using Silk.NET.OpenGL;

namespace Engine.ThreeD;

/// <summary>A compiled shader pass. It reads all uniforms that its sources declare from the material and the global values.</summary>
internal sealed unsafe class GpuProgram
{
    private readonly record struct Uniform(string Name, int Location, UniformType Type, int Count, int Unit);

    private readonly GL gl;
    private readonly GpuThing kept;
    private readonly uint program;
    private readonly List<Uniform> uniforms = [];
    private (Material? Material, int Own, int Global) last;

    private GpuProgram(GL gl, uint program)
    {
        (this.gl, this.program, kept) = (gl, program, Gpu.Keep(GpuKind.Program, program));
        gl.GetProgram(program, ProgramPropertyARB.ActiveUniforms, out var count);
        var unit = 0;
        for (uint i = 0; i < count; i++)
        {
            var name = gl.GetActiveUniform(program, i, out var size, out UniformType type);
            var location = gl.GetUniformLocation(program, name);
            var isTexture = type is UniformType.Sampler2D or UniformType.Sampler2DShadow;
            if (isTexture) gl.ProgramUniform1(program, location, unit);
            uniforms.Add(new(name.Replace("[0]", ""), location, type, size, isTexture ? unit++ : 0));
        }
    }

    /// <summary>Whether the program's context still exists; it is lost with the window.</summary>
    public bool IsUsable => kept.IsThere;

    public static GpuProgram? Of(ShaderPass pass, Keywords own, Keywords global)
    {
        var wanted = own.On.Concat(global.On)
            .Where(word => pass.Vertex.Contains(word, StringComparison.Ordinal) || pass.Fragment.Contains(word, StringComparison.Ordinal))
            .Distinct().Order(StringComparer.Ordinal);
        var key = string.Join(' ', wanted);
        if (pass.Programs.TryGetValue(key, out var there) && there is null or { IsUsable: true }) return there;
        var definitions = string.Concat(key.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(word => $"#define {word} 1\n"));
        return pass.Programs[key] = Compile(pass, definitions);
    }

    /// <summary>Activates the program for the next draws, with the values of this material.</summary>
    public void Use(Material material)
    {
        gl.UseProgram(program);
        var now = (material, material.Version, Material.Global.Version);
        var isNew = now != last;
        last = now;
        foreach (var uniform in uniforms)
        {
            if (uniform.Type is UniformType.Sampler2D or UniformType.Sampler2DShadow) Bind(uniform, material);
            else if (isNew) Send(uniform, material);
        }
    }

    private static GpuProgram? Compile(ShaderPass pass, string definitions)
    {
        var gl = Gpu.Gl;
        var head = "#version 450 core\n" + definitions + ShaderLibrary.Common + "\n";
        var vertex = Part(ShaderType.VertexShader, head + ShaderLibrary.Vertex + "\n#line 1\n" + pass.Vertex);
        var fragment = Part(ShaderType.FragmentShader, head + "#line 1\n" + pass.Fragment);
        var program = gl.CreateProgram();
        gl.AttachShader(program, vertex);
        gl.AttachShader(program, fragment);
        gl.LinkProgram(program);
        gl.DeleteShader(vertex);
        gl.DeleteShader(fragment);
        gl.GetProgram(program, ProgramPropertyARB.LinkStatus, out var linked);
        if (linked != 0) return new(gl, program);
        EngineLog.Error($"The shader pass \"{pass.Tag}\" does not compile: {gl.GetProgramInfoLog(program)}");
        gl.DeleteProgram(program);
        return null;

        uint Part(ShaderType type, string source)
        {
            var shader = gl.CreateShader(type);
            gl.ShaderSource(shader, source);
            gl.CompileShader(shader);
            gl.GetShader(shader, ShaderParameterName.CompileStatus, out var compiled);
            if (compiled == 0) EngineLog.Error($"{type} of \"{pass.Tag}\": {gl.GetShaderInfoLog(shader)}");
            return shader;
        }
    }

    private void Bind(in Uniform uniform, Material material)
    {
        var texture = material.Texture(uniform.Name) ?? Material.Global.Texture(uniform.Name);
        gl.BindTextureUnit((uint)uniform.Unit, texture is { IsGone: false } ? texture.GpuName : GpuState.White);
        gl.BindSampler((uint)uniform.Unit, GpuState.SamplerFor(texture, uniform.Type == UniformType.Sampler2DShadow));
    }

    private void Send(in Uniform uniform, Material material)
    {
        var (name, at, count) = (uniform.Name, uniform.Location, (uint)uniform.Count);
        var values = material.Has(name) ? material : Material.Global;
        if (uniform.Count > 1 || values.Lists.ContainsKey(name))
        {
            if (!values.Lists.TryGetValue(name, out var list) || list.Length == 0) return;
            fixed (byte* start = &MemoryMarshal.GetArrayDataReference(list))
            {
                var numbers = (float*)start;
                count = Math.Min(count, (uint)list.Length);
                switch (uniform.Type)
                {
                    case UniformType.Float when list is float[]: gl.ProgramUniform1(program, at, count, numbers); break;
                    case UniformType.FloatVec4 when list is Vector4[]: gl.ProgramUniform4(program, at, count, numbers); break;
                    case UniformType.FloatMat4 when list is Matrix4x4[]:
                        gl.ProgramUniformMatrix4(program, at, count, false, numbers); break;
                }
            }
            return;
        }
        var value = values.Vector(name);
        switch (uniform.Type)
        {
            case UniformType.Float: gl.ProgramUniform1(program, at, value.X); break;
            case UniformType.FloatVec2: gl.ProgramUniform2(program, at, value.X, value.Y); break;
            case UniformType.FloatVec3: gl.ProgramUniform3(program, at, value.X, value.Y, value.Z); break;
            case UniformType.FloatVec4: gl.ProgramUniform4(program, at, value.X, value.Y, value.Z, value.W); break;
            case UniformType.Int or UniformType.Bool: gl.ProgramUniform1(program, at, (int)MathF.Round(value.X)); break;
            case UniformType.FloatMat4:
                var matrix = values.Matrix(name);
                gl.ProgramUniformMatrix4(program, at, 1, false, (float*)&matrix);
                break;
        }
    }
}
