/*
 * Draws three kinds of markers for bags: badges above the track that appear near the handle, dots
 * on the track, and a row of badges for a set of bag numbers. Each kind has its own layer under
 * Markers, which is discarded and built again on a change. ShowBags collects neighbouring badges
 * in groups, lets each group arrange itself once it is complete, and then ShowMarkersNear decides
 * which are visible. The slider calls ShowMarkersNear whenever it draws its progress, and
 * PlaceMarkers when its size changes.
 */
using System.Numerics;
using DesignSystem.Widgets;
using Engine.Controls;
using Engine.Devices;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;

namespace InstructionsPlatform.Navigation;

// Marks the steps at which bags are opened. Bags that are close to each other form a group, which is visible while the handle is near.
public sealed partial class SliderControl
{
    private const float GroupDistance = 140, NearDistance = 70, BagDistance = 48, StackDistance = 74, BesideStack = 10;

    /// <summary>The handle reaches higher than the track, and must not cover the number of the bag at its step.</summary>
    private const float AboveTrack = 8;
    private const float Tilt = 5.5f, StackStep = 8, StackTilt = -6;
    /// <summary>
    /// A group is stacked from four badges on and keeps three of them. RunsOf compares the same
    /// four with the difference between last and first number, so there it means five numbers.
    /// </summary>
    private const int LeastInStack = 4, MostInStack = 3;

    private readonly List<BagGroup> bagGroups = [];
    /// <summary>
    /// Remembered, like shownDots, so that PlaceMarkers can build the markers again for a new track
    /// length.
    /// </summary>
    private IReadOnlyList<(int Step, int Bag)> shownBags = [];
    private IReadOnlyList<int> shownDots = [];

    [field: Designed] internal SceneObject Markers { get; set; } = null!;

    internal static float BagSize => Device.IsTablet ? 56 : 40;

    /// <param name="bags">Ordered by step.</param>
    public void ShowBags(IReadOnlyList<(int Step, int Bag)> bags)
    {
        // PlaceMarkers passes shownBags itself. HideBags assigns a new empty list instead of
        // emptying the old one, so the argument keeps its contents.
        HideBags();
        shownBags = bags;
        foreach (var (index, (step, bag)) in bags.Index())
        {
            var badge = PutBag("Bags", $"{bag}", PlaceOf(step), index % 2 == 0 ? -Tilt : Tilt);
            badge.Object.Active = false;
            // The distance is measured from the previous bag, not from the group's first. Bags at
            // 0, 100 and 200 thus form one group, while bags at 0 and 140 form two. This relies on
            // the order by step.
            if (bagGroups is not [.., var last] || PlaceOf(step) - last.Places[^1] >= GroupDistance) bagGroups.Add(last = new());
            last.Add(badge, PlaceOf(step), bag);
        }
        // Waits until the groups are complete, because the number of badges decides between
        // spreading and stacking.
        foreach (var group in bagGroups) group.Arrange(PlaceOf(0), PlaceOf(maximum));
        ShowMarkersNear();
    }

    public void HideBags()
    {
        bagGroups.Clear();
        shownBags = [];
        Clear("Bags");
    }

    /// <summary>Shows small dots on the track.</summary>
    public void ShowBagsDots(IReadOnlyList<int> steps)
    {
        HideBagDots();
        shownDots = steps;
        foreach (var step in steps)
        {
            var dot = LayerFor("Dots").Put<Shape>("Dot", static shape => (shape.Corners, shape.CatchesTouches) = (Corners.Pill, false));
            dot.Rect.Pin(new(0, 0.5f), new(PlaceOf(step), 0), new(Device.IsTablet ? 10 : 8));
            dot.Rect.Pivot = new(0.5f);
        }
    }

    public void HideBagDots()
    {
        shownDots = [];
        Clear("Dots");
    }

