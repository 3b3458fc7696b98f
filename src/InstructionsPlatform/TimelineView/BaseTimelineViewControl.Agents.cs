using DesignSystem.Buttons;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Callouts;
using InstructionsPlatform.Chrome.Attention;
using InstructionsPlatform.Chrome.TopPanel;
using InstructionsPlatform.Media;
using InstructionsPlatform.Moments;
using InstructionsPlatform.Moments.Bags;
using InstructionsPlatform.Moments.Choices;
using InstructionsPlatform.Moments.Copies;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.PartsPanel;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.StepChanges;
using InstructionsPlatform.StepView;
using RenderingCore.Quality;

namespace InstructionsPlatform.TimelineView;

// Creates the controls of the view. Each one is placed relative to one that exists already.
public partial class BaseTimelineViewControl
{
    private const string CloseButtonId = "TimelineView_CloseButtonId";

    private IImageService? imageService;
    private InputLocker inputLocker = null!;
    private ITopPanelControl topPanel = null!;
    private IAttentionPanelControl attentionPanel = null!;
    private IResetCameraControl resetCamera = null!;
    private ITrackingTouchEventsControl touches = null!;

    // Controls that only some sets need.
    private IBagVisualizerControl? bagVisualizer;
    private IMultiBuildPreviewControl? multiBuildPreview;
    private IConflictingElementsControl? conflictingElements;
    private IVideoPlayerControl? videoPlayer;
    private IImagePlayerControl? imagePlayer;
    private IAugmentationsControl? augmentations;
    private IChoiceMomentControl? choiceMoment;
    private IBasicCustomizationControl? customization;
    private IRightVsWrongControl? rightVsWrong;
    private IAlignmentElementsControl? alignmentElements;
    private IClickIconControl? clickIcon;
    private IAdvancedCalloutsControl? advancedCallouts;

    protected IStepVisualizerControl StepVisualizer { get; private set; } = null!;
    protected IStepNavigationControl StepNavigation { get; private set; } = null!;
    protected IElementOverviewControl ElementOverview { get; private set; } = null!;

    /// <summary>The controls that are shown and hidden together.</summary>
    private IReadOnlyList<IShowHideControl> ShowHideControls =>
        [topPanel, attentionPanel, StepNavigation, .. customization is null ? (IShowHideControl[])[] : [customization]];

    private void CreateAgents()
    {
        var settings = Abstraction.PlatformAppSettingsController;
        var (theme, wholeScreen) = (options.FranchiseManager.CurrentFranchiseData, options.ExperienceOldScaleRootCanvas);
        var (width, height) = QualityManager.GetBaseScreenSize();
        var pictureSize = (width / 4, height / 4);
        var bottom = new SortOrderArgument { Insert = SortOrderArgument.InsertType.Bottom };

        StepVisualizer = CreateChild<IStepVisualizerControl, CreateStepVisualizerOptions>(
            new(new FranchiseStepVisualizerCustomization(theme), options.AppSettings.MaxRefreshRate), bottom, wholeScreen);
        StepVisualizer.Setup(Data.BricksMap.Values);
        var camera = StepVisualizer.GetStepCamera();
        if (camera is not null) imageService = new ImageService(camera, options.TimelineContext.ExplosionsManager);

        bagVisualizer = CreateOptionalChild<IBagVisualizerControl, CreateBagVisualizerOptions>(new(camera), Above(StepVisualizer));
        bagVisualizer?.Hide();
        resetCamera = CreateChild<IResetCameraControl>(Above(StepVisualizer));
        topPanel = CreateChild<ITopPanelControl>(Above(this)); // the controls created so far are all below the view itself
        topPanel.SetButtons(new TopPanelButtonData
        {
            Id = CloseButtonId,
            Options = ButtonVariants.CloseButton,
            Customization = theme,
            OnClick = Close,
        });
        ElementOverview = CreateChild<IElementOverviewControl, CreateElementOverviewOptions>(
            new(settings, PopupManager: null, imageService, options.FranchiseManager, CanShowBrickCount: !options.SkuInfo.IsFourPlus),
            Above(topPanel));
        StepNavigation = CreateChild<IStepNavigationControl, CreateStepNavigationOptions>(new(CanSlideForward: true,
            ProgressVisuals.ProgressSlider), Above(ElementOverview));
        attentionPanel = CreateChild<IAttentionPanelControl>(Below(ElementOverview));
        multiBuildPreview = CreateOptionalChild<IMultiBuildPreviewControl, CreateMultiBuildPreviewOptions>(new(imageService, theme),
            Below(topPanel));
        conflictingElements = CreateOptionalChild<IConflictingElementsControl, CreateConflictingElementsOptions>(
            new(options.FranchiseManager), Below(StepNavigation));
        conflictingElements?.SetImageService(imageService);
        videoPlayer = CreateOptionalChild<IVideoPlayerControl, CreateVideoPlayerOptions>(new(settings), Below(StepNavigation));
        videoPlayer?.Hide();
        imagePlayer = CreateOptionalChild<IImagePlayerControl>(Above(StepVisualizer), wholeScreen);
        imagePlayer?.Hide();
        augmentations = CreateOptionalChild<IAugmentationsControl>(Above((IControl?)videoPlayer ?? StepVisualizer), wholeScreen);
        choiceMoment = CreateOptionalChild<IChoiceMomentControl>(Below(StepNavigation), wholeScreen);
        customization = CreateOptionalChild<IBasicCustomizationControl, BasicCustomizationOptions>(new(imageService, pictureSize, theme),
            Below(ElementOverview), wholeScreen);
        rightVsWrong = CreateOptionalChild<IRightVsWrongControl, RightVsWrongOptions>(new(imageService, (width / 2, height / 2),
            options.TimelineContext.ExplosionsManager), Above(StepVisualizer), wholeScreen);
        if (options.AppSettings.EnableAlignmentElements)
            alignmentElements = CreateOptionalChild<IAlignmentElementsControl, CreateAlignmentElementsOptions>(new(imageService, theme),
                Above(ElementOverview));
        if (camera is not null) clickIcon = CreateOptionalChild<IClickIconControl, ClickIconOptions>(new(camera), Above(StepVisualizer));
        advancedCallouts = CreateOptionalChild<IAdvancedCalloutsControl, AdvancedCalloutsOptions>(new(imageService, theme),
            Above(StepVisualizer), wholeScreen);
        if (alignmentElements is not null) ElementOverview.AddEopIconSubscriber(alignmentElements.SetupEopItemSubscriber());
        if (conflictingElements is not null) ElementOverview.AddEopIconSubscriber(conflictingElements.SetupEopItemSubscriber(theme));
        CreateOptionalChild<IZoomPanRotateTutorialControl, ZoomPanRotateTutorialCreateOptions>(new(CanTurnModel), Above(StepVisualizer))
            ?.StartShowTimer();
        touches = CreateChild<ITrackingTouchEventsControl>(bottom, wholeScreen);
        inputLocker = new(StepVisualizer, StepNavigation, ElementOverview);
    }

    private static SortOrderArgument Above(IControl target) =>
        new() { Insert = SortOrderArgument.InsertType.Above, Target = target.GetUIPresentationSortOrder() };
    private static SortOrderArgument Below(IControl target) =>
        new() { Insert = SortOrderArgument.InsertType.Bellow, Target = target.GetUIPresentationSortOrder() };
}
