using InstructionsPlatform.Agents;
using InstructionsPlatform.Themes;

namespace InstructionsPlatform.Chrome.TopPanel;

/// <summary>A row of buttons along the upper edge, in a left and a right group. Each click is reported to the button's owner.</summary>
public interface ITopPanelControl : IControl, IShowHideControl
{
    /// <summary>Replaces all buttons.</summary>
    void SetButtons(params IReadOnlyList<TopPanelElementData> elements);
    void AddElement(TopPanelElementData element);
    void SetCustomization(FranchiseData? theme);
    void EnableButton(string buttonId);
    void DisableButton(string buttonId);
    void AddElement(ITopPanelElement element, TopPanelElementOptions options);

    /// <param name="destroyInstance">Whether the element's object is destroyed too.</param>
    void RemoveElement(ITopPanelElement element, bool destroyInstance = false);
}

internal sealed class TopPanelAgent() : Agent<ITopPanelControl>(static made =>
    new TopPanelControl(made.Presentation<TopPanelPresentation>(), new(), made.Parent, made.Service<Services.IAudioManager>()));