    /// <summary>Shows all bags in a row from the left; long runs of numbers are combined into one stack.</summary>
    public void ShowGroupedBags(IEnumerable<int> bagNumbers)
    {
        // Earlier badges would otherwise stay beneath the new row.
        HideGroupedBags();
        var x = 50f;
        var (isAfterSingle, tilt) = (false, -Tilt);
        foreach (var (first, last) in RunsOf([.. bagNumbers.Order()]))
        {
            var isSingle = first == last;
            // Bags 1, 2 and 5 to 10 give badges at 50 and 98 and a stack at 156, that is 146 plus
            // the extra gap.
            if (!isSingle && isAfterSingle) x += BesideStack;
            var label = isSingle ? $"{first}" : $"{first}-{last}";
            // Neighbouring single bags lean to alternate sides; a stack and the first single bag
            // lean by Tilt.
            Wiggle(PutBag("Grouped", label, x, isSingle && isAfterSingle ? tilt : Tilt));
            // A single bag skips this loop. For a stack, two more badges follow 8 and 16 to the
            // right, tilted by -0.5 and -6.5.
            for (var behind = 1; behind < MostInStack && !isSingle; behind++)
            {
                var badge = PutBag("Grouped", label, x + StackStep * behind, Tilt + StackTilt * behind);
                badge.PutBehind(behind);
                Wiggle(badge);
            }
            tilt = isSingle && isAfterSingle ? -tilt : -Tilt;
            x += isSingle ? BagDistance : StackDistance;
            isAfterSingle = isSingle;
        }
    }

    public void HideGroupedBags() => Clear("Grouped");

    /// <summary>Splits the numbers into runs. Five or more consecutive numbers form one run; all others stay single.</summary>
    internal static List<(int First, int Last)> RunsOf(IReadOnlyList<int> numbers)
    {
        var runs = new List<(int First, int Last)>();
        // Needs ascending numbers. 1, 2, 4, 5, 6, 7, 8 gives the runs 1-2 and 4-8, and the first
        // is split into 1 and 2 again below. A repeated number starts a new run.
        foreach (var number in numbers)
            if (runs is [.., var (first, last)] && number == last + 1) runs[^1] = (first, number);
            else runs.Add((number, number));
        return [.. runs.SelectMany(static run => run.Last - run.First >= LeastInStack
            ? [run]
            : Enumerable.Range(run.First, run.Last - run.First + 1).Select(static one => (one, one)))];
    }

    /// <summary>Places the markers again after the track's length has changed.</summary>
    private void PlaceMarkers()
    {
        if (shownBags.Count > 0) ShowBags(shownBags);
        if (shownDots.Count > 0) ShowBagsDots(shownDots);
    }

    private void ShowMarkersNear()
    {
        // Uses the current step, not the gliding handle, and the places of the steps, not those of
        // the badges. With steps 30 apart, a group shows up to two steps away.
        foreach (var group in bagGroups) group.Show(group.Places.Exists(place => MathF.Abs(place - PlaceOf(value)) < NearDistance));
    }

    private BagBadge PutBag(string layer, string label, float x, float tilt)
    {
        var badge = LayerFor(layer).Put<BagBadge>("Bag");
        // The badge's middle lies half a badge, half the track and the gap above the track's
        // middle: 20 + 16 + 8 = 44 for a badge of 40.
        badge.Rect.Pin(new(0, 0.5f), new(x, BagSize / 2 + Height / 2 + AboveTrack), default);
        badge.Rect.Pivot = new(0.5f);
        badge.Rect.LocalRotation = Turn.About(Vector3.UnitZ, tilt);
        // Each new badge becomes the first child, so the layer holds them in reverse order of
        // creation.
        badge.Object.ChildIndex = 0;
        Print(badge, label);
        return badge;
    }

    /// <summary>Sets the label. A range of bags needs a wider badge.</summary>
    private static void Print(BagBadge badge, string label)
    {
        // "1-5" still fits the normal width; "10-14" gets 1.4 times as much, 56 instead of 40.
        badge.Rect.ExtraSize = new(label.Length > 3 ? BagSize * 1.4f : BagSize, BagSize);
        badge.PrintLabel(label);
    }

    private SceneObject LayerFor(string name)
    {
        if (Markers.Child(name) is { } layer) return layer;
        layer = new(name, Markers);
        layer.Rect.Fill();
        return layer;
    }

