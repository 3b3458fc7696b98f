using System.Runtime.InteropServices;
using Engine.Graphics;
using Silk.NET.OpenGL;

namespace Engine.ThreeD;

/// <summary>A mesh's copy on the graphics card. Shaders find its vertex data at fixed attribute locations.</summary>
internal sealed unsafe class GpuMesh : IDisposable
{
    /// <summary>The first of the four attribute locations for the matrix of each instance.</summary>
    public const uint InstancePlace = 8;
    private const uint InstanceBinding = 8;

    private readonly GL gl = Gpu.Gl;
    private readonly GpuThing kept;
    private readonly uint array, order;
    private readonly int version;
    private readonly (int First, int Count)[] parts;

    private GpuMesh(Mesh mesh)
    {
        version = mesh.Version;
        array = gl.CreateVertexArray();
        kept = Gpu.Keep(GpuKind.VertexArray, array);
        Add(0, 3, MemoryMarshal.AsBytes(mesh.Positions.AsSpan()));
        Add(1, 3, MemoryMarshal.AsBytes(mesh.Normals.AsSpan()));
        Add(2, 4, MemoryMarshal.AsBytes(mesh.Tangents.AsSpan()));
        for (var set = 0; set < Mesh.UvSets; set++) Add(3 + (uint)set, 2, MemoryMarshal.AsBytes(mesh.Uv(set).AsSpan()));

        parts = new (int, int)[mesh.Parts.Length];
        for (int i = 0, first = 0; i < parts.Length; first += mesh.Parts[i].Length, i++) parts[i] = (first, mesh.Parts[i].Length);
        gl.VertexArrayElementBuffer(array, order = Fill(MemoryMarshal.AsBytes(mesh.Triangles.AsSpan())));

        gl.VertexArrayBindingDivisor(array, InstanceBinding, 1);
        for (uint row = 0; row < 4; row++)
        {
            gl.EnableVertexArrayAttrib(array, InstancePlace + row);
            gl.VertexArrayAttribFormat(array, InstancePlace + row, 4, VertexAttribType.Float, false, row * 16);
            gl.VertexArrayAttribBinding(array, InstancePlace + row, InstanceBinding);
        }
    }

    /// <summary>Returns the copy, updated to the mesh's present state.</summary>
    public static GpuMesh Of(Mesh mesh)
    {
        if (mesh.OnGpu is { } there && there.version == mesh.Version && there.kept.IsThere) return there;
        mesh.OnGpu?.Dispose();
        return mesh.OnGpu = new(mesh);
    }

    /// <summary>Draws a part of the mesh once for each matrix in the buffer, starting at <paramref name="firstMatrix"/>.</summary>
    public void Draw(int part, uint matrices, int firstMatrix, int count)
    {
        if (part >= parts.Length || parts[part].Count == 0) return;
        gl.BindVertexArray(array);
        gl.VertexArrayVertexBuffer(array, InstanceBinding, matrices, firstMatrix * 64, 64);
        gl.DrawElementsInstanced(PrimitiveType.Triangles, (uint)parts[part].Count, DrawElementsType.UnsignedInt,
            (void*)(parts[part].First * 4), (uint)count);
    }

    /// <summary>Draws the mesh once, with the vertex indices from another buffer.</summary>
    public void Draw(uint corners, int count, uint matrices)
    {
        gl.BindVertexArray(array);
        gl.VertexArrayVertexBuffer(array, InstanceBinding, matrices, 0, 64);
        gl.VertexArrayElementBuffer(array, corners);
        gl.DrawElements(PrimitiveType.Triangles, (uint)count, DrawElementsType.UnsignedInt, null);
        gl.VertexArrayElementBuffer(array, order);
    }

    public void Dispose() => kept.Dispose();

    private void Add(uint place, int numbers, ReadOnlySpan<byte> data)
    {
        if (data.IsEmpty) return;
        gl.EnableVertexArrayAttrib(array, place);
        gl.VertexArrayAttribFormat(array, place, numbers, VertexAttribType.Float, false, 0);
        gl.VertexArrayAttribBinding(array, place, place);
        gl.VertexArrayVertexBuffer(array, place, Fill(data), 0, (uint)numbers * 4);
    }

    private uint Fill(ReadOnlySpan<byte> data)
    {
        var buffer = gl.CreateBuffer();
        kept.With(Gpu.Keep(GpuKind.Buffer, buffer));
        fixed (byte* start = data) gl.NamedBufferStorage(buffer, (nuint)Math.Max(data.Length, 4), start, BufferStorageMask.None);
        return buffer;
    }
}
