using Engine.Controls;
using Engine.Layout;
using Engine.Objects;

namespace App.Debugging;

/// <summary>A row of the developers' window: a name and its value.</summary>
public sealed class DebugWindowInfo : Component
{
    [field: Designed] public Label NameLabel { get; set; } = null!;
    [field: Designed] public Label ValueLabel { get; set; } = null!;

    public void SetName(string text) => NameLabel.Text = text;
    public void SetValue(string text) => ValueLabel.Text = text;
}

public static class DebugBuilding
{
    /// <summary>Fills the available width, with the value at the right.</summary>
    public static DebugWindowInfo PutDebugInfo(this SceneObject parent, string name) => Lifecycle.Build(() =>
    {
        var row = parent.Put<Row>(name).Object;
        var (title, value) = (row.PutLabel("Name", "", 18), row.PutLabel("Value", "", 18, 700));
        title.Object.Add<SizeHints>(hints => hints.FlexibleWidth = 1);
        value.Align = TextAlign.Right;
        return row.Add<DebugWindowInfo>(info => (info.NameLabel, info.ValueLabel) = (title, value));
    });
}
