/*
 * Connects the card of look-alike parts with the rest of the program. Opening the card goes
 * through its own command, which also reports the start and end of the use, while the general show
 * commands only complete their callback. The control also creates the subscriber that puts buttons
 * on parts in the panel, and passes theme changes and clearing on to both the card and those
 * buttons.
 */
using InstructionsPlatform.Agents;
using InstructionsPlatform.Chrome.TopPanel;
using InstructionsPlatform.PartsPanel;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.Themes;
using ModelToolkit.Drafts;

namespace InstructionsPlatform.Callouts;

internal sealed class ConflictingElementsAgent() : Agent<IConflictingElementsControl, CreateConflictingElementsOptions>(static (made, _) =>
{
    var presentation = made.Presentation<ConflictingElementsPresentation>();
    presentation.Veil.PutBehind<TopPanelPresentation>(presentation.GetSortingManager());
    return new ConflictingElementsControl(presentation, made.Parent);
});

public sealed class ConflictingElementsControl : Control<ConflictingElementsPresentation, Abstraction>, IConflictingElementsControl
{
    private readonly HelpFeatureUse use;
    /// <summary>
    /// Created by the first setup and returned again by later ones, so it is null until then.
    /// </summary>
    private ConflictingElementsEopItemIconSubscriber? icons;

    public ConflictingElementsControl(ConflictingElementsPresentation presentation, IMediator parent)
        : base(presentation, new(), parent) => use = new("ConflictingElements", Notify);

    public void ShowConflictingElements(IReadOnlyList<BrickInfo> conflicts, ConflictingElementsEventArgument request, Action onClosed)
    {
        use.Opened();
        // The presentation also runs this callback when the card cannot be opened, so each
        // reported opening is followed by a closing.
        Presentation.Open(conflicts, request, () =>
        {
            use.Closed();
            onClosed();
        });
    }

    public void SetImageService(IImageService? imageService) => Presentation.SetImageService(imageService);
    public IEopItemIconSubscriber SetupEopItemSubscriber(FranchiseData franchiseData) =>
        icons ??= new(Presentation.Object, Notify, use.Offered);

    public void SetCustomization(FranchiseData franchiseData)
    {
        // A colour with zero alpha leaves the present veil colour in place.
        if (franchiseData.BxLight.A > 0) Presentation.SetVeilColor(franchiseData.BxLight);
        icons?.ApplyFranchise(franchiseData);
    }

    public void Clear()
    {
        Presentation.HideImmediate();
        icons?.ForgetStep();
    }

    // The card needs a part to show, so it is opened only by its own command.
    public void Show(Action? onComplete = null) => onComplete?.Invoke();
    public void ShowImmediate(Action? onComplete = null) => onComplete?.Invoke();
    public void Hide(Action? onComplete = null) => Presentation.Hide(onComplete);

    public void HideImmediate(Action? onComplete = null)
    {
        Presentation.HideImmediate();
        onComplete?.Invoke();
    }

    protected override void OnDispose() => Clear();
}
