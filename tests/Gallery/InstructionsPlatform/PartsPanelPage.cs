/*
 * Shows the parts panel and the step bar over the steps of real sets. Build makes a Root, which
 * creates the bar, starts the first Load and then serves the page states. Load replaces the
 * timeline and the panel, and then calls Next to choose a first step. Next and ShowAll set the
 * shared step index before they call ShowModel, which shows that step's bricks, places the camera
 * and returns the step for the panel. Until the first set has loaded there is no timeline, and the
 * step changes return without doing anything.
 */
using Engine.Controls;
using Engine.Devices;
using Engine.Maths;
using Engine.Objects;
using Gallery.RenderingCore;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Chrome;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.PartsPanel;
using InstructionsPlatform.Services;
using InstructionsPlatform.Settings;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.StepView;
using InstructionsPlatform.Timeline;
using ModelToolkit.Model;

namespace Gallery.InstructionsPlatform;

/// <summary>The panel beside the model, with the parts of real steps.</summary>
public sealed class PartsPanelPage : GalleryPage
{
    /// <summary>
    /// Replaced by each Build. The states read the field only when they run, so they act on the
    /// latest root.
    /// </summary>
    private Root root = null!;

    public override string Title => "Which parts a step needs";
    public override double BestAfter => 3;

    public override IEnumerable<PageState> States =>
    [
        new("Next step", () => root.Next(_ => true)),
        new("Next bag", () => root.NextBag()),
        new("Next with a sticker", () => root.Next(step => step.EopBricks.Any(brick => brick.IsStickerBrick))),
        new("Next with something built", () => root.Next(step => step.SubBuilds.Count > 0)),
        new("Next with many parts", () => root.Next(step => step.EopBricks.DistinctBy(SceneBrickExtensions.GetGroupKey).Count() > 5)),
        .. Enum.GetValues<ElementOverviewState>().Select(state => new PageState($"{state}", () => root.Show(state))),
        new("All parts of the set", () => root.ShowAll()),
        new("Next set", () => root.NextSet()),
    ];

    public override void Build(SceneObject page) => root = new(page);

    private sealed class Root : IMediator
    {
        private readonly StepCamera camera = StepCamera.New();
        private readonly AgentFactory factory;
        private readonly IStepNavigationControl bar;
        private readonly ControlFactory children;
        private readonly SceneObject page;
        /// <summary>
        /// Kept across sets: Load gives this same controller to each new panel, so a state chosen
        /// in Show is still the preferred one after a change of set.
        /// </summary>
        private readonly PlatformAppSettingsController choices = new(PersistenceFactory.CreateNoPersistence(),
            static () => new() { brickPreview = false });
        private IElementOverviewControl? panel;
        private TimelineContext? timeline;
        /// <summary>
        /// Indexes into SetTimeline.Sets and into the steps of the loaded set. The step index is -1
        /// only for the moment between its reset in Load and the first Next.
        /// </summary>
        private int set, at;

        public Root(SceneObject page)
        {
            (this.page, children) = (page, new(this, this));
            // The background of the bar.
            page.Put<Shape>("Ground", static bar => bar.Tint = Color.Hex("8ABADA")).Rect.Pin(default, default,
                new(Device.Points.X, Device.IsTablet ? 136 : 104));
            var services = new DependencyContainer();
            services.Bind<IAudioManager>(new AudioManager());
            // Must be set before the bar is created, as Notify hands requests for controls to it.
            factory = new(new(new(), new(), new PlovoLocalizationService()), services);
            bar = children.Create<IStepNavigationControl, CreateStepNavigationOptions>(new(true, ProgressVisuals.ProgressSlider),
                new(), page.Rect);
            // The task isn't awaited, so the constructor returns while the set is still loading.
            _ = Load(SetTimeline.Sets.ToList().IndexOf("81201"));
        }

        public void Notify(EventArgument argument)
        {
            if (argument is CreateControlEventArgument request) factory.Create(request);
            if (argument is NextButtonClickedEventArgument) Next(_ => true);
        }

        /// <summary>
        /// Moves forward to the next step that matches and starts over after the last one: from
        /// index 9 of 10 steps it tries 0 next. The Exists test comes first because the loop would
        /// never end without a match. As the index moves before it is tested, the current step is
        /// tried last.
        /// </summary>
        public void Next(Predicate<QbxfStep> isMeant)
        {
            if (timeline?.TimelineData.Steps is not { } steps || !steps.Exists(isMeant)) return;
            do at = (at + 1) % steps.Count;
            while (!isMeant(steps[at]));
            panel!.SetStepInfo(ShowModel(), seamless: false);
            bar.SetSliderIndex(at);
        }

