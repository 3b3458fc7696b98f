using Engine.Controls;
using Engine.Layout;
using Engine.Objects;

namespace InstructionsPlatform.DeveloperTools.DebugPanel;

/// <summary>Lists the warnings by type. A tap on a warning opens its step.</summary>
internal sealed class WarningsPage : DebugPage
{
    private const string Chevron = "M18 12 L30 24 L18 36";

    private Label none = null!;
    private int shown;

    public override void Refresh()
    {
        none.Object.Active = Data.Warnings.Count == 0;
        // Warnings are never removed, so only new ones are added.
        for (; shown < Data.Warnings.Count; shown++)
        {
            var (warning, before) = (Data.Warnings[shown], Data.Warnings.Take(shown));
            Put(warning).ChildIndex = none.Object.ChildIndex + 1 + before.Count(one => one.Type <= warning.Type);
        }
    }

    protected override void Created()
    {
        none = Scroll.Content!.PutLabel("None", "Nothing to complain about.", SmallBuilding.TextSize);
        none.Tint = Look.Now.Faint;
    }

    private SceneObject Put(KeshWarning warning)
    {
        var row = Scroll.Content!.Put<Shape>("Warning", static shape => shape.Corners = 16).Object;
        row.Add<Row>(static row => (row.Padding, row.Spacing, row.Align) = (12, 10, Align.Left));
        var dot = row.Put<Shape>("Severity", static shape => shape.Corners = Corners.Pill);
        dot.Tint = KeshWarning.ColorOf(warning.Severity);
        dot.Object.Add<SizeHints>(static hints => (hints.MinWidth, hints.Width, hints.Height) = (12, 12, 12));
        row.PutLabel("Text", warning.Message, SmallBuilding.TextSize).Object.Add<SizeHints>(static hints =>
        {
            hints.Width = 0;
            hints.FlexibleWidth = 1;
        });
        if (warning.Link is not { Length: > 0 } step) return row;
        row.Put<LineIcon>("There", static icon => (icon.Path, icon.Size, icon.Width) = (Chevron, 20, 5));
        row.Add<Button>().Clicked += () => Panel.GoToStep(step);
        return row;
    }
}
