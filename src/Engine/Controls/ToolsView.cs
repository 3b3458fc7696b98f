/*
 * Runs the developer tools of all registered components on one shared Tools object and one
 * element. In each layout phase Ask lets the running owners declare their controls between Begin
 * and Finish, and Draw paints what they recorded. Pointer events only feed Hear, so controls
 * answer them in the next Ask.
 */
using System.Numerics;
using Engine.Input;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;
using SkiaSharp;

namespace Engine.Controls;

/// <summary>Lets components draw their developer tools, and shows them in front of everything else.</summary>
internal sealed class ToolsView : Element, ITakesPresses, ITakesClicks, ITakesDrags, ITakesWheel
{
    private static readonly Tools tools = new();
    private static readonly List<(Component Owner, Action<Tools> Draw)> all = [];
    private static ToolsView? view;

    static ToolsView() => StaticState.Cleared += static () =>
    {
        all.Clear();
        view = null;
    };

    public static void Install() => Loop.Every(Phase.Layout, Ask);

    public static void Add(Component owner, Action<Tools> draw) => all.Add((owner, draw));

    protected internal override void Draw(SKCanvas canvas, Vector2 size, float opacity) => tools.Draw(canvas);
    protected internal override bool Covers(Vector2 point, Vector2 size) => tools.Covers(point);

    void ITakesPresses.Pressed(Pointer pointer) => tools.Hear(pointer, isDown: true);
    void ITakesPresses.Released(Pointer pointer) => tools.Hear(pointer, isDown: false);
    void ITakesClicks.Clicked(Pointer pointer) => tools.Hear(pointer, isDown: false, isClick: true);
    void ITakesDrags.DragBegan(Pointer pointer) { }
    void ITakesDrags.Dragged(Pointer pointer) => tools.Hear(pointer, isDown: true);
    void ITakesDrags.DragEnded(Pointer pointer) { }
    /// <summary>
    /// Passes on whether the pointer is down, because a plain false would end a press that is still
    /// held.
    /// </summary>
    void ITakesWheel.Scrolled(Pointer pointer) => tools.Hear(pointer, pointer.IsDown);

    private static void Ask()
    {
        if (all.Count > 0) all.RemoveAll(static one => one.Owner.IsGone);
        // Owners that are not running stay registered, so the view is made again once one of them
        // runs.
        if (!all.Exists(static one => one.Owner.IsRunning))
        {
            if (view.Exists()) view.Object.DestroyNow();
            view = null;
            return;
        }
        if (!view.Exists()) view = Canvas.New("Tools", int.MaxValue).Object.Add<ToolsView>();
        tools.Begin();
        // The count is taken beforehand, so tools added during a draw call first run in the next
        // frame.
        for (var (i, count) = (0, all.Count); i < count; i++)
        {
            var (owner, draw) = all[i];
            if (!owner.IsRunning) continue;
            // Resets the screen size, text size, tint and open blocks, so that one owner's
            // settings do not reach the next.
            tools.BeginOne();
            Guard.Run(draw, tools, owner);
        }
        tools.Finish();
    }
}
