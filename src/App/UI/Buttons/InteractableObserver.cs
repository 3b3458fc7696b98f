using Engine;
using Engine.Controls;
using Engine.Objects;

namespace App.UI.Buttons;

/// <summary>Looks different while the button that it belongs to cannot be used. It stands on the button or below it.</summary>
public abstract class InteractableObserver : Component
{
    private InteractableReporter? reporter;

    protected abstract void OnInteractableChanged(bool value);

    protected override void Created()
    {
        reporter = Object.FindAbove<InteractableReporter>() ?? Object.FindAbove<Button>()!.Object.Add<InteractableReporter>();
        reporter.OnInteractableChanged += OnInteractableChanged;
        // A reporter that was there first has said so already.
        if (reporter.IsActiveAndOn) OnInteractableChanged(reporter.Get<Button>()!.Usable);
    }

    protected override void Destroyed()
    {
        if (reporter.Exists()) reporter.OnInteractableChanged -= OnInteractableChanged;
    }
}
