using Engine.Controls;
using Engine.Devices;
using Engine.Maths;
using Engine.Objects;
using Engine.Time;

namespace Foundation.Logging.Appenders;

/// <summary>
/// A console in front of everything, for developers. It opens automatically at the first warning, and is not on the screen before.
/// </summary>
public sealed class InAppLogAppender : Component, ILogAppender
{
    private const float LogWindowMargin = 56, ClearButtonWidth = 50, ShowLogToggleWidth = 80, HideDebugToggleWidth = 100,
        HideDuplicatesToggleWidth = 110, ColumnSpacingWidth = 10, ColumnLogLevelWidth = 50, ColumnClassNameWidth = 140, TitleBarHeight = 20;
    private const int MaxNumberOfLogEntries = 100, DroppedAtOnce = 10, WindowId = 123456;
    private static readonly Color red = Color.Hex("FF8A80"), green = Color.Hex("AACC3C");

    private readonly List<LogMessage> logMessages = [];
    private ToolArea logWindowShownRect = Part(0.1f, 0.13f, 0.8f, 0.74f);

    // At the top, between the buttons of most screens.
    private ToolArea logWindowHiddenRect = Part(0.5f, 0, 0, 0) with { Width = 110, Height = 2 * TitleBarHeight };
    private float logWindowScrollPosition;
    private bool isShowLogToggleSet = true, isEnableDebugToggleSet, isCollapseToggleSet = true, isInAppLogAppenderEnabled;

    /// <summary>Whether the console destroys itself at once, unless the program was built for developers.</summary>
    [field: Designed] public bool DestroyInDebugBuilds { get; set; } = true;

    public LogLevel LevelFilter { get; set; }

    public IReadOnlyList<LogMessage> Messages => logMessages;
    public bool IsShown => isInAppLogAppenderEnabled && isShowLogToggleSet;

    /// <summary>Adds a console that is kept when scenes change, whether or not the program was built for developers.</summary>
    public static void Open() =>
        Scenes.Keep(new SceneObject("Console").Add<InAppLogAppender>(static console => console.DestroyInDebugBuilds = false).Object);

    public void ClearLog() => logMessages.Clear();

    void ILogAppender.Print(LogMessage message)
    {
        if (message.Level < LevelFilter) return;
        if (Loop.IsMainThread) Take(message);
        else Loop.Post(() => Take(message));
    }

    private void Take(LogMessage message)
    {
        logMessages.Add(message);
        if (logMessages.Count > MaxNumberOfLogEntries) logMessages.RemoveRange(0, DroppedAtOnce);
        if (!isInAppLogAppenderEnabled && message.Level > LogLevel.INFO) isInAppLogAppenderEnabled = isShowLogToggleSet = true;
        logWindowScrollPosition = float.MaxValue;
    }

    protected override void Created() => Tools.Show(this, DrawTools);

    protected override void Enabled()
    {
        if (DestroyInDebugBuilds && !IsDevelopmentBuild)
        {
            Object.Destroy();
            return;
        }
        LevelFilter = LogLevel.WARN;
        LogManager.AddAppender(this);
    }

    protected override void Disabled() => LogManager.RemoveAppender(this);

    private void DrawTools(Tools tools)
    {
        if (!isInAppLogAppenderEnabled) return;
        tools.TextSize = 12;
        LevelFilter = isEnableDebugToggleSet ? LogLevel.DEBUG : LogLevel.WARN;
        if (!isShowLogToggleSet)
        {
            logWindowHiddenRect = tools.Window(WindowId, logWindowHiddenRect, "Console");
            isShowLogToggleSet = tools.Toggle(isShowLogToggleSet, "Show Log", ShowLogToggleWidth);
            tools.End();
            return;
        }
        logWindowShownRect = tools.Window(WindowId, logWindowShownRect, "Console");
        isShowLogToggleSet = tools.Toggle(isShowLogToggleSet, "Show Log", ShowLogToggleWidth);
        tools.Row();
        if (tools.Button("Clear", ClearButtonWidth)) ClearLog();
        isEnableDebugToggleSet = tools.Toggle(isEnableDebugToggleSet, "Enable Debug", HideDebugToggleWidth);
        isCollapseToggleSet = tools.Toggle(isCollapseToggleSet, "Collapse", HideDuplicatesToggleWidth);
        tools.End();
        logWindowScrollPosition = tools.Scroll(logWindowScrollPosition, logWindowShownRect.Width,
            logWindowShownRect.Height - TitleBarHeight - LogWindowMargin);
        for (var i = 0; i < logMessages.Count; i++)
            if (!isCollapseToggleSet || i == 0 || logMessages[i].Text != logMessages[i - 1].Text)
                DrawRow(tools, logMessages[i]);
        tools.EndScroll();
        tools.End();
    }

    /// <summary>Returns an area as a part of the device's screen, in points.</summary>
    private static ToolArea Part(float left, float top, float width, float height)
    {
        var (wide, high) = (Device.Points.X, Device.Points.Y);
        return new(left * wide, top * high, width * wide, height * high);
    }

    private void DrawRow(Tools tools, LogMessage message)
    {
        tools.Row();
        tools.Space(ColumnSpacingWidth);
        tools.Label($"[{message.Level}]", ColumnLogLevelWidth);
        tools.Space(ColumnSpacingWidth);
        tools.Label($"[{message.SourceDescription}]", ColumnClassNameWidth);
        tools.Space(ColumnSpacingWidth);
        tools.Tint = message.Level >= LogLevel.WARN ? red : message.Level == LogLevel.INFO ? green : Color.White;
        tools.Label(message.Text, logWindowShownRect.Width - ColumnLogLevelWidth - ColumnClassNameWidth - 150);
        tools.Tint = Color.White;
        tools.End();
    }

#if DEBUG
    private static bool IsDevelopmentBuild => true;
#else
    private static bool IsDevelopmentBuild => false;
#endif
}
