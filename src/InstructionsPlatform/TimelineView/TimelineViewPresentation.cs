using Engine.Input;
using Engine.Layout;
using Engine.Objects;
using InstructionsPlatform.Agents;

namespace InstructionsPlatform.TimelineView;

/// <summary>Only the place of the view: what is seen belongs to its agents.</summary>
public sealed class TimelineViewPresentation : Presentation
{
    public event Action? BackKeyPressed;

    /// <summary>After whatever may stand in front of the view.</summary>
    protected override void Late()
    {
        if (Keys.TakeStroke(Key.Escape)) BackKeyPressed?.Invoke();
    }
}

[Template(Label = PresentationFactory.DefaultPresentationDirectory)]
internal static class TimelineViewTemplate
{
    public static TimelineViewPresentation Make()
    {
        var root = SceneObject.NewUi("TimelineView");
        root.Rect.Fill();
        root.Add<Canvas>();
        return root.Add<TimelineViewPresentation>();
    }
}
