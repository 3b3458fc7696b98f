/*
 * Tries out the frame around the instructions: loading screen, pop-ups, settings, attention panel
 * and languages. The nested Root creates the controls through one factory and receives their
 * messages in Notify. Each page state calls a method of Root, and answers are added to a log
 * behind the controls. At most one loading routine is current; methods that show something else
 * stop it first, or it would go on reporting and log its end.
 */
using System.Collections;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Objects;
using Engine.Pictures;
using Engine.Time;
using Foundation.Events;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Chrome.Attention;
using InstructionsPlatform.Chrome.LoadingScreen;
using InstructionsPlatform.Chrome.Popups;
using InstructionsPlatform.Chrome.Settings;
using InstructionsPlatform.Services;
using InstructionsPlatform.Settings;
using InstructionsPlatform.Themes;

namespace Gallery.InstructionsPlatform;

/// <summary>The loading screen with progress from two sources, one of them unsteady, and pop-ups ordered by urgency.</summary>
public sealed class ChromePage : GalleryPage
{
    private Root root = null!;

    public override string Title => "Loading screen and pop-ups of the instructions";

    /// <summary>
    /// The fixed states are followed by one for each language in the text tables.
    /// </summary>
    public override IEnumerable<PageState> States =>
    [
        new("Load", () => root.Load()),
        new("No internet", () => root.Ask("SkuFailedNoInternetPopup")),
        new("Failed", () => root.Ask("SkuFailedPopup")),
        new("No such set", () => root.Ask("SkuDoesNotExist")),
        new("Update (more urgent)", () => root.Ask("UpdateAppPopup")),
        new("Two buttons", () => root.AskOwn("Keep your steps?", "You are at step 12 of 40.", "Keep", "Start over")),
        new("Fly in", () => root.FlyIn()),
        new("Settings", () => root.ShowSettings()),
        new("Attention", () => root.Warn()),
        new("Long words",
            () => root.Popups.ShowDebugPopup(string.Join(Environment.NewLine,
                ["Many lines", .. Enumerable.Range(1, 60).Select(static n => $"Line {n}"), ""]))),
        .. TextTables.Locales.Select(locale => new PageState(locale, () => root.Speak(locale))),
    ];

    public override void Build(SceneObject page)
    {
        root = new(page);
        root.Load();
    }

    private sealed class Root : IMediator
    {
        private readonly SceneObject page;
        /// <summary>
        /// The factory and Speak share this object, so a change of language reaches the service
        /// that the controls were given.
        /// </summary>
        private readonly PlovoLocalizationService texts = new();
        private readonly AgentFactory factory;
        private readonly ILoadingScreenControl loading;
        private readonly ISettingsPanelControl settings;
        private readonly IAttentionPanelControl attention;
        private readonly Label log;
        /// <summary>
        /// Null until the first Load, hence the conditional calls to Stop.
        /// </summary>
        private Routine? load;

        public Root(SceneObject page)
        {
            this.page = page;
            page.Add<Shape>(static ground => ground.Tint = ColorLibrary.PaleBlue);
            log = page.PutLabel("Log", "");
            log.Rect.Fill(24, 24, 24, 24);
            var services = new DependencyContainer();
            services.Bind<IAudioManager>(new AudioManager());
            factory = new(new(new(), new(), texts), services);
            var children = new ControlFactory(this, this);
            // Created before the loading screen, whose place in the order is given relative to the
            // pop-ups.
            Popups = children.Create<IPopupManagerControl, CreatePopupManagerOptions>(new(),
                new() { Insert = SortOrderArgument.InsertType.Top }, page.Rect);
            loading = children.Create<ILoadingScreenControl>(new()
            {
                Insert = SortOrderArgument.InsertType.Bellow,
                Target = Popups.GetUIPresentationSortOrder(),
            }, page.Rect);
            var theme = FranchiseData.Default();
            attention = children.Create<IAttentionPanelControl>(new(), page.Rect);
            // The settings work without persistence and start with music off; music is the one
            // feature switched on here.
            settings = children.Create<ISettingsPanelControl, CreateSettingsPanelOptions>(
                new(theme, new PlatformAppSettingsController(PersistenceFactory.CreateNoPersistence(),
                    static () => new() { music = false }), new Dictionary<Feature, bool> { [Feature.Music] = true }), new(), page.Rect);
            loading.SetLoadingBarColors(theme.LoadingBarFullColor, theme.LoadingBarEmptyColor);
            loading.SetBackgroundColor(theme.LoadingBackgroundColor);
            loading.SetBackgroundImage(theme.LoadBackgroundImage());
            loading.SetFranchiseData(theme);
            loading.SetProductImage(Packaged.Load<Sprite>("atlases/ui/pond-house"));
        }

