using System.Numerics;
using DesignSystem.Buttons;
using DesignSystem.Resources;
using DesignSystem.Tokens;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Themes;

namespace InstructionsPlatform.Chrome.TopPanel;

/// <summary>Shows the top row. When it is hidden, both groups move out sideways.</summary>
public sealed class TopPanelPresentation : Presentation
{
    private const float LightFrom = 0.5f;

    private readonly List<ConfigurableButton> buttons = [];

    [field: Designed] internal Row LeftGroup { get; set; } = null!;
    [field: Designed] internal Row RightGroup { get; set; } = null!;
    private ShowHideAnimator Animator => field ??= MakeAnimator();

    public override void Show(Action? onComplete = null) => Animator.AnimateShow(Moving(onComplete));
    public override void Hide(Action? onComplete = null) => Animator.AnimateHide(Moving(onComplete));
    public override void ShowImmediate() => Animator.AnimateShow(Moving(null), 0);
    public override void HideImmediate() => Animator.AnimateHide(Moving(null), 0);

    public void ClearButtons()
    {
        foreach (var button in buttons)
        {
            button.Object.Active = false;
            button.Object.Destroy();
        }
        buttons.Clear();
    }

    public void AddButton(TopPanelButtonData data, Action onClick) => Add(data, data.Options).OnClick += onClick;

    public void AddToggle(TopPanelToggleData data, Action<bool> onToggle)
    {
        var isOn = data.IsOn;
        var button = Add(data, ButtonVariants.CloseButton with { Icon = isOn ? data.OnIcon : data.OffIcon });
        button.OnClick += () =>
        {
            isOn = !isOn;
            button.SetOptions(button.GetOptions() with { Icon = isOn ? data.OnIcon : data.OffIcon });
            onToggle(isOn);
        };
    }

    public void SetCustomization(FranchiseData? theme)
    {
        foreach (var button in buttons) button.SetOptions(Themed(button.GetOptions(), theme));
    }

    public void SetActive(string id, bool active)
    {
        if (buttons.Find(button => button.Name == id) is { } found) found.Object.Active = active;
    }

    public void Host(UiRect element, TopPanelElementOptions options)
    {
        var group = (options.AlignLeft ? LeftGroup : RightGroup).Object;
        element.Object.MoveUnder(group);
        element.Object.ChildIndex = options.InsertFromLeft ? options.ChildIndex : group.ChildCount - 1 - options.ChildIndex;
    }

    public void GiveBack(UiRect element)
    {
        if (element.Object.Parent == LeftGroup.Object || element.Object.Parent == RightGroup.Object) element.Object.MoveUnder(null);
    }

    private ConfigurableButton Add(TopPanelElementData data, ButtonOptions options)
    {
        var button = ConfigurableButton.GenerateButton(Themed(options, data.Customization), data.Id,
            (data.AlignLeft ? LeftGroup : RightGroup).Object);
        if (!data.SortLast) button.Object.ChildIndex = 0;
        button.Object.Active = data.Visible;
        buttons.Add(button);
        return button;
    }

    /// <summary>Adapts a button that only tints its background: it darkens a light theme and lightens a dark one.</summary>
    private static ButtonOptions Themed(ButtonOptions options, FranchiseData? theme)
    {
        if (theme is null || options.Style is not (Types.ColorStyle.TonalOnDark or Types.ColorStyle.TonalOnLight)) return options;
        var color = theme.CypBackgroundColor;
        var isLight = 0.3f * color.R + 0.59f * color.G + 0.11f * color.B > LightFrom;
        return options with { Style = isLight ? Types.ColorStyle.TonalOnDark : Types.ColorStyle.TonalOnLight };
    }

    private ShowHideAnimator MakeAnimator()
    {
        var way = new Vector2(Device.Points.X / 2, 0);
        var animator = Object.GetOrAdd<ShowHideAnimator>();
        animator.HideSequence = new Sequence()
            .Append(LeftGroup.Rect.SlideTo(-way, 1).With(Ease.InOutQuad)).Join(RightGroup.Rect.SlideTo(way, 1).With(Ease.InOutQuad))
            .Keep().Paused();
        return animator;
    }
}

[Template(Label = PresentationFactory.DefaultPresentationDirectory)]
internal static class TopPanelTemplate
{
    public static TopPanelPresentation Make()
    {
        var root = SceneObject.NewUi("TopPanel");
        root.Rect.Fill();
        root.Add<Canvas>();
        var safe = new SceneObject("Safe", root);
        safe.Rect.Fill();
        safe.Add<TessaroMarginSafeZoneComponent>();
        var (left, right) = (MakeGroup(safe, "Left", 0), MakeGroup(safe, "Right", 1));
        return root.Add<TopPanelPresentation>(one => (one.LeftGroup, one.RightGroup) = (left, right));
    }

    private static Row MakeGroup(SceneObject parent, string name, float side)
    {
        var row = parent.Put<Row>(name, row => (row.Spacing, row.SizesWidth, row.SizesHeight) = (Space.Between.Xs, false, false));
        row.Object.Add<FitContent>(static fit => (fit.Width, fit.Height) = (Fit.Preferred, Fit.Preferred));
        row.Rect.Pin(new(side, 1), Vector2.Zero, Vector2.Zero);
        return row;
    }
}
