/*
 * Keeps the list of parts that the card pages through and remembers which ones count as inspected
 * in this step. ShowAlignmentElements fills the list and shows its first part; next and back
 * arguments arriving in Notify move the index, and an index outside the list closes the card.
 * Closing runs through HideImmediate, which resets the list and then calls the callback once.
 * ClearInspectedElements and disposal drop the callback first, so it is not called.
 */
using InstructionsPlatform.Agents;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.PartsPanel;
using InstructionsPlatform.Sets;
using ModelToolkit.Model;

namespace InstructionsPlatform.Callouts;

internal sealed class AlignmentElementsAgent() : Agent<IAlignmentElementsControl, CreateAlignmentElementsOptions>(static (made, options) =>
    new AlignmentElementsControl(made.Presentation<AlignmentElementsPresentation>(), made.Parent, options));

/// <summary>
/// Shows one after the other the parts that differ only in length, each in its real size. Going beyond the last or before the
/// first one closes the card.
/// </summary>
public sealed class AlignmentElementsControl : Control<AlignmentElementsPresentation, Abstraction>, IAlignmentElementsControl
{
    private readonly HashSet<AlignmentBrick> inspected = [];
    private readonly HelpFeatureUse use;
    private AlignmentElementsEopItemIconSubscriber? icons;
    /// <summary>
    /// Empty while the card is closed, so any index then counts as outside.
    /// </summary>
    private KeyValuePair<AlignmentBrick, SceneBrick>[] shown = [];
    private Action? onClosed;
    private int index;

    public AlignmentElementsControl(AlignmentElementsPresentation presentation, IMediator parent, CreateAlignmentElementsOptions options)
        : base(presentation, new(), parent)
    {
        use = new("AlignmentElements", Notify);
        presentation.SetUp(options.ImageService, options.FranchiseData);
        CreateChild<IStepNavigationControl, CreateStepNavigationOptions>(new(CanSlideForward: false, ProgressVisuals.None), null,
            presentation.Panel.Rect).Setup(0, 0, -1, true);
        // Hides just the presentation, as there is no list or callback to close yet.
        presentation.HideImmediate();
    }

    /// <summary>
    /// The selected element is only marked as inspected; paging starts with the first of the list
    /// in either case. If nothing is left to show, the card closes at once and onClosed is called.
    /// </summary>
    public void ShowAlignmentElements(AlignmentBrick selectedAlignmentElement,
        IReadOnlyDictionary<AlignmentBrick, SceneBrick> alignmentElements, Action? onClosed, bool autoShow)
    {
        // Closes an earlier card and calls its callback. This has to happen before the new
        // callback is stored, or that one would be called right away.
        HideImmediate();
        use.Opened(asked: !autoShow);
        this.onClosed = onClosed;
        // Has to run before the elements are marked below, or nothing would be left. With A
        // inspected and A and B given, showing by itself brings B only, while a request brings
        // both.
        shown = [.. alignmentElements.Where(one => !autoShow || !inspected.Contains(one.Key))];
        // Showing by itself marks all elements, even those the builder does not page to.
        if (autoShow) inspected.UnionWith(alignmentElements.Keys);
        else inspected.Add(selectedAlignmentElement);
        SetAlignmentElementActive(0);
    }

    /// <summary>Returns true while some elements have not been inspected yet, in spite of its name.</summary>
    public bool HaveAllElementsBeenInspected(int totalElements) => inspected.Count < totalElements;

    /// <summary>Resets the card for another step and drops the callback.</summary>
    public void ClearInspectedElements()
    {
        inspected.Clear();
        // Dropped before hiding, so that a change of step does not look like the builder closing
        // the card.
        onClosed = null;
        HideImmediate();
    }

    public void SetAlignmentElementActive(int index)
    {
        if (index < 0 || index >= shown.Length)
        {
            HideImmediate();
            return;
        }
        this.index = index;
        Presentation.ShowPart(shown[index].Key, shown[index].Value);
    }

    public void OnNextButtonClicked() => SetAlignmentElementActive(index + 1);
    /// <summary>
    /// Made once and then reused, so its templates and its record of offered parts last as long as
    /// this control.
    /// </summary>
    public IEopItemIconSubscriber SetupEopItemSubscriber() => icons ??= new(Presentation, Notify, use.Offered);

    /// <summary>
    /// Only reports completion; the card itself appears through ShowAlignmentElements.
    /// </summary>
    public void Show(Action? onComplete = null) => onComplete?.Invoke();
    public void ShowImmediate(Action? onComplete = null) => onComplete?.Invoke();
    public void Hide(Action? onComplete = null) => HideImmediate(onComplete);

    public void HideImmediate(Action? onComplete = null)
    {
        // The callback is copied and the state reset before it is called. It can therefore open
        // the card again without losing the new list, and a second call of this method does not
        // repeat it.
        var closed = onClosed;
        (onClosed, shown, index) = (null, [], 0);
        Presentation.HideImmediate();
        use.Closed();
        closed?.Invoke();
        onComplete?.Invoke();
    }

    public override void Notify(EventArgument argument)
    {
        switch (argument)
        {
            case NextButtonClickedEventArgument: OnNextButtonClicked(); break;
            case BackButtonClickedEventArgument: SetAlignmentElementActive(index - 1); break;
            default: base.Notify(argument); break;
        }
    }

    protected override void OnDispose()
    {
        onClosed = null;
        HideImmediate();
    }
}
