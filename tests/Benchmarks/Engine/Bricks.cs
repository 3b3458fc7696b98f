/*
 * Times a frame of 1,000 scene objects drawn by the engine's camera against a single instanced
 * draw of the same mesh at the same places. Run builds the scene and, beside it, a buffer with the
 * same matrices for the bare draw. Measure.InTurns alternates the two, with a step between them
 * that prepares the graphics state the bare draw relies on. The ratio of the times is checked at
 * the end.
 */
using System.Numerics;
using Engine;
using Engine.Graphics;
using Engine.Machine;
using Engine.Maths;
using Engine.Objects;
using Engine.ThreeD;
using Silk.NET.OpenGL;

namespace Benchmarks.Engine;

/// <summary>1,000 bricks of 500 triangles in ten colours, against one bare instanced draw of the same triangles.</summary>
internal sealed unsafe class Bricks : IBenchmark
{
    private const int Count = 1000, Colors = 10;

    public void Run()
    {
        using var run = EngineRun.StartByHand();
        Window.Open("Bricks", offscreen: true);
        var gl = Gpu.Gl;
        var mesh = Shapes.Ball(0.4f, 11);
        var triangles = mesh.Triangles.Length / 3;
        var materials = Enumerable.Range(0, Colors).Select(i =>
        {
            var material = new Material(PlainShaders.Lit, $"{i}");
            material.Set(Material.MainColor, new Color(i / 10f, 0.5f, 1 - i / 10f));
            return material;
        }).ToArray();
        // Fills a grid of 10 × 10 × 10: brick 234 lies at x = 4 - 4.5 = -0.5, y = 3 - 4.5 = -1.5
        // and z = 2.
        var places = Enumerable.Range(0, Count).Select(i => new Vector3(i % 10 - 4.5f, i / 10 % 10 - 4.5f, i / 100)).ToArray();
        for (var i = 0; i < Count; i++)
        {
            var brick = new SceneObject("Brick");
            brick.Place.Position = places[i];
            // Brick i takes material i % 10, so each material is shared by 100 bricks.
            brick.Add<MeshView>(view => (view.Mesh, view.Material) = (mesh, materials[i % Colors]));
        }
        new SceneObject("Sun").Add<Light>();
        var camera = new SceneObject("Camera").Add<Camera>(camera => camera.Target = new(1280, 800));
        camera.Place.Position = new(0, 0, -12);
        var tick = 0;

        // Draws the same picture with the same shader by direct calls to the graphics library.
        var buffer = gl.CreateBuffer();
        var matrices = places.Select(Matrix4x4.CreateTranslation).ToArray();
        // A matrix is 16 floats of 4 bytes, hence 64 bytes a brick. The array needs to be pinned
        // only for this call, which copies it into the buffer.
        fixed (Matrix4x4* start = matrices) gl.NamedBufferStorage(buffer, Count * 64, start, BufferStorageMask.None);
        var card = GpuMesh.Of(mesh);

        var bytes = 0L;
        var (ours, bare) = Measure.InTurns(() =>
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            // Shifts the camera by 0.01 in every other frame, so that no frame sees the same view
            // as the one before.
            camera.Place.Position = new(tick++ % 2 * 0.01f, 0, -12);
            camera.DrawNow();
            bytes = GC.GetAllocatedBytesForCurrentThread() - before;
            // Waits for the graphics card, so that the time includes the drawing itself and not
            // only the giving of commands.
            gl.Finish();
        }, () =>
        {
            gl.Clear(ClearBufferMask.ColorBufferBit | ClearBufferMask.DepthBufferBit);
            card.Draw(0, buffer, 0, Count);
            gl.Finish();
        }, 41, between: () =>
        {
            // The bare draw sets no target, camera or shader itself and would fail to match
            // without these calls. The Finish keeps their work out of its time.
            Painter.Begin();
            Painter.Into(camera.Target, camera.Target!.Depth);
            Painter.See(camera.View, camera.Projection);
            Painter.Draw(mesh, materials[0], Matrix4x4.CreateTranslation(places[0])); // leaves the shader program and its values in use
            gl.Finish();
        });
        Limits.Check(ours / bare <= 1.2,
            $"  {Count} bricks of {triangles} triangles: {ours:0.00} ms, {bare:0.00} by one bare draw, " +
                $"{ours / bare:0.00} times as long (wanted: 1.2 at most); {bytes} bytes allocated a frame");
    }
}
