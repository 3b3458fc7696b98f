using Engine.Objects;

namespace App.Figures.Connecting.Screens.Cards;

/// <summary>Shows one of three marks: the figure can be connected, is connecting, or is connected.</summary>
public sealed class DeviceConnectionStatusIndicator : Component
{
    [Designed] public SceneObject ready = null!, connecting = null!, connected = null!;

    public void Ready() => Show(ready);
    public void Connecting() => Show(connecting);
    public void Connected() => Show(connected);

    private void Show(SceneObject shown)
    {
        foreach (var mark in (ReadOnlySpan<SceneObject>)[ready, connecting, connected]) mark.Active = mark == shown;
    }
}
