using System.Numerics;
using Engine.Input;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;
using SkiaSharp;

namespace Engine.Controls;

/// <summary>Lets all components draw their developer tools, and shows them in front of everything else.</summary>
internal sealed class ToolsView : Element, ITakesPresses, ITakesClicks, ITakesDrags, ITakesWheel
{
    private static readonly Tools tools = new();
    private static ToolsView? view;

    static ToolsView() => EngineRun.Cleared += static () => view = null;

    public static void Install() => Loop.Every(Phase.Layout, Ask);

    protected internal override void Draw(SKCanvas canvas, Vector2 size, float opacity) => tools.Draw(canvas);
    protected internal override bool Covers(Vector2 point, Vector2 size) => tools.Covers(point);

    void ITakesPresses.Pressed(Pointer pointer) => tools.Hear(pointer, isDown: true);
    void ITakesPresses.Released(Pointer pointer) => tools.Hear(pointer, isDown: false);
    void ITakesClicks.Clicked(Pointer pointer) => tools.Hear(pointer, isDown: false, isClick: true);
    void ITakesDrags.DragBegan(Pointer pointer) { }
    void ITakesDrags.Dragged(Pointer pointer) => tools.Hear(pointer, isDown: true);
    void ITakesDrags.DragEnded(Pointer pointer) { }
    void ITakesWheel.Scrolled(Pointer pointer) => tools.Hear(pointer, pointer.IsDown);

    private static void Ask()
    {
        if (!HookLists.Tools.Any)
        {
            if (view.Exists()) view.Object.DestroyNow();
            view = null;
            return;
        }
        if (!view.Exists()) view = Canvas.New("Tools", int.MaxValue).Object.Add<ToolsView>();
        tools.Begin();
        HookLists.Tools.Run(static (Component?[] list, ref int at, int count) =>
        {
            for (; at < count; at++)
            {
                if (list[at] is not { } component) continue;
                tools.BeginOne();
                component.CallDrawTools(tools);
            }
        });
        tools.Finish();
    }
}
