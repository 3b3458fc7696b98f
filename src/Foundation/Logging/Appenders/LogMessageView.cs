using System.Globalization;
using System.Text;
using Engine.Controls;
using Engine.Maths;
using Engine.Objects;

namespace Foundation.Logging.Appenders;

/// <summary>Selects the records of the on-screen log: by minimum level, and by words in the class name and the text.</summary>
public sealed class Filter
{
    public LogLevel LogLevel { get; set; }
    public string Context { get; set; } = "";
    public string Content { get; set; } = "";

    /// <summary>Whether every line shows its source, not only fatal ones.</summary>
    public bool ShowSource { get; set; }
}

/// <summary>One row of the on-screen log; it is reused for later records.</summary>
internal sealed class LogMessageView : Component
{
    [Designed] private Label? text;
    private readonly StringBuilder buffer = new();
    private LogMessage? message;
    private bool showsSource;

    public Label? Text { get => text; set => text = value; }

    /// <summary>Shows the record in this row, and moves the row to the top.</summary>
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
