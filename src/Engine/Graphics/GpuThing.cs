using Silk.NET.OpenGL;

namespace Engine.Graphics;

internal enum GpuKind { Texture, Buffer, VertexArray, Frame, Sampler, Program }

/// <summary>
/// A resource on the graphics card, made by <see cref="Gpu.Keep"/>. It is deleted when this object is disposed of or garbage-collected, or
/// with the window. After that <see cref="IsThere"/> is false, and the resource must be created again before it is used.
/// </summary>
internal sealed class GpuThing : IDisposable
{
    private readonly GpuPlace place;

    internal GpuThing(GpuPlace place) => this.place = place;

    ~GpuThing() => Gpu.Abandon(place);

    public uint Name => place.Name;
    public bool IsThere => place.IsKept;

    /// <summary>Disposes of <paramref name="dependent"/> right before the resource is deleted, on the same thread.</summary>
    public T With<T>(T dependent) where T : IDisposable
    {
        (place.Dependents ??= []).Add(dependent);
        return dependent;
    }

    public void Dispose()
    {
        GC.SuppressFinalize(this);
        Gpu.Free(place);
    }
}

/// <summary>The record of a resource, which outlives the <see cref="GpuThing"/> that refers to it.</summary>
internal sealed class GpuPlace(GpuKind kind, uint name)
{
    public GpuKind Kind => kind;
    public uint Name => name;
    public bool IsKept { get; set; } = true;
    public List<IDisposable>? Dependents { get; set; }

    public void Delete(GL gl)
    {
        switch (kind)
        {
            case GpuKind.Texture: gl.DeleteTexture(name); break;
            case GpuKind.Buffer: gl.DeleteBuffer(name); break;
            case GpuKind.VertexArray: gl.DeleteVertexArray(name); break;
            case GpuKind.Frame: gl.DeleteFramebuffer(name); break;
            case GpuKind.Sampler: gl.DeleteSampler(name); break;
            case GpuKind.Program: gl.DeleteProgram(name); break;
        }
    }
}
