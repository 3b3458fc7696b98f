using InstructionsPlatform.Agents;
using InstructionsPlatform.Sets;
using ModelToolkit.Assets;

namespace InstructionsPlatform.Media;

public enum InspirationalButtonType { BrickSeparator, Left, Center, Right }

internal sealed class AugmentationsAgent()
    : Agent<IAugmentationsControl>(static made =>
        new AugmentationsControl(made.Presentation<AugmentationsPresentation>(), new(), made.Parent));

/// <summary>Shows buttons that each open a card with a picture. Only one card is open at a time.</summary>
public sealed class AugmentationsControl : Control<AugmentationsPresentation, Abstraction>, IAugmentationsControl
{
    private readonly Dictionary<InspirationalButtonType, StoryItemPopupButton> buttons = [];
    private string legal = "";
    private TextureAsset? picture;

    public AugmentationsControl(AugmentationsPresentation presentation, Abstraction abstraction, IMediator parent)
        : base(presentation, abstraction, parent)
    {
        presentation.HideImmediate();
        presentation.AugmentationButtonClicked += ShowPopup;
        presentation.ClosePopupButtonClicked += ClosePopup;
    }

    public void Show(IEnumerable<StoryItemAugmentationData> augmentations)
    {
        StoryItemAugmentationData[] shown = [.. augmentations.Where(static one => one is { IsEmpty: false })];
        if (shown.Length == 0) return;
        Hide();
        foreach (var one in shown)
        {
            if (one is StoryItemAugmentationHeadline headline)
                Presentation.ShowHeadline(headline.Text?.Text ?? "", headline.Subtitle?.Text ?? "");
            if (one is StoryItemAugmentationPopup popup) SetButtons(popup);
        }
        Presentation.ShowImmediate();
    }

    public void Hide()
    {
        ClosePopup();
        buttons.Clear();
        Presentation.HideImmediate();
    }

    protected override void OnDispose() => Unload();

    private void SetButtons(StoryItemAugmentationPopup popup)
    {
        buttons.Clear();
        legal = popup.LegalSubtitle?.Text ?? "";
        Set(InspirationalButtonType.BrickSeparator, popup.BrickSeperatorButton);
        Set(InspirationalButtonType.Left, popup.LeftTriggerButton);
        Set(InspirationalButtonType.Center, popup.CenterTriggerButton);
        Set(InspirationalButtonType.Right, popup.RightTriggerButton);
        Presentation.ShowButtons(buttons.ContainsKey);

        void Set(InspirationalButtonType type, StoryItemPopupButton? button)
        {
            if (button is { IsEmpty: false }) buttons[type] = button;
        }
    }

    private void ShowPopup(InspirationalButtonType type)
    {
        if (!buttons.TryGetValue(type, out var button)) return;
        Unload();
        if (button.BackgroundImageReference?.Url is { Length: > 0 } address) picture = CachedPicture.Load(address);
        Presentation.ShowPopup(button.Headline?.Text ?? "", picture?.Texture, legal);
    }

    private void ClosePopup()
    {
        Presentation.HidePopup();
        Unload();
    }

    private void Unload()
    {
        picture?.UnloadResources();
        picture = null;
    }
}
