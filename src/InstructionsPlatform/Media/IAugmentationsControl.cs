using InstructionsPlatform.Agents;
using InstructionsPlatform.Sets;

namespace InstructionsPlatform.Media;

/// <summary>Headlines and hints over a film or a picture.</summary>
public interface IAugmentationsControl : IControl
{
    void Show(IEnumerable<StoryItemAugmentationData> augmentations);
    void Hide();
}
