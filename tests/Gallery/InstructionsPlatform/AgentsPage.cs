/*
 * Shows a small tree of agents at the left and a trace of their messages at the right. The root
 * asks its control factory for cards, the requests arrive in its Notify, and the agent factory
 * answers them by building a RoomControl with its presentation. Each card creates its own inner
 * cards in the same way, so their requests and knocks pass through the outer card before they
 * reach the root. All of them write to one Trace, bound as a service, which makes the order of the
 * lines the order of the climb. Sliding, reordering and ending cards go by the sort order that the
 * root reads anew each time.
 */
using System.Globalization;
using System.Numerics;
using App.Utility;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Services;

namespace Gallery.InstructionsPlatform;

/// <summary>A root agent with sample cards: creates the cards that are requested and lists the messages that reach it.</summary>
public sealed class AgentsPage : GalleryPage
{
    private static readonly (string Name,
        Color Color)[] rooms = [("Kitchen", ColorLibrary.DarkOrange), ("Workshop", ColorLibrary.Blue), ("Garden", ColorLibrary.DarkGreen),
            ("Attic", ColorLibrary.Purple), ("Cellar", ColorLibrary.Red)];

    /// <summary>
    /// Set by Build; the page states only capture the field in lambdas, so the list of states can
    /// be read before there is a house.
    /// </summary>
    private Root house = null!;

    public override string Title => "Agents: cards made by request, their order, and the messages that climb the tree";

    public override IEnumerable<PageState> States =>
    [
        new("Make a card", () => house.MakeRoom()),
        new("Slide the front one", () => house.Slide()),
        new("Bring the last to the front", () => house.Reorder()),
        new("Turn the device", static () =>
            Device.Orientation = Device.Orientation == Orientation.LandscapeLeft ? Orientation.LandscapeRight : Orientation.LandscapeLeft),
        new("End the front one", () => house.EndOne()),
    ];

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        var stage = new SceneObject("Stage", root);
        stage.Rect.Pivot = new(0, 1);
        // Keeps the cards out of the right 38 percent, where the board begins at anchor 0.62.
        stage.Rect.Fill(right: root.Rect.Width * 0.38f);
        // Low windows shrink the cards and high ones don't enlarge them: a height of 480 gives
        // 0.75, and anything from 640 up gives 1.
        var scale = MathF.Min(1, root.Rect.Height / 640);
        stage.Place.LocalScale = new(scale);
        var board = root.Put<Shape>("Trace", shape => (shape.Corners, shape.Shadow) = (24, 4)).Object;
        (board.Rect.AnchorLow, board.Rect.AnchorHigh) = (new(0.62f, 0), Vector2.One);
        (board.Rect.OffsetLow, board.Rect.OffsetHigh) = (new(0, 24), new(-24, -24));
        var heading = board.PutLabel("Heading", "What climbs the tree", 22, 700);
        (heading.Stand, heading.Wraps) = (TextStand.Top, false);
        heading.Rect.Fill(20, 0, 20, 20);
        var trace = board.PutLabel("Lines", "", scale < 1 ? 12 : 15);
        (trace.Stand, trace.Wraps) = (TextStand.Top, false);
        trace.Rect.Fill(20, 16, 20, 60);

