using DesignSystem.Buttons;
using Engine.ThreeD;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Bricks;
using InstructionsPlatform.Chrome.TopPanel;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Themes;

namespace InstructionsPlatform.Moments;

internal sealed class BasicCustomizationAgent() : Agent<IBasicCustomizationControl, BasicCustomizationOptions>(static (made, options) =>
    new BasicCustomizationControl(made.Presentation<BasicCustomizationPresentation>(), made.Parent, options));

/// <summary>One variant of the step.</summary>
/// <param name="Index">0 is the step's main view.</param>
public readonly record struct CustomizationOption(int Index, ViewInfo ViewInfo, RenderTarget SnapshotTexture);

/// <summary>
/// Shows the variants of a step. The pictures are taken once for each visit of the step. The view of the steps decides which
/// variant is shown.
/// </summary>
public sealed class BasicCustomizationControl : Control<BasicCustomizationPresentation, Abstraction>, IBasicCustomizationControl
{
    private static readonly BasicCustomizationOptionsVisibilityChanged shown = new() { IsOptionsVisible = true }, hidden = new();

    private readonly BasicCustomizationOptions given;
    private readonly ITopPanelControl topPanel;
    private readonly List<CustomizationOption> options = [];
    private BiStep? step;
    private int selected = -1;

    public BasicCustomizationControl(BasicCustomizationPresentation presentation, IMediator parent, BasicCustomizationOptions given)
        : base(presentation, new(), parent)
    {
        this.given = given;
        presentation.HideImmediate();
        presentation.PreviewClicked += OpenOptions;
        presentation.CycleClicked += () => Request((selected + 1) % options.Count);
        presentation.CustomizationSelected += option => Choose(option.Index);
        topPanel = CreateChild<ITopPanelControl>(presentationRoot: presentation.OptionsArea);
        topPanel.SetButtons(new TopPanelButtonData
        {
            Id = "CrossButton",
            Options = ButtonVariants.CloseButton,
            Customization = given.FranchiseData,
            OnClick = () => Choose(selected),
        });
    }

    public void Prepare(BiStep incomingBiStep)
    {
        if (incomingBiStep != step) Forget();
    }

    public void Setup(BiStep contextToBiStep, ViewInfo currentViewInfo)
    {
        if (given.ImageService is not { } images || contextToBiStep is not { HasCustomization: true, IsLastInCurrentTimeline: false })
        {
            Forget();
            return;
        }
        if (contextToBiStep != step)
        {
            Forget();
            step = contextToBiStep;
            foreach (var view in (ViewInfo[])[step.MainView, .. step.ExtraViews]) options.Add(new(options.Count, view, Take(images, view)));
        }
        selected = options.FindIndex(option => option.ViewInfo == currentViewInfo);
        ShowNext();
        Presentation.ShowPreview(immediate: true);
    }

    public void SetCustomization(FranchiseData franchiseData) => topPanel.SetCustomization(franchiseData);

    public void Show(Action? onComplete = null)
    {
        if (step is not null && !Presentation.AreOptionsShown) Presentation.ShowPreview(immediate: false);
        onComplete?.Invoke();
    }

    public void ShowImmediate(Action? onComplete = null)
    {
        if (step is not null && !Presentation.AreOptionsShown) Presentation.ShowPreview(immediate: true);
        onComplete?.Invoke();
    }

    public void Hide(Action? onComplete = null) => Presentation.Hide(onComplete);

    public void HideImmediate(Action? onComplete = null)
    {
        Presentation.HideImmediate();
        onComplete?.Invoke();
    }

    protected override void OnDispose() => Forget();

    private RenderTarget Take(IImageService images, ViewInfo view)
    {
        var picture = images.GetViewInfoSnapshot(view, null, SnapshotSettings.Default with
        {
            OverrideTextureSize = given.PreviewImageResolution,
            OverrideExplosionMask = ExplosionMask.NoArrows,
            ClearBackground = true,
            IsFilled = true,
        });
        picture.Name = $"BasicCustomization_view_{view.Name}";
        return picture;
    }

    private void OpenOptions()
    {
        Presentation.HidePreview(immediate: true);
        Presentation.ShowOptions(options);
        Notify(shown);
    }

    /// <param name="index">−1 if the step shows none of the variants; the step then stays as it is.</param>
    private void Choose(int index)
    {
        Presentation.HideOptions();
        Notify(hidden);
        if (index >= 0) Request(index);
        else if (step is { CurrentView: var view }) Notify(new ViewChangeEventArgument { SelectedViewInfo = view });
    }

    private void Request(int index)
    {
        selected = index;
        ShowNext();
        Notify(new ViewChangeEventArgument { SelectedViewInfo = options[index].ViewInfo });
    }

    /// <summary>Shows the picture of the next variant, to which the button leads.</summary>
    private void ShowNext() => Presentation.SetPreview(options[(selected + 1) % options.Count].SnapshotTexture);

    private void Forget()
    {
        Presentation.HideImmediate();
        foreach (var option in options) option.SnapshotTexture.Dispose();
        options.Clear();
        step = null;
    }
}
