using Engine.Controls;
using Engine.Input;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using InstructionsPlatform.Agents;

namespace InstructionsPlatform.Navigation;

internal sealed class TrackingTouchEventsAgent() : Agent<ITrackingTouchEventsControl>(static made =>
    new TrackingTouchEventsControl(made.Presentation<TrackingTouchEventsPresentation>(), new(), made.Parent));

public sealed class TrackingTouchEventsControl : Control<TrackingTouchEventsPresentation, Abstraction>, ITrackingTouchEventsControl
{
    private int swipeEventsCounter, tapEventsCounter;

    public TrackingTouchEventsControl(TrackingTouchEventsPresentation presentation, Abstraction abstraction, IMediator parent)
        : base(presentation, abstraction, parent)
    {
        presentation.Tapped += () => Count(ref tapEventsCounter);
        presentation.Swiped += () => Count(ref swipeEventsCounter);
    }

    public event Action? ReceivedInput;

    // The surface is invisible, so that showing and hiding need no animation.
    public void Show(Action? onComplete = null) => Presentation.Object.Active = true;
    public void Hide(Action? onComplete = null) => Presentation.Object.Active = false;
    public void RestartTrackingEvents() => swipeEventsCounter = tapEventsCounter = 0;
    public int GetNumberOfSwipes() => swipeEventsCounter;
    public int GetNumberOfTaps() => tapEventsCounter;

    private void Count(ref int counter)
    {
        ReceivedInput?.Invoke();
        counter++;
    }
}

/// <summary>An invisible surface behind everything else that receives the touches nothing else handles.</summary>
public sealed class TrackingTouchEventsPresentation : Presentation, ITakesClicks, ITakesDrags
{
    public event Action? Tapped;
    public event Action? Swiped;

    void ITakesClicks.Clicked(Pointer pointer) => Tapped?.Invoke();
    void ITakesDrags.DragBegan(Pointer pointer) { }
    void ITakesDrags.Dragged(Pointer pointer) { }

    void ITakesDrags.DragEnded(Pointer pointer)
    {
        if (!pointer.IsCancelled) Swiped?.Invoke();
    }
}

[Template(Label = PresentationFactory.DefaultPresentationDirectory)]
internal static class TrackingTouchEventsTemplate
{
    public static TrackingTouchEventsPresentation Make()
    {
        var root = SceneObject.NewUi("TrackingTouchEvents");
        root.Rect.Fill();
        root.Add<Canvas>();
        root.Add<Shape>(static surface => surface.Tint = Color.Clear);
        return root.Add<TrackingTouchEventsPresentation>();
    }
}
