using InstructionsPlatform.Agents;

namespace InstructionsPlatform.Navigation;

/// <summary>A button that restores the step's own view after the user has turned the model.</summary>
public interface IResetCameraControl : IControl
{
    void Show();
    void Hide();
    void OnResetCameraButtonClicked();
}

public sealed class ResetCameraButtonClickedEventArgument : EventArgument;