        /// <summary>
        /// Compares only the first bag of a step and skips steps without bags. From a step in bag 2
        /// it goes on to the first later step whose first bag isn't 2. A current step without bags
        /// counts as 0. The switch animation is on only during this one change, so that ordinary
        /// steps don't play it.
        /// </summary>
        public void NextBag()
        {
            var before = timeline?.TimelineData.Steps[at].Bags.FirstOrDefault() ?? 0;
            panel?.EnableBagSwitchAnimation(true);
            Next(step => step.Bags.Count > 0 && step.Bags[0] != before);
            panel?.EnableBagSwitchAnimation(false);
        }

        public void Show(ElementOverviewState state)
        {
            // Hidden isn't saved as the preferred state, so the preference keeps the last visible
            // one.
            if (state != ElementOverviewState.Hidden) choices.SetElementOverviewPreferredState(state);
            panel?.Show(state);
        }

        public void ShowAll()
        {
            if (timeline is not { TimelineData: var data }) return;
            // ShowModel reads this index, so the model and the camera are those of the last step,
            // while the panel gets the list of all bricks. A later Next starts over at the first
            // step.
            at = data.Steps.Count - 1;
            panel!.SetStepInfo(new WholeSet(ShowModel(), data.SceneBricksList), seamless: false);
        }

        public void NextSet() => _ = Load(set + 1);

        /// <summary>
        /// Lets go of the old panel and timeline before it loads, and makes a new panel afterwards,
        /// since the image service needs the explosions manager of the new timeline. Numbers past
        /// the end wrap around, so NextSet can simply add one.
        /// </summary>
        private async Task Load(int number)
        {
            panel?.Dispose();
            timeline?.Cleanup();
            set = number % SetTimeline.Sets.Count;
            // The padding is in pixels but the height of the bar is in points, hence the factor:
            // 104 points at a density of 2 are 208 pixels. The heights must match those of the
            // ground shape in the constructor.
            var density = Device.Density;
            timeline = await SetTimeline.Load(SetTimeline.Sets[set],
                new(ElementOverviewPresentation.GetCameraPadding(), (Device.IsTablet ? 136 : 104) * density, 0, 0));
            panel = children.Create<IElementOverviewControl, CreateElementOverviewOptions>(
                new(choices, null, new ImageService(camera, timeline.ExplosionsManager), new(FranchiseData.Default()),
                    CanShowBrickCount: true), new(), page.Rect);
            bar.Setup(0, timeline.TimelineData.Steps.Count - 1, timeline.TimelineData.Steps.Count - 1, true);
            // Next adds one before it tests a step, so from -1 it begins with step 0.
            at = -1;
            // Goes to the first step with more than three kinds of parts, or else to the first step.
            Next(timeline.TimelineData.Steps.Find(step =>
                step.EopBricks.DistinctBy(SceneBrickExtensions.GetGroupKey).Count() > 3) is { } full ? full.Equals : static _ => true);
        }

        private QbxfStep ShowModel()
        {
            var (data, step) = (timeline!.TimelineData, timeline.TimelineData.Steps[at]);
            // Hides the whole set first, or else bricks of the step shown before would stay
            // visible.
            VisibilityManager.SetVisibility(data.SceneBricksList, SceneBrickVisibility.Hidden);
            VisibilityManager.SetVisibility(step.MainView.ActiveBricks, SceneBrickVisibility.Visible);
            // The near and far planes follow the distance to the focus point: 100 gives 60 and
            // 160, while 30 gives 1 and 90, as the near plane never comes closer than 1. Changed
            // is called after all these values are set.
            var (from, eye) = (step.MainView.CameraData!, camera.LocalCamera);
            (eye.Place.Position, eye.Place.Rotation, eye.FieldOfView) = (from.Position, from.Rotation, from.Fov);
            (eye.Near, eye.Far) = (MathF.Max(from.FocusPointDistance - 40, 1), from.FocusPointDistance + 60);
            camera.Changed();
            return step;
        }
    }

    /// <summary>A step that needs all parts of the set.</summary>
    private sealed class WholeSet : BiStep
    {
        /// <summary>
        /// Takes both views from the last step, so only the list of needed parts differs from it.
        /// </summary>
        public WholeSet(BiStep last, IReadOnlyList<SceneBrick> bricks)
        {
            EopBricks = bricks;
            MainView = last.MainView;
            CurrentView = last.MainView;
        }

        public override IReadOnlyList<SceneBrick> EopBricks { get; }
    }
}
