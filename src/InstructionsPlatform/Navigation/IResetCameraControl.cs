using InstructionsPlatform.Agents;

namespace InstructionsPlatform.Navigation;

/// <summary>One button that brings the step's own view back when one has turned the model away.</summary>
public interface IResetCameraControl : IControl
{
    void Show();
    void Hide();
    void OnResetCameraButtonClicked();
}

public sealed class ResetCameraButtonClickedEventArgument : EventArgument;