        house = new(stage.Rect, new(trace));
        for (var i = 0; i < 3; i++) house.MakeRoom();
        // Needs at least one card, hence the loop before it. The knock goes in at the card and not
        // at the root, so the trace shows both the passing on and the arrival.
        house.Rooms[0].Notify(new DoorOpened("Kitchen"));
    }

    /// <summary>Shows the latest lines, as many as there is room for.</summary>
    private sealed class Trace(Label lines)
    {
        /// <summary>
        /// Keeps the lines that have scrolled out too, since the count supplies the number of the
        /// next line.
        /// </summary>
        private readonly List<string> all = [];

        public void Add(string line)
        {
            all.Add($"{all.Count + 1}. {line}");
            // A line takes 1.3 times the letter size, so a label 390 high with size 15 holds 390 /
            // 19.5 = 20 lines. The height is read at each call and follows a changed layout.
            lines.Text = string.Join('\n', all.TakeLast((int)(lines.Rect.Height / (lines.Size * 1.3f))));
        }
    }

    private sealed class DoorOpened(string where) : EventArgument
    {
        public string Where => where;
    }

    private sealed class Root : IMediator
    {
        private readonly UiRect stage;
        private readonly Trace trace;
        private readonly AgentFactory factory;
        private readonly ControlFactory children;
        /// <summary>
        /// Shared by the factory that makes the presentations and by Reorder, so both work on the
        /// same order.
        /// </summary>
        private readonly UISortingManager order = new();
        /// <summary>
        /// Counts the cards ever made and doesn't fall when one ends, so the next card goes on with
        /// the following name and place.
        /// </summary>
        private int made;

        public Root(UiRect stage, Trace trace)
        {
            (this.stage, this.trace) = (stage, trace);
            var services = new DependencyContainer();
            // RoomAgent asks for this very Trace when it builds a control, so it must be bound
            // before the first card is requested.
            services.Bind(trace);
            factory = new(new(order, new HighRefreshRateManager(), new NoTexts()), services);
            children = new(this, this);
        }

        /// <summary>
        /// Ascending by sort order, so the front card is last and the rearmost first. Each read
        /// builds a new list, and the cast demands that the root has no children but rooms.
        /// </summary>
        public List<RoomControl> Rooms => [.. children.GetChildren().Cast<RoomControl>().OrderBy(room => room.Presentation.GetSortOrder())];

        public void Notify(EventArgument argument)
        {
            // Written before the request is carried out, because creating a card makes its inner
            // cards ask in turn, and their lines belong below this one.
            trace.Add($"The root hears {RoomControl.Describe(argument)}.");
            if (argument is CreateControlEventArgument request) factory.Create(request);
        }

        public void MakeRoom()
        {
            // The names repeat after five cards while the number goes on: the sixth card is a
            // Kitchen again, with number 5.
            var (name, color) = rooms[made % rooms.Length];
            children.Create<IRoomControl, RoomOptions>(new(name, color, made++,
                [new("Shelf", ColorLibrary.Yellow, 0, []), new("Window", ColorLibrary.TovanBlue, 1, [])]), null, stage);
        }

        public void Slide()
        {
            // The pattern takes the last card and fails on an empty list, so the button does
            // nothing once all cards have ended.
            if (Rooms is not [.., var front]) return;
            if (front.IsHidden()) front.Show();
            else front.Hide();
        }

        public void Reorder()
        {
            // The first in the list is the rearmost card; with a single card it is also the front
            // one.
            if (Rooms is [var last, ..]) order.MoveToFront(last.Presentation);
        }

        public void EndOne()
        {
            if (Rooms is not [.., var front]) return;
            // The card leaves the list of children before it is disposed, so Rooms doesn't offer a
            // card that has ended.
            children.RemoveChild(front);
            front.Dispose();
        }
    }

    /// <summary>
    /// Stands in for the translations that the factory wants: each key is its own text, and changes
    /// of language have no effect.
    /// </summary>
    private sealed class NoTexts : ILocalizationService
    {
        public void Initialize() { }
        public void AddSource(string tableName) { }
        public void SetCurrentLocale(string localeCode) { }
        public void SetCurrentLocale(CultureInfo culture) { }
        public CultureInfo GetCurrentLocale() => CultureInfo.InvariantCulture;
        public string GetCurrentLocaleCode() => "";
        public string GetString(string key) => key;
        public IReadOnlyList<CultureInfo> GetAllLocales() => [];
    }

    // A sample agent with all the parts that every agent has.

    private sealed record RoomOptions(string Name, Color Color, int Number, RoomOptions[] Inside);

    private interface IRoomControl : IControl, IShowHideControl;

    /// <summary>
    /// The lambda is static and captures nothing, so all that a card needs comes through the
    /// request: its presentation, parent, options and the bound Trace.
    /// </summary>
    private sealed class RoomAgent() : Agent<IRoomControl, RoomOptions>(static (made, options) =>
        new RoomControl(made.Presentation<RoomPresentation>(), new(), made.Parent, options, made.Service<Trace>()));

    private sealed class RoomControl : Control<RoomPresentation, Abstraction>, IRoomControl
    {
        private readonly RoomOptions options;
        private readonly Trace trace;

        /// <summary>
        /// The fields must be set before the loop at the end: each CreateChild sends a request
        /// through this control's Notify, which reads the options and the trace.
        /// </summary>
        public RoomControl(RoomPresentation presentation, Abstraction abstraction, IMediator parent, RoomOptions options, Trace trace)
            : base(presentation, abstraction, parent)
        {
            (this.options, this.trace) = (options, trace);
            // A card is an inner one when its parent is itself a room; the root's cards get the
            // large form.
            presentation.Fill(options, isInside: parent is RoomControl);
            presentation.Knocked += () => Notify(new DoorOpened(options.Name));
            foreach (var inside in options.Inside) CreateChild<IRoomControl, RoomOptions>(inside, new());
        }

        /// <summary>
        /// Unknown messages fall back to the name of their type, so new kinds appear in the trace
        /// without a change here.
        /// </summary>
        public static string Describe(EventArgument argument) => argument switch
        {
            DoorOpened door => $"a knock at {door.Where}",
            CreateControlEventArgument<IRoomControl, RoomOptions> request => $"a wish for {request.Options.Name}",
            _ => argument.GetType().Name,
        };

        public override void Notify(EventArgument argument)
        {
            // Writing before passing on puts the innermost card first and the root last.
            trace.Add($"{options.Name} passes on {Describe(argument)}.");
            base.Notify(argument);
        }

        public void Show(Action? onComplete = null) => Presentation.Show(onComplete);
        public void ShowImmediate(Action? onComplete = null) => Presentation.ShowImmediate();
        public void Hide(Action? onComplete = null) => Presentation.Hide(onComplete);
        public void HideImmediate(Action? onComplete = null) => Presentation.HideImmediate();
    }

    private sealed class RoomPresentation : Presentation
    {
        public event Action? Knocked;

        /// <summary>
        /// The size must be pinned first, since the height of the head, the position of the held
        /// label and the slide are worked out from the card's final place.
        /// </summary>
        public void Fill(RoomOptions options, bool isInside)
        {
            Object.Name = options.Name;
            var shape = Get<Shape>()!;
            (shape.Tint, shape.Corners, shape.Shadow) = (Color.White, 20, isInside ? 0 : 6);
            // Inner cards stand in a row: number 0 starts at 20 and number 1 at 220, which leaves
            // a gap of 10 beside a width of 190.
            if (isInside) Rect.Pin(Vector2.Zero, new(20 + 200 * options.Number, 20), new(190, 92));
            else Rect.Pin(new(0, 1), new(28 + 64 * (options.Number % 5), -28 - 72 * (options.Number % 5)), new(430, 220));
            shape.Tint = isInside ? ColorLibrary.AlmostWhite : Color.White;
            var head = Object.Put<Shape>("Head", one => (one.Tint, one.Corners) = (options.Color, 20));
            // The bottom margin is the height less the strip to keep, so a card 220 high has a
            // margin of 164 and a head of 56.
            head.Rect.Fill(bottom: Rect.Height - (isInside ? 44 : 56));
            var name = head.Object.PutLabel("Name", options.Name, isInside ? 16 : 22, 700);
            (name.Tint, name.Align) = (options.Color == ColorLibrary.Yellow ? ColorLibrary.AlmostBlack : Color.White, TextAlign.Centre);
            name.Rect.Fill();
            var held = Object.PutLabel("Held", "", 15);
            (held.Align, held.Wraps) = (TextAlign.Centre, false);
            held.Rect.Fill(12, isInside ? 12 : 122, 12, isInside ? 56 : 66);
            Object.Add<Button>().Clicked += () => Knocked?.Invoke();
            // Hiding moves the card 420 to the left of where it is pinned now, so this has to
            // follow the pinning. The sequence starts paused and waits for the animator.
            var slide = Rect.SlideTo(Rect.Position2 + new Vector2(-420, 0), 1).With(Ease.InOutCubic);
            Object.Add<ShowHideAnimator>().HideSequence = new Sequence().Append(slide).Keep().Paused();
        }

        public override void Show(Action? onComplete = null) => Get<ShowHideAnimator>()!.AnimateShow(onComplete);
        public override void ShowImmediate() => Get<ShowHideAnimator>()!.AnimateShow(null, 0);
        public override void Hide(Action? onComplete = null) => Get<ShowHideAnimator>()!.AnimateHide(onComplete);
        public override void HideImmediate() => Get<ShowHideAnimator>()!.AnimateHide(null, 0);

        /// <summary>
        /// Fills the label that Fill left empty, found by its name "Held"; renaming the child there
        /// breaks this lookup. Orientations other than LandscapeLeft read as right.
        /// </summary>
        protected override void UpdateLayout() =>
            Object.Child("Held")!.Get<Label>()!.Text = Device.Orientation == Orientation.LandscapeLeft
                ? "Camera at the left"
                : "Camera at the right";
    }

    [Template(Label = PresentationFactory.DefaultPresentationDirectory)]
    private static class RoomTemplate
    {
        /// <summary>
        /// Fill expects the Shape to be there already and only colours it, so the template must
        /// keep it.
        /// </summary>
        public static RoomPresentation Make() => SceneObject.NewUi("Room").Add<Canvas>().Object.Add<Shape>().Object.Add<RoomPresentation>();
    }
}
