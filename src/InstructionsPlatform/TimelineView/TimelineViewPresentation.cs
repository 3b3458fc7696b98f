using Engine.Input;
using Engine.Layout;
using Engine.Objects;
using InstructionsPlatform.Agents;

namespace InstructionsPlatform.TimelineView;

/// <summary>The root object of the view. The visible elements belong to its child agents.</summary>
public sealed class TimelineViewPresentation : Presentation
{
    public event Action? BackKeyPressed;

    /// <summary>Runs after everything that may cover the view, because those elements handle the keys first.</summary>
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
