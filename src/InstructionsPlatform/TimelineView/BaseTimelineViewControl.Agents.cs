using DesignSystem.Buttons;
using Engine.Layout;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Callouts;
using InstructionsPlatform.Chrome.Attention;
using InstructionsPlatform.Chrome.TopPanel;
using InstructionsPlatform.Media;
using InstructionsPlatform.Moments;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.PartsPanel;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.StepChanges;
using InstructionsPlatform.StepView;
using RenderingCore.Quality;

namespace InstructionsPlatform.TimelineView;

// The parts of the view. Each takes its place beside one that is there already.
public partial class BaseTimelineViewControl
{
    private const string CloseButtonId = "TimelineView_CloseButtonId";

    private IImageService? imageService;
    private InputLocker inputLocker = null!;
    private ITopPanelControl topPanel = null!;
    private IAttentionPanelControl attentionPanel = null!;
    private IResetCameraControl resetCamera = null!;
    private ITrackingTouchEventsControl touches = null!;

    // Moments that only some sets have.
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

    protected IStepVisualizerControl StepVisualizer { get; private set; } = null!;
    protected IStepNavigationControl StepNavigation { get; private set; } = null!;
    protected IElementOverviewControl ElementOverview { get; private set; } = null!;

    /// <summary>Those that come and go together.</summary>
    private IReadOnlyList<IShowHideControl> ShowHideControls => [topPanel, attentionPanel, StepNavigation, .. customization is null ? (IShowHideControl[])[] : [customization]];

    private void CreateAgents()
    {
        var (theme, wholeScreen) = (options.FranchiseManager.CurrentFranchiseData, options.ExperienceOldScaleRootCanvas);
        var (width, height) = QualityManager.GetBaseScreenSize();
        var pictureSize = (width / 4, height / 4);
        var bottom = new SortOrderArgument { Insert = SortOrderArgument.InsertType.Bottom };

        StepVisualizer = CreateChild<IStepVisualizerControl, CreateStepVisualizerOptions>(
            new(new FranchiseStepVisualizerCustomization(theme), options.AppSettings.MaxRefreshRate), bottom, wholeScreen);
        StepVisualizer.Setup(Data.BricksMap.Values);
        var camera = StepVisualizer.GetStepCamera();
        if (camera is not null) imageService = new ImageService(camera, options.TimelineContext.ExplosionsManager);

        bagVisualizer = CreateOptional<IBagVisualizerControl, CreateBagVisualizerOptions>(new(camera), Above(StepVisualizer));
        bagVisualizer?.Hide();
        resetCamera = CreateChild<IResetCameraControl>(Above(StepVisualizer));
        topPanel = CreateChild<ITopPanelControl>(Above(this)); // all others of the view are below
        topPanel.SetButtons(new TopPanelButtonData { Id = CloseButtonId, Options = ButtonVariants.CloseButton, Customization = theme, OnClick = Close });
        ElementOverview = CreateChild<IElementOverviewControl, CreateElementOverviewOptions>(
            new(settings, PopupManager: null, imageService, options.FranchiseManager, CanShowBrickCount: !options.SkuInfo.IsFourPlus), Above(topPanel));
        StepNavigation = CreateChild<IStepNavigationControl, CreateStepNavigationOptions>(new(CanSlideForward: true, ProgressVisuals.ProgressSlider), Above(ElementOverview));
        attentionPanel = CreateChild<IAttentionPanelControl>(Below(ElementOverview));
        multiBuildPreview = CreateOptional<IMultiBuildPreviewControl, CreateMultiBuildPreviewOptions>(new(imageService, theme), Below(topPanel));
        conflictingElements = CreateOptional<IConflictingElementsControl, CreateConflictingElementsOptions>(new(options.FranchiseManager), Below(StepNavigation));
        conflictingElements?.SetImageService(imageService);
        videoPlayer = CreateOptional<IVideoPlayerControl, CreateVideoPlayerOptions>(new(settings), Below(StepNavigation));
        videoPlayer?.Hide();
        videoPlayer?.SetVideoMuted(!settings.GetVideoAudioStatus());
        videoPlayer?.SetSubtitlesVisible(settings.GetVideoSubtitlesStatus());
        imagePlayer = CreateOptional<IImagePlayerControl>(Above(StepVisualizer), wholeScreen);
        imagePlayer?.Hide();
        augmentations = CreateOptional<IAugmentationsControl>(Above((IControl?)videoPlayer ?? StepVisualizer), wholeScreen);
        choiceMoment = CreateOptional<IChoiceMomentControl>(Below(StepNavigation), wholeScreen);
        customization = CreateOptional<IBasicCustomizationControl, BasicCustomizationOptions>(new(imageService, pictureSize, theme), Below(ElementOverview), wholeScreen);
        rightVsWrong = CreateOptional<IRightVsWrongControl, RightVsWrongOptions>(new(imageService, pictureSize, options.TimelineContext.ExplosionsManager), Above(StepVisualizer), wholeScreen);
        if (options.AppSettings.EnableAlignmentElements) alignmentElements = CreateOptional<IAlignmentElementsControl, CreateAlignmentElementsOptions>(new(imageService, theme), Above(ElementOverview));
        if (camera is not null) clickIcon = CreateOptional<IClickIconControl, ClickIconOptions>(new(camera), Above(StepVisualizer));
        if (alignmentElements is not null) ElementOverview.AddEopIconSubscriber(alignmentElements.SetupEopItemSubscriber());
        if (conflictingElements is not null) ElementOverview.AddEopIconSubscriber(conflictingElements.SetupEopItemSubscriber(theme));
        touches = CreateChild<ITrackingTouchEventsControl>(bottom, wholeScreen);
        inputLocker = new(StepVisualizer, StepNavigation, ElementOverview);
    }

    private T? CreateOptional<T>(SortOrderArgument sortOrder, UiRect? root = null) where T : class, IControl =>
        AgentFactory.CanMake<CreateControlEventArgument<T>>() ? CreateChild<T>(sortOrder, root) : null;

    private T? CreateOptional<T, TOptions>(TOptions about, SortOrderArgument sortOrder, UiRect? root = null) where T : class, IControl =>
        AgentFactory.CanMake<CreateControlEventArgument<T, TOptions>>() ? CreateChild<T, TOptions>(about, sortOrder, root) : null;

    private static SortOrderArgument Above(IControl target) => new() { Insert = SortOrderArgument.InsertType.Above, Target = target.GetUIPresentationSortOrder() };
    private static SortOrderArgument Below(IControl target) => new() { Insert = SortOrderArgument.InsertType.Bellow, Target = target.GetUIPresentationSortOrder() };
}
