/*
 * Shows a set in a timeline view that derived pages drive. Build prepares the services and the
 * factory, then starts Begin, in which a derived page picks a set and passes it to Load. Load
 * replaces Timeline and View together, and both are null until the new set is there. Notify
 * answers requests for controls with the factory, so an override has to pass such requests on.
 */
using Engine.Objects;
using Engine.ThreeD;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Loading;
using InstructionsPlatform.Moments.Choices;
using InstructionsPlatform.Services;
using InstructionsPlatform.Settings;
using InstructionsPlatform.Themes;
using InstructionsPlatform.Timeline;
using InstructionsPlatform.TimelineView;
using ModelToolkit.Ostrel;
using ProductGlue;
using RenderingCore;
using RenderingCore.Cameras;

namespace Gallery.InstructionsPlatform;

/// <summary>A set in the complete instruction view, as a child builds it.</summary>
public abstract class StepsPage : GalleryPage, IMediator
{
    private AgentFactory factory = null!;

    private protected SceneObject Root { get; private set; } = null!;
    private protected IBaseTimelineViewControl? View { get; private set; }
    private protected TimelineContext? Timeline { get; private set; }

    /// <summary>The numbers of the bags that are already open and interrupt the steps no more.</summary>
    private protected virtual IReadOnlyList<int> OpenedBags => [];

    public override void Build(SceneObject root)
    {
        (Root, View, Timeline) = (root, null, null);
        var services = new DependencyContainer();
        services.Bind<IAudioManager>(new AudioManager());
        services.Bind<IZorvOstrelService>(new ZorvOstrelService(15, new NoContentKeys()));
        services.Bind<IPlatformAppSettingsController>(new PlatformAppSettingsController(PersistenceFactory.CreateNoPersistence(),
            static () => new() { brickPreview = false }));
        services.Bind(new DebugSettingsController());
        factory = new(new(new(), new(), new PlovoLocalizationService()), services);
        // The task is not awaited, so Build can return while the set is still loading; until then
        // View and Timeline are null.
        _ = Begin();
    }

    public virtual void Notify(EventArgument argument)
    {
        if (argument is CreateControlEventArgument request) factory.Create(request);
    }

    private protected abstract Task Begin();

    /// <summary>Loads a set and shows it in place of the previous one.</summary>
    private protected async Task Load(string set, string path = SubBuildLoader.MODULAR_PATH_NAME, ChoiceImplementation? choices = null)
    {
        // The view goes before the timeline that it was given. Both are null before the await, so
        // a state chosen during loading finds no view instead of a disposed one.
        View?.Dispose();
        Timeline?.Cleanup();
        (Timeline, View) = (null, null);
        Timeline = await SetTimeline.Load(set, QelExperience.GetCameraOffsets(), path);
        var theme = FranchiseData.FromResources("Fennix");
        // OpenedBags is read anew for each load. The default path becomes a null selection;
        // another one, such as "Duck or Boat", is passed on as it is.
        View = new ControlFactory(this, this).Create<IBaseTimelineViewControl, QELTimelineOptions>(new()
        {
            AppSettings = new ZorvAppSettings(),
            FranchiseManager = new(theme),
            FranchiseData = theme,
            OpenedBags = [.. OpenedBags],
            TimelineContext = Timeline,
            SkuInfo = new() { Id = set, SubModels = [] },
            TimelineSelectionFlags = new(null, path == SubBuildLoader.MODULAR_PATH_NAME ? null : path),
            Choices = choices,
        }, new() { Insert = SortOrderArgument.InsertType.Bottom }, Root.Rect);
        Pipeline.Current = Scenes.FindAny<ZRPCamera>()!.Own(new ZekoRenderPipelineAsset().CreatePipeline());
    }

    /// <summary>
    /// Does nothing while a set is loading, as View is null then.
    /// </summary>
    private protected void Next() => View?.HandleDebugRequest(new DebugRequestClickNextStepButton());
}
