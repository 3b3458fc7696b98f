using InstructionsPlatform.Agents;
using InstructionsPlatform.Services;
using InstructionsPlatform.Themes;

namespace InstructionsPlatform.Chrome.TopPanel;

public sealed class TopPanelControl(TopPanelPresentation presentation, Abstraction abstraction, IMediator parent,
    IAudioManager audioManager)
    : ShowHideControl<TopPanelPresentation, Abstraction>(presentation, abstraction, parent), ITopPanelControl
{
    private const string ButtonSound = "TopPanel.buttonSound";

    private readonly List<ITopPanelElement> additionalElements = [];

    public void SetButtons(params IReadOnlyList<TopPanelElementData> elements)
    {
        Presentation.ClearButtons();
        foreach (var element in elements) AddElement(element);
    }

    public void AddElement(TopPanelElementData element)
    {
        switch (element)
        {
            case TopPanelButtonData button:
                Presentation.AddButton(button, () =>
            {
                button.OnClick?.Invoke();
                audioManager.PlaySfx(ButtonSound);
            }); break;
            case TopPanelToggleData toggle:
                Presentation.AddToggle(toggle, value =>
            {
                toggle.OnToggle?.Invoke(value);
                audioManager.PlaySfx(ButtonSound);
            }); break;
        }
    }

    public void SetCustomization(FranchiseData? theme) => Presentation.SetCustomization(theme);
    public void EnableButton(string buttonId) => Presentation.SetActive(buttonId, true);
    public void DisableButton(string buttonId) => Presentation.SetActive(buttonId, false);

    public void AddElement(ITopPanelElement element, TopPanelElementOptions options)
    {
        RemoveElement(element);
        additionalElements.Add(element);
        element.Destroyed += OnDestroyed;
        Presentation.Host(element.RectTransform, options);
    }

    public void RemoveElement(ITopPanelElement element, bool destroyInstance = false)
    {
        if (!additionalElements.Remove(element)) return;
        element.Destroyed -= OnDestroyed;
        if (destroyInstance) element.RectTransform.Object.Destroy();
        else Presentation.GiveBack(element.RectTransform);
    }

    protected override void OnDispose()
    {
        for (var i = additionalElements.Count - 1; i >= 0; i--) additionalElements[i].OnTopPanelDispose();
    }

    private void OnDestroyed(ITopPanelElement element) => RemoveElement(element);
}
