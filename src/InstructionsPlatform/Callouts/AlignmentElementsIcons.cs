/*
 * Supplies the parts panel with a button that carries a part's length. ShouldProcess tells whether
 * an item gets one, RequestTemplate makes the button for a size on first use, and Refresh fills in
 * a copy for the item. A click turns the panel back and then reports a single part, so the card
 * that it asks for has one page.
 */
using DesignSystem.Tokens;
using Engine.Controls;
using Engine.Devices;
using Engine.Objects;
using InstructionsPlatform.PartsPanel;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.Steps;
using ModelToolkit.Model;
using Button = Engine.Controls.Button;

namespace InstructionsPlatform.Callouts;

/// <summary>
/// Adds a button with the length to each part in the panel that has look-alikes of other lengths. The button shows the part in
/// its real size.
/// </summary>
/// <param name="home">The owner of the button that is copied.</param>
/// <param name="onOffered">Called once per step for each part that gets a button.</param>
internal sealed class AlignmentElementsEopItemIconSubscriber(AlignmentElementsPresentation home,
    Action<AlignmentElementsEventArgument> onClick, Action onOffered) : IEopItemIconSubscriber
{
    /// <summary>
    /// One for each variant, small first; made on first request and then reused.
    /// </summary>
    private readonly SceneObject?[] templates = new SceneObject?[2];
    /// <summary>
    /// Pairs of step and design id that have been reported, so that repeated refreshing does not
    /// report them again.
    /// </summary>
    private readonly HashSet<(BiStep, string)> offered = [];

    /// <summary>
    /// Small is 40 wide everywhere, big is 56 on tablets and 40 otherwise; any other variant
    /// throws.
    /// </summary>
    public SceneObject RequestTemplate(ElementOverviewGroupEntry eopItem, IEopItemIconSubscriber.Variant variant) => variant switch
    {
        IEopItemIconSubscriber.Variant.Small => templates[0] ??= Make("AlignmentElementButton_Small", 40),
        IEopItemIconSubscriber.Variant.Big => templates[1] ??= Make("AlignmentElementButton_Big", Device.IsTablet ? 56 : 40),
        _ => throw new ArgumentOutOfRangeException(nameof(variant)),
    };

    /// <summary>
    /// Relies on ShouldProcess having accepted the item: an empty brick list or a part without a
    /// matching conflict throws here.
    /// </summary>
    public void Refresh(SceneObject eopItemInstance, ElementOverviewGroupEntry eopItem, IBricksWidgetPresentation bricksWidget)
    {
        var brick = eopItem.Bricks[0];
        var part = eopItem.BiStep.AlignmentConflicts.First(one => one.DesignId == brick.Id);
        // Inactive objects are searched too, as the copy is activated only at the end, when its
        // text and click are set.
        eopItemInstance.FindBelow<Label>(Inactive.Include)!.Text = part.ZekoLength.ToString(home.Numbers);
        // The click is handed to TurnBack as its callback, so reporting the part is left until the
        // panel calls it.
        eopItemInstance.Get<Button>()!
            .SetClick(() => bricksWidget.TurnBack(() => onClick(new()
            {
                SelectedAlignmentElement = part,
                AlignmentElementsMapping = new Dictionary<Sets.AlignmentBrick, SceneBrick> { [part] = brick },
            })));
        eopItemInstance.Active = true;
        // Add returns false for a known pair, so a part counts once per step however often its
        // item is refreshed.
        if (offered.Add((eopItem.BiStep, part.DesignId))) onOffered();
    }

    /// <summary>
    /// Only the first brick of the item is compared, the same one that Refresh uses.
    /// </summary>
    public bool ShouldProcess(ElementOverviewGroupEntry eopItem, BiStep biStep) =>
        eopItem is { IsAssembly: false, Bricks: [var brick, ..] }
            && eopItem.BiStep.AlignmentConflicts.Exists(one => one.DesignId == brick.Id);

    public bool IsHeader(ElementOverviewGroupEntry eopItem) => true;

    /// <summary>
    /// Builds the template with an empty label, which Refresh fills in for each copy.
    /// </summary>
    private SceneObject Make(string name, float side)
    {
        var made = ConflictingElementsEopItemIconSubscriber.MakeChip(name, home.Object, side);
        var length = made.PutLabel("Length", "", side * 0.5f, 700);
        length.Tint = Colors.OffBlack;
        length.Align = TextAlign.Centre;
        length.Stand = TextStand.Middle;
        length.Wraps = false;
        length.CatchesTouches = false;
        // The number sits a little above the middle and the line below it. With a side of 40 that
        // is 4.8 up and 10.4 down.
        length.Rect.Pin(new(0.5f), new(0, side * 0.12f), new(side));
        made.Put<LineIcon>("Line", icon =>
        {
            icon.Path = AlignmentElementsPresentation.Measure;
            icon.Tint = Colors.OffBlack;
            icon.Size = side * 0.6f;
            icon.Width = 4;
            icon.CatchesTouches = false;
        })
            .Rect.Pin(new(0.5f), new(0, side * -0.26f), new(side * 0.6f));
        made.Add<Button>().WidenTouch(new(side));
        made.Add<PressShrink>();
        return made;
    }
}
