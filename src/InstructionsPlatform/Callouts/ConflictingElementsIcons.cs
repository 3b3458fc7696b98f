using System.Numerics;
using DesignSystem.Tokens;
using Engine;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;
using InstructionsPlatform.PartsPanel;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Themes;
using ModelToolkit.Model;
using Button = Engine.Controls.Button;

namespace InstructionsPlatform.Callouts;

/// <summary>Adds a button to each part in the panel that has look-alikes.</summary>
/// <param name="home">The owner of the button that is copied.</param>
/// <param name="onOffered">Called for each kind of part that gets a button.</param>
internal sealed class ConflictingElementsEopItemIconSubscriber(SceneObject home, Action<ConflictingElementsEventArgument> onClick,
    Action onOffered) : IEopItemIconSubscriber
{
    /// <summary>The icon: two bricks, one a little larger than the other.</summary>
    private const string Bricks = "M5 27 H26 V43 H5 Z M10 27 V21 H19 V27 M22 27 V11 H43 V27 H26 M28 11 V5 H37 V11";

    private readonly HashSet<int> seen = [];
    private readonly SceneObject?[] templates = new SceneObject?[2];
    private ConflictingElementsButton? last;
    private BiStep? step;

    public SceneObject RequestTemplate(ElementOverviewGroupEntry eopItem, IEopItemIconSubscriber.Variant variant) => variant switch
    {
        IEopItemIconSubscriber.Variant.Small => templates[0] ??= Make("ConflictingElementsButton_Small", 40),
        IEopItemIconSubscriber.Variant.Big => templates[1] ??= Make("ConflictingElementsButton_Big", Device.IsTablet ? 56 : 40),
        _ => throw new ArgumentOutOfRangeException(nameof(variant)),
    };

    public void Refresh(SceneObject eopItemInstance, ElementOverviewGroupEntry eopItem, IBricksWidgetPresentation bricksWidget)
    {
        last = eopItemInstance.Get<ConflictingElementsButton>()!;
        last.SetPayloadData(eopItem, bricksWidget, (_, entry) => Ask(entry, bricksWidget));
        eopItemInstance.Active = true;
    }

    /// <summary>Returns true once per step for each kind of part.</summary>
    public bool ShouldProcess(ElementOverviewGroupEntry eopItem, BiStep biStep)
    {
        if (eopItem is not { IsAssembly: false, Bricks: [var brick, ..] }) return false;
        if (step != biStep) seen.Clear();
        step = biStep;
        if (!seen.Add(brick.GetGroupKey()) || !biStep.HasConflictingBrick(brick)) return false;
        onOffered();
        return true;
    }

    public bool IsHeader(ElementOverviewGroupEntry eopItem) => true;

    /// <summary>Called before the parts are laid out again. It may be the same step as before, after one without parts.</summary>
    public void ForgetStep() => step = null;

    public void ApplyFranchise(FranchiseData theme)
    {
        if (last.Exists()) last.ApplyFranchise(theme);
    }

    private void Ask(ElementOverviewGroupEntry entry, IBricksWidgetPresentation widget)
    {
        if (widget.GetItem(entry) is { } item) item.TurnBack(() => Open(entry, item));
    }

    private void Open(ElementOverviewGroupEntry entry, EopElement item)
    {
        var (texture, part, low, size) = item.GetSpriteData();
        onClick(new()
        {
            Counter = entry.Count,
            EopBrick = entry.Bricks[0],
            Texture = texture,
            SpriteRect = part,
            RenderTextureSize = size,
            Position = new(low + size / 2, 0),
            EopBrickScreenSpaceRect = new(low, size.X, size.Y),
        });
    }

    /// <summary>Makes the white background of a button on a part. It is inactive until it is copied.</summary>
    internal static SceneObject MakeChip(string name, SceneObject home, float side)
    {
        var made = new SceneObject(name, home) { Active = false };
        made.Rect.ExtraSize = new(side);
        made.Add<Shape>(shape => (shape.Tint, shape.Corners, shape.Shadow) = (Colors.White, side / 4, 2));
        made.Add<SizeHints>(hints => (hints.Width, hints.Height) = (side, side));
        return made;
    }

    private SceneObject Make(string name, float side)
    {
        var made = MakeChip(name, home, side);
        made.Put<LineIcon>("Icon", icon =>
        {
            icon.Path = Bricks;
            icon.Tint = Colors.OffBlack;
            icon.Size = side * 0.7f;
            icon.Width = 4;
            icon.CatchesTouches = false;
        })
            .Rect.Pin(new(0.5f), Vector2.Zero, new(side * 0.7f));
        var (button, group) = (made.Add<Button>(), made.Add<UiGroup>());
        button.WidenTouch(new(side));
        made.Add<PressShrink>();
        made.Add<ConflictingElementsButton>(one => (one.Button, one.Group) = (button, group));
        return made;
    }
}
