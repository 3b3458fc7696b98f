using InstructionsPlatform.Agents;

namespace InstructionsPlatform.StepView;

/// <summary>Asks whether the step's picture is drawn in every frame at the moment.</summary>
public sealed class DebugRequestIsOdrActive : DebugRequest;
