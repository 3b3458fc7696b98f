using InstructionsPlatform.Agents;
using InstructionsPlatform.Sets;

namespace InstructionsPlatform.Media;

/// <summary>Shows headlines and hints over a film or a picture.</summary>
public interface IAugmentationsControl : IControl
{
    void Show(IEnumerable<StoryItemAugmentationData> augmentations);
    void Hide();
}
