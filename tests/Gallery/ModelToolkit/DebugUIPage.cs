/*
 * Shows the log list of test scenes with sample lines of four levels and a panel for lines that
 * stay. Build joins a scroll view and the panel in one DebugUI and makes it the logger's console
 * before it logs anything, so that the samples reach the list. The states work on the same view.
 */
using System.Numerics;
using App.Utility;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;
using Foundation.Logging;
using ModelToolkit.Testing;

namespace Gallery.ModelToolkit;

/// <summary>The log list of test scenes.</summary>
public sealed class DebugUIPage : GalleryPage
{
    private DebugUI view = null!;

    public override string Title => "The log of test scenes, with lines that stay";

    public override IEnumerable<PageState> States =>
    [
        new("200 lines", () =>
        {
            // Goes through the logger and not through the view, so these lines take the same way
            // as the samples in Build.
            for (var i = 0; i < 200; i++) ZEKOLogger.LogInfo("Sample", $"Line {i}");
        }),
        new("Clear", () => view.ClearLogs()),
        new("Another line that stays", () => view.SetPermaPanelItem("Bricks: 12", -1)),
    ];

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(static ground => ground.Tint = ColorLibrary.AlmostWhite);
        var scroll = root.PutScrollView("Lines");
        scroll.Rect.Fill(24, 24, 280, 24);
        var panel = root.Put<Column>("Panel", static column => (column.Padding, column.Spacing) = (12, 6));
        panel.Rect.Pin(Vector2.One, new(-24, -24), new(232, 200));
        // Starts inactive, so that no empty panel is in sight before it has a line.
        panel.Object.Active = false;
        view = root.Add<DebugUI>(made => (made.ScrollRect, made.PermanentPanel) = (scroll, panel.Object));
        ZEKOLogger.SetIGameConsoleController(view);
        ZEKOLogger.LogInfo("Sample", "The scene is open");
        ZEKOLogger.LogDebug("Sample", "Three bricks were asked for");
        ZEKOLogger.LogWarning("Sample", "One of them has no normal map");
        ZEKOLogger.LogError("Sample", "The last one did not come");
        view.SetPermaPanelItem("Memory: 120 MB", 0);
        view.SetPermaPanelItem("Step: 4", 1);
    }
}
