using Engine.Controls;
using Engine.Objects;

namespace App.UI.Buttons;

/// <summary>Reports whether the button beside it can be used: whenever it is switched on, and at every change.</summary>
public sealed class InteractableReporter : Component
{
    private Button button = null!;

    public event Action<bool>? OnInteractableChanged;

    public bool PreviouslyInteractable
    {
        get;
        set
        {
            field = value;
            OnInteractableChanged?.Invoke(value);
        }
    }

    protected override void Created() => button = Get<Button>()!;
    protected override void Enabled() => PreviouslyInteractable = button.Usable;

    protected override void EachFrame()
    {
        if (button.Usable != PreviouslyInteractable) PreviouslyInteractable = button.Usable;
    }
}