        public IPopupManagerControl Popups { get; }

        /// <summary>
        /// Separate tests and no switch: the first two kinds are handled on the spot, and the last
        /// test lets only the loading screen's back button through to the lines below.
        /// </summary>
        public void Notify(EventArgument argument)
        {
            if (argument is CreateControlEventArgument request) factory.Create(request);
            if (argument is HideSettingsPanelEventArgument) settings.Hide();
            if (argument is not LoadingScreenBackButtonClickedEventArgument) return;
            Stop();
            Say("The user went back.");
        }

        public void Load()
        {
            // Without this a second tap would leave two routines running, and the older one would
            // hide the screen in the middle of the newer load.
            load?.Stop();
            var (documents, bricks) = (new SubscribableProgress<float>(), new SubscribableProgress<float>());
            loading.ShowLoading(documents, bricks);
            load = Routine.Start(Steps());

            IEnumerator Steps()
            {
                // About a hundred rounds of 0.06 seconds make a load of some six seconds.
                for (var at = 0f; at <= 1; at += 0.01f)
                {
                    // Three times as fast and capped at 1, so the documents are done after a third
                    // of the time.
                    documents.Report(MathF.Min(1, at * 3));
                    // The sine swings by 0.1 either way: at 0.04 the report is about 0.14, at 0.12
                    // only about 0.02. Near the end it can exceed 1.
                    bricks.Report(at + 0.1f * MathF.Sin(at * 40)); // the reported progress also goes back
                    yield return Wait.Seconds(0.06);
                }
                loading.Hide();
                Say("The set is there.");
            }
        }

        /// <summary>
        /// The name selects the pop-up and also starts the log line, which is written only once a
        /// button has closed it.
        /// </summary>
        public void Ask(string name) =>
            Popups.ShowPopup(new() { PopupName = name, OnCloseWithButtonType = button => Say($"{name}: {button}") });

        public void AskOwn(string title, string description, string first, string second) => Popups.ShowPopup(new()
        {
            PopupName = "CustomPopupDualButton", OnCloseWithButtonType = button => Say($"{title} {button}"),
            CustomPopupData = new() { Title = title, Description = description, PrimaryText = first, SecondaryText = second },
        });

        public void FlyIn()
        {
            // Only the routine is stopped, without hiding, because the same loading screen is used
            // again at once.
            load?.Stop();
            var picture = Packaged.Load<Sprite>("atlases/ui/pond-house")!;
            _ = loading.ShowAnimatedLoadingScreen(new(), picture, picture.Size / 2, new(200, 200), CancellationToken.None);
        }

        public void ShowSettings()
        {
            // Takes the loading screen away first, so that it doesn't cover the panel.
            Stop();
            settings.Show();
        }

        public void Warn()
        {
            Stop();
            // The icons are flags, so one call can ask for three together.
            attention.SetAttentionIcons(AttentionIcon.DontShootInEye | AttentionIcon.Rotation | AttentionIcon.Click);
            attention.Show();
        }

        public void Speak(string locale) => texts.SetCurrentLocale(locale);

        private void Stop()
        {
            // The routine goes first; if it went on, it would later hide the screen again and
            // report a finished load.
            load?.Stop();
            loading.Hide();
        }

        private void Say(string line)
        {
            // Answers arrive through callbacks and the routine, possibly after the page has been
            // left, and are then dropped.
            if (page.ActiveInScene) log.Text += line + "\n";
        }
    }
}
