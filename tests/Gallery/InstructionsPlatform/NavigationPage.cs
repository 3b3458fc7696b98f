/*
 * Runs the navigation bar without a model: a nested mediator stands in for the step view and keeps
 * only a step number. Clicks and drags on the bar arrive in Notify, which calls Go; Go stores the
 * number and writes it back to the slider, the next button and a line of text. The page's states
 * call the same methods from outside, or address the bar directly.
 */
using Engine.Content;
using Engine.Controls;
using Engine.Objects;
using Engine.Pictures;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.Services;

namespace Gallery.InstructionsPlatform;

/// <summary>Only the bar below the model, with a timeline of numbers.</summary>
public sealed class NavigationPage : GalleryPage
{
    private Root root = null!;

    public override string Title => "Back, next, and the way through all steps";
    public override double BestAfter => 2;

    public override IEnumerable<PageState> States =>
    [
        new("Last step", () => root.Go(35)),
        new("First step", () => root.Go(0)),
        new("Bags", () => root.ShowBags([(0, 1), (12, 2), (24, 3)])),
        new("Many bags", () => root.ShowBags([(2, 1), (4, 2), (6, 3), (8, 4), (10, 5), (20, 6), (23, 7)])),
        new("All bags", () => root.ShowAllBags()),
        new("Words", () => root.Bar.SetNextButtonText("Let's build!")),
        new("Wait", () => root.Bar.SetWaitOnNextButton(true)),
        new("Done waiting", () => root.Bar.SetWaitOnNextButton(false)),
        new("Lend it", () => root.Lend()),
        new("Take it back", () => root.Bar.TakeBack()),
        new("Hide", () => root.Bar.Hide()),
        new("Show", () => root.Bar.Show()),
        new("Bar for the slider", () => root.UseBar()),
        new("Go on", () => root.Go(root.At + 5)),
        new("Go back", () => root.Go(root.At - 5)),
        new("Camera moved", () => root.Camera.Show()),
    ];

    public override void Build(SceneObject page)
    {
        page.Put<Picture>("Ground",
            static ground => ground.Sprite = Packaged.Load<Sprite>("StepViewFranchiseBackgrounds/gfx_steps_bg_grey")).Rect.Fill();
        // Created after the ground picture, and its constructor already builds the controls and
        // shows the first step.
        root = new(page);
        root.ShowBags([(0, 1), (12, 2), (24, 3)]);
    }

    private sealed class Root : IMediator
    {
        /// <summary>
        /// Index of the last step, counted from zero, so there are 36 steps.
        /// </summary>
        private const int Last = 35;

        private readonly AgentFactory factory;
        private readonly Label log;
        private readonly ControlFactory children;
        private readonly SceneObject page;

        public Root(SceneObject page)
        {
            this.page = page;
            log = page.PutLabel("Log", "", 24);
            log.Rect.Fill(24, 24, 24, 24);
            var services = new DependencyContainer();
            services.Bind<IAudioManager>(new AudioManager());
            // Needed before the first Create below, since Notify answers creation requests with
            // it.
            factory = new(new(new(), new(), new PlovoLocalizationService()), services);
            children = new ControlFactory(this, this);
            Bar = children.Create<IStepNavigationControl, CreateStepNavigationOptions>(new(true, ProgressVisuals.ProgressSlider),
                new(), page.Rect);
            Camera = children.Create<IResetCameraControl>(new(), page.Rect);
            // The slider is part of the bar, so it can be found only once the bar has been
            // created.
            Slider = page.FindBelow<SliderControl>()!;
            // Setup tells the bar the current and the last step before Go sets the slider's index.
            Bar.Setup(At, Last, -1, false);
            Go(At);
        }

        /// <summary>
        /// The initial value is in place before the constructor's body runs, so the page opens with
        /// "Step 27 of 36".
        /// </summary>
        public int At { get; private set; } = 26;
        public IStepNavigationControl Bar { get; private set; }
        public IResetCameraControl Camera { get; }
        public SliderControl Slider { get; }

        /// <summary>
        /// Handles creation requests as well as the user's input. The reset button has no camera to
        /// move here, so a click on it just hides it again.
        /// </summary>
        public void Notify(EventArgument argument)
        {
            switch (argument)
            {
                case CreateControlEventArgument request: factory.Create(request); break;
                case NextButtonClickedEventArgument: Go(At + 1); break;
                case BackButtonClickedEventArgument: Go(At - 1); break;
                case SliderDragEventArgument drag: Go(drag.SliderIndex); break;
                case ResetCameraButtonClickedEventArgument: Camera.Hide(); break;
            }
        }

        /// <summary>
        /// Every change of step goes through here, which keeps number, slider, button and text in
        /// agreement. Values out of range are clamped: from 33, five steps on give 35, not 38, and
        /// the next button then takes its look for the end.
        /// </summary>
        public void Go(int step)
        {
            At = Math.Clamp(step, 0, Last);
            Bar.SetSliderIndex(At);
            Bar.SetNextButtonLook(At == Last ? NextButtonLook.Complete : NextButtonLook.Classic);
            log.Text = $"Step {At + 1} of {Last + 1}";
        }

        /// <summary>
        /// Each pair holds the index of a step and the number of the bag that begins there: (12, 2)
        /// puts bag 2 and a dot at index 12. Grouped bags are hidden first, as the two displays
        /// exclude each other.
        /// </summary>
        public void ShowBags((int Step, int Bag)[] bags)
        {
            Slider.HideGroupedBags();
            Slider.ShowBags(bags);
            Slider.ShowBagsDots([.. bags.Select(static bag => bag.Step)]);
        }

        public void ShowAllBags()
        {
            // Clears the single bags before the groups appear, the reverse of ShowBags.
            Slider.HideBags();
            Slider.ShowGroupedBags([1, 2, 3, 4, 7, 8, 9, 10, 11, 15]);
        }

        /// <summary>
        /// Exchanges the bar for one with a progress bar. The old one is detached and disposed
        /// before its successor is created, and Setup carries the current step over.
        /// </summary>
        public void UseBar()
        {
            children.RemoveChild(Bar);
            Bar.Dispose();
            Bar = children.Create<IStepNavigationControl, CreateStepNavigationOptions>(new(true, ProgressVisuals.ProgressBar),
                new(), page.Rect);
            Bar.Setup(At, Last, -1, false);
        }

        public void Lend()
        {
            // Declared before it is assigned, because the callbacks passed to Take refer to the
            // loan that Take returns. Either button ends it.
            IDisposable? loan = null;
            loan = Bar.Take(new() { Slider = true, OnNext = () => loan?.Dispose(), OnPrevious = () => loan?.Dispose() });
        }
    }
}
