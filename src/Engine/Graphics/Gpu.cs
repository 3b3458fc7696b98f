using System.Collections.Concurrent;
using System.Diagnostics;
using Engine.Time;
using Silk.NET.OpenGL;
using SkiaSharp;
using static SDL.SDL3;

namespace Engine.Graphics;

/// <summary>
/// The OpenGL context, Skia's use of it, and the owner of all resources on the graphics card. Without a window there is none.
/// </summary>
internal static unsafe class Gpu
{
    /// <summary>The time in each frame for uploading pictures that are not yet shown. One may take longer.</summary>
    private static readonly TimeSpan uploadTime = TimeSpan.FromMilliseconds(2);

    private static readonly HashSet<GpuPlace> kept = [];
    private static readonly ConcurrentQueue<GpuPlace> abandoned = new();
    private static readonly Queue<(SKImage Picture, TaskCompletionSource Done)> coming = [];
    private static GL? gl;
    private static GRContext? skia;
    private static GRGlInterface? functions;
    private static SKSurface? doorstep;

    static Gpu() => StaticState.Cleared += Close;

    public static bool IsThere => gl is not null;
    public static GL Gl => gl ?? throw new InvalidOperationException("There is no window to draw with.");
    public static GRContext Skia => skia ?? throw new InvalidOperationException("There is no window to draw with.");

    /// <summary>The number of resources on the graphics card, for tests.</summary>
    public static int Count => kept.Count;

    /// <summary>Tells Skia that the context's state has been changed since Skia last drew.</summary>
    public static void BackToSkia() => Skia.ResetContext();

    public static void Open()
    {
        gl = GL.GetApi(name => SDL_GL_GetProcAddress(name));
        SoftwareDriver.KeepMemory(gl.GetStringS(StringName.Renderer));
        // Skia mistakes names with "egl" for functions of the display and crashes on what it then finds.
        functions = GRGlInterface.CreateOpenGl(name => name.StartsWith("egl", StringComparison.Ordinal) ? 0 : SDL_GL_GetProcAddress(name));
        skia = GRContext.CreateGl(functions)
            ?? throw new InvalidOperationException("The graphics driver is too old: OpenGL 4.5 is needed.");
    }

    /// <summary>
    /// Uploads a picture before it is first shown; otherwise a frame that shows many new pictures would be late. Those that come together
    /// are uploaded one after the other, in the time that frames have left.
    /// </summary>
    public static Task Bring(SKImage picture)
    {
        if (skia is null) return Task.CompletedTask;
        if (Clock.IsHandDriven) // its frames are never late
        {
            Upload(picture);
            return Task.CompletedTask;
        }
        var done = new TaskCompletionSource();
        coming.Enqueue((picture, done));
        if (coming.Count == 1) Loop.Next(Phase.EndOfFrame, UploadSome);
        return done.Task;
    }

    private static void UploadSome()
    {
        var begun = Stopwatch.GetTimestamp();
        while (Stopwatch.GetElapsedTime(begun) < uploadTime && coming.TryDequeue(out var next))
        {
            Upload(next.Picture);
            next.Done.SetResult();
        }
        if (coming.Count > 0) Loop.Next(Phase.EndOfFrame, UploadSome);
    }

    private static void Upload(SKImage picture)
    {
        if (picture.Handle == 0) return; // disposed of while it waited
        doorstep ??= SKSurface.Create(skia, false, new SKImageInfo(1, 1));
        doorstep.Canvas.DrawImage(picture, 0, 0, new SKSamplingOptions(SKFilterMode.Linear));
        skia!.Flush();
    }

    /// <summary>Takes ownership of a resource that has just been created on the graphics card.</summary>
    public static GpuThing Keep(GpuKind kind, uint name)
    {
        var place = new GpuPlace(kind, name);
        kept.Add(place);
        return new(place);
    }

    public static void Free(GpuPlace place)
    {
        // After a change of the window these names belong to other resources of the new context.
        if (!place.IsKept) return;
        place.IsKept = false;
        kept.Remove(place);
        foreach (var dependent in place.Dependents ?? []) dependent.Dispose();
        if (place.Kind == GpuKind.Texture) GpuFrames.Forget(place.Name);
        place.Delete(Gl);
    }

    /// <summary>
    /// Queues a resource that is no longer referenced. The garbage collector runs on a thread of its own, but only the main thread may use
    /// the context.
    /// </summary>
    public static void Abandon(GpuPlace place) => abandoned.Enqueue(place);

    /// <summary>Deletes the resources queued by <see cref="Abandon"/>; called with each frame that is drawn.</summary>
    public static void Tidy()
    {
        while (abandoned.TryDequeue(out var place)) Free(place);
    }

    public static void Close()
    {
        foreach (var place in kept.ToArray()) Free(place);
        abandoned.Clear();
        coming.Clear();
        doorstep?.Dispose();
        skia?.Dispose();
        functions?.Dispose();
        gl?.Dispose();
        doorstep = null;
        skia = null;
        functions = null;
        gl = null;
    }
}
