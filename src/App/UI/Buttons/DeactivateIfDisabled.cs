namespace App.UI.Buttons;

/// <summary>Shows its object only while the button can be used.</summary>
public sealed class DeactivateIfDisabled : InteractableObserver
{
    protected override void OnInteractableChanged(bool value) => Object.Active = value;
}