    private void Clear(string layer)
    {
        if (Markers.Child(layer) is not { } old) return;
        old.Active = false;
        // LayerFor searches by name. Without the new name, a layer built in the same frame would
        // be the one about to vanish.
        old.Name += " (gone)"; // the object exists until the end of the frame
        old.Destroy();
    }

    private static void Wiggle(BagBadge badge)
    {
        var angle = Turn.ToAngles(badge.Rect.LocalRotation).Z;
        var way = new Sequence();
        // The angles are absolute and the last one is the starting angle, so the badge ends with
        // the tilt it had. One wiggle lasts 0.6 seconds.
        foreach (var (to, seconds) in new[] { (angle + 10, 0.1), (angle - 10, 0.2), (angle + 10, 0.2), (angle, 0.1) })
            way.Append(badge.Rect.TurnTo(Turn.About(Vector3.UnitZ, to), seconds).With(Ease.InOutCubic));
        way.After(1).On(badge);
    }

    /// <summary>
    /// Keeps the badges of neighbouring bags and shows or hides them together. After stacking there
    /// are fewer badges than places, since nearness still counts for each step.
    /// </summary>
    private sealed class BagGroup
    {
        private readonly List<BagBadge> badges = [];
        private readonly List<int> numbers = [];
        private bool isShown;

        /// <summary>The positions of the steps on the track; the badges may be placed beside them.</summary>
        public List<float> Places { get; } = [];

        public void Add(BagBadge badge, float place, int number)
        {
            badges.Add(badge);
            Places.Add(place);
            numbers.Add(number);
        }

        /// <summary>Spreads the badges between the ends of the track, because the buttons are beyond them.</summary>
        public void Arrange(float low, float high)
        {
            if (badges.Count >= LeastInStack) Stack();
            else if (badges.Count > 1)
            {
                // Of two badges the second keeps its place, of three the middle one. The others
                // move to 140 from their neighbour.
                Move(0, badges[1].Rect.Position2.X - GroupDistance);
                for (var at = badges.Count / 2 + 1; at < badges.Count; at++) Move(at, badges[at - 1].Rect.Position2.X + GroupDistance);
                // Leaves room for the badges on either side. With the low end at 16 and a size of
                // 40, badges at -100, 40 and 180 move to 16, 56 and 180. If the track is too
                // short, the left limit wins.
                for (var at = 0; at < badges.Count; at++)
                    Move(at, MathF.Max(MathF.Min(badges[at].Rect.Position2.X, high - (badges.Count - 1 - at) * BagSize),
                        low + at * BagSize));
            }
        }

        public void Show(bool show)
        {
            // This runs at each redraw of the slider; without the check the animation would start
            // over again and again.
            if (show == isShown) return;
            isShown = show;
            foreach (var badge in badges)
            {
                badge.Object.Active = true;
                badge.Rect.LocalScale = new(show ? 0 : 1);
                var way = badge.Rect.ScaleTo(show ? 1 : 0, show ? 0.25 : 0.1).With(show ? Ease.OutBounce : Ease.Linear);
                // Reads isShown when the tween completes, so a group that was shown again in the
                // meantime keeps its badges active.
                if (!show) way.WhenCompleted(() => badge.Object.Active = isShown);
            }
        }

        private void Stack()
        {
            // Taken before badges are removed, so that the middle and the label cover the whole
            // group: bags 3, 4, 5 and 6 give "3-6".
            var (middle, label) = (badges.Average(static badge => badge.Rect.Position2.X), $"{numbers[0]}-{numbers[^1]}");
            foreach (var hidden in badges[MostInStack..]) hidden.Object.Destroy();
            // Show goes through this list and must not meet the destroyed badges.
            badges.RemoveRange(MostInStack, badges.Count - MostInStack);
            foreach (var (at, badge) in badges.Index())
            {
                Move(at, middle + StackStep * at);
                badge.Rect.LocalRotation = Turn.About(Vector3.UnitZ, Tilt + StackTilt * at);
                Print(badge, label);
                if (at > 0) badge.PutBehind(at);
            }
        }

        private void Move(int at, float x) => badges[at].Rect.Position2 = badges[at].Rect.Position2 with { X = x };
    }
}
