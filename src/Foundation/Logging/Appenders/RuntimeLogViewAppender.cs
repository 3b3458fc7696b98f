using System.Collections;
using Engine;
using Engine.Controls;
using Engine.Input;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Time;

namespace Foundation.Logging.Appenders;

/// <summary>
/// Shows the log on the device, newest first. Left Control with L opens and closes it; the fifth of several quick taps and any fatal record
/// open it.
/// </summary>
public sealed class RuntimeLogViewAppender : Component, ILogAppender
{
    private const int MaxMessageAmount = 200;
    private static readonly string[] levels = ["VERBOSE", "DEBUG", "INFO", "WARN", "ERROR", "FATAL", "OFF"];

    private readonly Queue<LogMessageView> messageViews = new(MaxMessageAmount);
    private readonly Filter filter = new();
    [Designed] private DropDown logLevelDropDown = null!;
    [Designed] private TextInput contextInputField = null!, contentInputField = null!;
    [Designed] private Toggle sourceToggle = null!;
    [Designed] private Button closeRuntimeViewButton = null!;
    [Designed] private ScrollView scrollRect = null!;
    private Routine? input;

    LogLevel ILogAppender.LevelFilter { get; set; }

    internal static RuntimeLogViewAppender Create()
    {
        var canvas = Canvas.New("Log", int.MaxValue - 1).Object;
        canvas.Add<CanvasScale>();
        Scenes.Keep(canvas);
        return Lifecycle.Build(() => Build(new SceneObject("View", canvas)));
    }

    public void SetRuntimeViewActive(bool activeState) => Object.Active = activeState;
    public void ToggleRuntimeViewActive() => SetRuntimeViewActive(!Object.Active);

    public void ClearLog()
    {
        foreach (var view in messageViews) view.Object.Destroy();
        messageViews.Clear();
    }

    void ILogAppender.Print(LogMessage message)
    {
        if (Loop.IsMainThread) Show(message);
        else Loop.Post(() => Show(message));
    }

    protected override void Created()
    {
        filter.LogLevel = (LogLevel)Math.Max(0, (int)LogManager.RootLevel);
        logLevelDropDown.Options = levels;
        logLevelDropDown.SetSilently((int)filter.LogLevel);
        logLevelDropDown.Changed += index => Refilter(() => LogManager.RootLevel = filter.LogLevel = (LogLevel)index);
        contextInputField.Changed += text => Refilter(() => filter.Context = text);
        contentInputField.Changed += text => Refilter(() => filter.Content = text);
        sourceToggle.Changed += isOn => Refilter(() => filter.ShowSource = isOn);
        closeRuntimeViewButton.Clicked += () => SetRuntimeViewActive(false);
        LogManager.OnLogLevelChanged += FollowLevel;
        input = Routine.Start(ListenToInput());
    }

    protected override void Destroyed()
    {
        input?.Stop();
        LogManager.OnLogLevelChanged -= FollowLevel;
        LogManager.RemoveAppender(this);
    }

    /// <summary>Updates the drop-down, because other code may change the level too.</summary>
    private void FollowLevel(LogLevel level)
    {
        if (level == filter.LogLevel || level == LogLevel.UNDEFINED || !Loop.IsMainThread) return;
        logLevelDropDown.SetSilently((int)level);
        Refilter(() => filter.LogLevel = level);
    }

    private void Refilter(Action change)
    {
        change();
        UpdateList();
    }

    private void UpdateList()
    {
        foreach (var view in messageViews) view.UpdateVisibility(filter);
    }

    private void Show(LogMessage message)
    {
        if (!this.Exists()) return;
        var view = messageViews.Count < MaxMessageAmount ? NewRow() : messageViews.Dequeue();
        view.SetContent(message);
        view.UpdateVisibility(filter);
        if (message.Level == LogLevel.FATAL) SetRuntimeViewActive(true);
        messageViews.Enqueue(view);
    }

    private IEnumerator ListenToInput()
    {
        while (true)
        {
            if (Keys.IsHeld(Key.LeftControl) && Keys.WentDown(Key.L)) ToggleRuntimeViewActive();
            if (Touches.All is [{ TapCount: > 4 }, ..]) SetRuntimeViewActive(true);
            yield return null;
        }
    }

    private LogMessageView NewRow() => Lifecycle.Build(() =>
    {
        var label = scrollRect.Content!.PutLabel("Row", "", size: 14);
        return label.Object.Add<LogMessageView>(view => view.Text = label);
    });

    private static RuntimeLogViewAppender Build(SceneObject made)
    {
        made.Rect.Fill(16, 16, 16, 16);
        made.Add<Shape>(ground => (ground.Corners, ground.Tint) = (20, Color.Black.WithOpacity(0.9f)));

        var bar = new SceneObject("Bar", made);
        bar.Rect.AnchorLow = new(0, 1);
        bar.Rect.AnchorHigh = new(1, 1);
        bar.Rect.Pivot = new(0.5f, 1);
        bar.Rect.ExtraSize = new(-32, 56);
        bar.Rect.Position2 = new(0, -12);
        bar.Add<Row>(row => (row.Spacing, row.Align, row.SizesWidth) = (12, Align.Left, true));
        var level = bar.PutDropDown("Level", levels);
        level.Object.Get<SizeHints>()!.Width = 170;
        var context = bar.PutTextInput("Context", "Class");
        var content = bar.PutTextInput("Content", "Text");
        foreach (var field in new[] { context, content })
        {
            field.Object.Get<SizeHints>()!.Width = 120;
            field.Object.Get<SizeHints>()!.FlexibleWidth = 1;
        }
        bar.PutLabel("Source text", "Source", size: 16).Tint = Color.White;
        var source = bar.PutToggle("Source");
        var close = bar.PutRoundButton("Close", LineIcon.Cross);

        var scroll = made.PutScrollView("Lines");
        scroll.Object.Rect.Fill(16, 12, 16, 80);
        scroll.Content!.Get<Column>()!.Spacing = 6;
        return made.Add<RuntimeLogViewAppender>(view =>
        {
            (view.logLevelDropDown, view.contextInputField, view.contentInputField) = (level, context, content);
            (view.sourceToggle, view.closeRuntimeViewButton, view.scrollRect) = (source, close, scroll);
        });
    }
}
