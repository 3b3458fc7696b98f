using Engine;
using Engine.Controls;
using Engine.Objects;

namespace App.UI.Buttons;

/// <summary>Changes its look while the button on its object or on a parent cannot be used.</summary>
public abstract class InteractableObserver : Component
{
    private InteractableReporter? reporter;

    protected abstract void OnInteractableChanged(bool value);

    protected override void Created()
    {
        reporter = Object.FindAbove<InteractableReporter>() ?? Object.FindAbove<Button>()!.Object.Add<InteractableReporter>();
        reporter.OnInteractableChanged += OnInteractableChanged;
        // A reporter that already existed has reported the state before this observer was there.
        if (reporter.IsActiveAndOn) OnInteractableChanged(reporter.Get<Button>()!.Usable);
    }

    protected override void Destroyed()
    {
        if (reporter.Exists()) reporter.OnInteractableChanged -= OnInteractableChanged;
    }
}
