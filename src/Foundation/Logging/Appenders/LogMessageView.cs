using System.Globalization;
using System.Text;
using Engine.Controls;
using Engine.Maths;
using Engine.Objects;

namespace Foundation.Logging.Appenders;

/// <summary>What the on-screen log shows: a level and worse, of classes and with texts that hold the given words.</summary>
public sealed class Filter
{
    public LogLevel LogLevel { get; set; }
    public string Context { get; set; } = "";
    public string Content { get; set; } = "";

    /// <summary>Adds the source to every line, not only to the fatal ones.</summary>
    public bool ShowSource { get; set; }
}

/// <summary>One row of the on-screen log; it is used again for later records.</summary>
internal sealed class LogMessageView : Component
{
    [Designed] private Label? text;
    private readonly StringBuilder buffer = new();
    private LogMessage? message;
    private bool showsSource;

    public Label? Text { get => text; set => text = value; }

    /// <summary>Shows the record on top of all others.</summary>
    public void SetContent(LogMessage record)
    {
        message = record;
        showsSource = false;
        text!.Text = GetFormattedMessage(record, buffer);
        text.Tint = LogLevelColors.GetLogLevelColor(record.Level, Color.White);
        Object.ChildIndex = 0;
    }

    public void UpdateVisibility(Filter filter)
    {
        if (message is null) return;
        Object.Active = message.Level >= filter.LogLevel
            && message.ClassName.Contains(filter.Context, StringComparison.OrdinalIgnoreCase)
            && message.Text.Contains(filter.Content, StringComparison.OrdinalIgnoreCase);
        if (showsSource == filter.ShowSource) return;
        showsSource = filter.ShowSource;
        text!.Text = GetFormattedMessage(message, buffer);
    }

    private string GetFormattedMessage(LogMessage record, StringBuilder builder)
    {
        builder.Clear().Append(CultureInfo.InvariantCulture, $"[{record.TimeStamp:HH:mm:ss.ffff}][{record.SourceDescription}]")
            .AppendLine().Append(record.Text);
        if (showsSource || record.Level == LogLevel.FATAL) builder.AppendLine().Append(record.SourceDescription);
        return builder.ToString();
    }
}
