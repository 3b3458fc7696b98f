using Engine.Objects;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.Steps;

namespace InstructionsPlatform.PartsPanel;

/// <summary>Adds its own icon to items of the parts panel.</summary>
public interface IEopItemIconSubscriber
{
    public enum Variant { Small, Big }

    SceneObject? RequestTemplate(ElementOverviewGroupEntry eopItem, Variant variant);
    void Refresh(SceneObject eopItemInstance, ElementOverviewGroupEntry eopItem, IBricksWidgetPresentation bricksWidget);
    bool ShouldProcess(ElementOverviewGroupEntry eopItem, BiStep biStep);
    bool IsHeader(ElementOverviewGroupEntry eopItem);
}
