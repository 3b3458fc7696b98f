using Engine;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Time;
using Foundation.Logging;

namespace ModelToolkit.Testing;

/// <summary>A list of the newest log lines on the screen, with a panel of lines that stay.</summary>
public sealed class DebugUI : Component, IGameConsoleController
{
    private const int TextCapacity = 150;

    private readonly List<Label> permaPanelItems = [];
    private bool mustScroll;

    [field: Designed] public ScrollView ScrollRect { get; set; } = null!;

    /// <summary>The panel for the lines that stay; it is shown with its first line.</summary>
    [field: Designed] public SceneObject PermanentPanel { get; set; } = null!;

    private SceneObject Lines => ScrollRect.Content!;

    public void Log(string message, LogLevels logLevel)
    {
        if (!IsActiveAndOn) return;
        var line = Lines.ChildCount < TextCapacity
            ? Lines.PutLabel("Line", "", SmallBuilding.TextSize)
            : Lines.Children[0].Get<Label>()!;
        line.Object.ChildIndex = Lines.ChildCount - 1;
        line.Text = message;
        line.Tint = logLevel switch
        {
            LogLevels.Assert or LogLevels.Fatal or LogLevels.Error => new(1, 0, 0),
            LogLevels.Warn => new(1, 0, 1),
            LogLevels.Debug => new(0, 0, 1),
            _ => Color.Black,
        };
        mustScroll = true;
    }

    public void ClearLogs()
    {
        foreach (var line in Lines.Children.ToArray()) line.DestroyNow();
    }

    /// <summary>Sets a line that stays. An index without a line adds one.</summary>
    public void SetPermaPanelItem(string txt, int index)
    {
        PermanentPanel.Active = true;
        if (index >= 0 && index < permaPanelItems.Count) permaPanelItems[index].Text = txt;
        else permaPanelItems.Add(PermanentPanel.PutLabel("Item", txt, SmallBuilding.TextSize));
    }

    void IGameConsoleController.AddMessage(LogLevels level, string message, string loggerName, DateTime time)
    {
        if (Loop.IsMainThread) Log(message, level);
        else
            Loop.Post(() =>
            {
                if (this.Exists()) Log(message, level);
            });
    }

    /// <summary>Shows the newest line, once for all lines of a frame.</summary>
    protected override void Late()
    {
        if (!mustScroll) return;
        mustScroll = false;
        Canvas.UpdateAll();
        ScrollRect.Position = default;
    }
}
