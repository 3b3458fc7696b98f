using System.Numerics;
using Engine.Graphics;
using Engine.Objects;
using Engine.Time;

namespace Engine.ThreeD;

/// <summary>Draws the cameras' views. The program may replace the engine's own pipeline, and return to it.</summary>
public abstract class Pipeline
{
    private static readonly List<Camera> turn = [];

    static Pipeline() => StaticState.Cleared += Forget;

    /// <summary>The pipeline in use; null for the engine's own.</summary>
    public static Pipeline? Current
    {
        get;
        set
        {
            field = value;
            Redraw.Ask();
        }
    }

    private static readonly PlainPipeline plain = new();

    /// <summary>Draws the cameras in the given order, with the methods of <see cref="Painter"/>.</summary>
    public abstract void Draw(IReadOnlyList<Camera> cameras);

    private static void Forget()
    {
        Current = null;
        turn.Clear();
    }

    /// <summary>Draws all cameras; without a screen, only those with a target of their own.</summary>
    internal static bool DrawFrame(RenderTarget? screen)
    {
        turn.Clear();
        for (var i = 0; i < Camera.All.Count; i++)
            if (screen is not null || Camera.All[i].Target is not null) turn.Add(Camera.All[i]);
        return turn.Count > 0 && Draw(turn, screen);
    }

    internal static void DrawOutOfTurn(Camera camera)
    {
        if (Gpu.IsThere) Draw([camera], Painter.Screen);
    }

    private static bool Draw(List<Camera> cameras, RenderTarget? screen)
    {
        var before = Painter.Screen;
        Painter.Screen = screen;
        Gpu.Skia.Flush();
        Gpu.Tidy();
        Painter.Begin();
        Material.Global.Set("_Time", new Vector4((float)Clock.Now, 0, 0, 0));
        try { (Current ?? plain).Draw(cameras); }
        catch (Exception error) { EngineLog.Error(error, Current ?? plain); }
        finally
        {
            Painter.Screen = before;
            Painter.End();
        }
        for (var i = 0; i < cameras.Count; i++) cameras[i].DrawCanvases();
        return true;
    }
}
