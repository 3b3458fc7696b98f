using Engine.Controls;
using Engine.Objects;

namespace App.UI.Debugging;

/// <summary>A row of the window for developers: a name and its value.</summary>
public sealed class DebugWindowInfo : Component
{
    [field: Designed] public Label NameLabel { get; set; } = null!;
    [field: Designed] public Label ValueLabel { get; set; } = null!;

    public void SetName(string text) => NameLabel.Text = text;
    public void SetValue(string text) => ValueLabel.Text = text;
}
