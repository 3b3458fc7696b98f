using DeviceSdk.Devices;
using Engine.Objects;

namespace App.UI.Navigation.Screens;

/// <summary>Carries the return target through the figure roster, pairing and its help.</summary>
public sealed class ScreenParameterDevicePairing : ScreenParameter
{
    public TransitionConfigType ReturnTargetTransitionOut { get; set; } = TransitionConfigType.SlideOutToBottom;
    public TransitionConfigType ReturnTargetTransitionIn { get; set; } = TransitionConfigType.None;
    public UiScreenType ReturnScreenType { get; set; }

    /// <summary>The figure that is being connected.</summary>
    public IZEKODevice? Device { get; set; }

    /// <summary>Is hidden once the new screen has arrived.</summary>
    public SceneObject? PreviousScreen { get; set; }
    public UiScreenType PreviousScreenType { get; set; }
}
