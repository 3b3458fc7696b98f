using System.Numerics;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Steps;
using ModelToolkit.Model;

namespace InstructionsPlatform.StepView;

/// <summary>Asks the builder to check whether the model stands right so far.</summary>
public interface IAlignmentValidationControl : IControl
{
    void Show(ViewInfo viewInfo, IEnumerable<SceneBrick> bricksAlreadyIntroduced);
    void Hide();

    /// <summary>The position in the scene where icons have room below the check's own ones.</summary>
    Vector3 GetAlignmentValidationBottomIconsPosition();
}
