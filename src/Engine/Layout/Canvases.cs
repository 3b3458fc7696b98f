using System.Numerics;
using Engine.Objects;
using Engine.Time;
using SkiaSharp;

namespace Engine.Layout;

/// <summary>All canvases of the screen, from back to front.</summary>
public static class Canvases
{
    private static readonly List<Canvas> all = [];
    private static readonly List<Canvas> sorted = [];
    private static int order = -1;

    static Canvases() => StaticState.Cleared += Forget;

    internal static void Install() => Loop.Every(Phase.Layout, Update);

    private static void Forget()
    {
        all.Clear();
        sorted.Clear();
        order = -1;
    }

    /// <summary>The canvases that are drawn on the screen by themselves, from back to front.</summary>
    public static IReadOnlyList<Canvas> All => InOrder();

    /// <summary>Draws all canvases of the screen in device pixels, or scaled by the surface's own matrix.</summary>
    public static void DrawAll(SKCanvas surface)
    {
        foreach (var canvas in InOrder()) canvas.DrawOn(surface);
    }

    /// <summary>Returns the topmost element that catches touches at a pixel of the screen, counted from the bottom left.</summary>
    public static Element? At(Vector2 pixel)
    {
        var canvases = InOrder();
        for (var i = canvases.Count - 1; i >= 0; i--)
            if (canvases[i].At(pixel) is { } found) return found;
        return null;
    }

    internal static void Update()
    {
        foreach (var canvas in all) canvas.Fit();
        LayoutRun.Run();
    }

    internal static void Add(Canvas canvas) => all.Add(canvas);

    internal static void Remove(Canvas canvas)
    {
        all.Remove(canvas);
        order = -1;
    }

    private static List<Canvas> InOrder()
    {
        if (order == Redraw.Order) return sorted;
        order = Redraw.Order;
        sorted.Clear();
        foreach (var canvas in all)
        {
            if (canvas.PictureSize is not null || !canvas.IsApart || IsLeaving(canvas.Object)) continue;
            var at = sorted.Count;
            while (at > 0 && IsBehind(canvas, sorted[at - 1])) at--;
            sorted.Insert(at, canvas);
        }
        return sorted;
    }

    /// <summary>Whether the object is being destroyed: it is no longer shown, although it exists until the frame ends.</summary>
    private static bool IsLeaving(SceneObject? at)
    {
        for (; at is not null; at = at.Parent)
            if (at.IsLeaving) return true;
        return false;
    }

    private static bool IsBehind(Canvas one, Canvas other)
    {
        var (mine, its) = (one.Order ?? 0, other.Order ?? 0);
        return mine != its ? mine < its : ScenePlace.IsBefore(one.Object, other.Object);
    }
}
