using System.Numerics;
using DesignSystem.Buttons;
using DesignSystem.Resources;
using DesignSystem.Tokens;
using Engine;
using Engine.Devices;
using Engine.Input;
using Engine.Layout;
using Engine.Objects;
using InstructionsPlatform.Agents;
using UiTools.Display;

namespace InstructionsPlatform.Navigation;

/// <summary>Shows two large buttons in the lower corners with the slider between them.</summary>
public sealed class StepNavigationPresentation : Presentation
{
    internal static readonly ButtonOptions PreviousLook = new()
    {
        Size = Types.Size.Large,
        AutoSizeWithBreakpoints = true,
        Style = Types.ColorStyle.Secondary,
        Icon = Types.Icon.ArrowLeft,
        HasPadding = false,
    },
        NextLook = PreviousLook with { Style = Types.ColorStyle.Primary, Icon = Types.Icon.ArrowRight },
        CompletedLook = PreviousLook with { Style = Types.ColorStyle.Positive, Icon = Types.Icon.Checkmark };

    // On low screens the bags on the slider are higher than the free margin around the model.
    private const float RoomForBags = 18;

    private static float cameraPadding;

    private ProgressBars? progressBars;
    private int sliderRange;

    static StepNavigationPresentation() => StaticState.Cleared += static () => cameraPadding = 0;

    public event Action? NextButtonClicked;
    public event Action? PreviousButtonClicked;

    [field: Designed] internal ConfigurableButton NextButton { get; set; } = null!;
    [field: Designed] internal ConfigurableButton PreviousButton { get; set; } = null!;
    [field: Designed] internal SliderControl Slider { get; set; } = null!;

    /// <summary>The area between the buttons.</summary>
    private UiRect Middle => Slider.Object.Parent!.Rect;

    private static float ButtonSize => TessaroResources.GetButtonSize(NextLook.GetSize());

    /// <summary>The margin below the bar in points, like the other offsets.</summary>
    public static float ComputeMarginOffset() =>
        MathF.Max(TessaroMarginSafeZoneComponent.GetSettings().ScreenBottomMinMargin, DisplayUtility.GetSafeAreasAsPoints().Bottom);

    /// <summary>The height in points above which the buttons cover nothing.</summary>
    public static float ComputeNavigationButtonsOffset() => ComputeMarginOffset() + ButtonSize;

    /// <summary>The height in points above which the slider covers nothing; the buttons may be higher.</summary>
    public static float ComputeSliderOffset(ProgressVisuals visuals) =>
        ComputeMarginOffset() + (visuals == ProgressVisuals.ProgressSlider ? ButtonSize / 2 + Space.Around.Xs2 : 0);

    /// <summary>
    /// The height in pixels that cameras keep free. The first call determines the value for all bars, so that the model does not
    /// move between them.
    /// </summary>
    public static float GetCameraPadding(ProgressVisuals visuals) =>
        cameraPadding > 0
            ? cameraPadding
            : cameraPadding = (ComputeSliderOffset(visuals) + (Device.IsTablet ? 0 : RoomForBags)) * DisplayUtility.GetDisplayScaleFactor();

    public void SetProgressVisuals(ProgressVisuals visuals)
    {
        Slider.Object.Active = visuals == ProgressVisuals.ProgressSlider;
        progressBars = visuals == ProgressVisuals.ProgressBar ? new(Middle) : null;
    }

    public void SetStepRange(int max)
    {
        sliderRange = max;
        Slider.SetSliderMaxValue(max);
    }

    public void SetSliderIndex(int index)
    {
        Slider.SetProgressWithoutNotify(index);
        progressBars?.SetSliderIndex(index, sliderRange);
    }

    /// <summary>Changes the next button. The button is as wide as its text, and the slider gets the remaining width.</summary>
    public void SetNextButton(ButtonOptions options)
    {
        if (NextButton.GetOptions() == options) return;
        NextButton.SetOptions(options);
        FitSlider();
    }

    protected override void Created()
    {
        NextButton.OnClick += () => Click(NextButton, NextButtonClicked);
        PreviousButton.OnClick += () => Click(PreviousButton, PreviousButtonClicked);
        FitSlider(); // the first picture is drawn before the first layout
    }

    protected override void UpdateLayout() => FitSlider();

    /// <summary>The arrow keys press the buttons, unless something covers them.</summary>
    protected override void Late()
    {
        if (Keys.WentDown(Key.Right) && NextButton.IsReachable) NextButton.Click();
        if (Keys.WentDown(Key.Left) && PreviousButton.IsReachable) PreviousButton.Click();
    }

    private static void Click(ConfigurableButton button, Action? clicked)
    {
        if (!button.Get<ElementShowHideTween>()!.IsAnimating) clicked?.Invoke();
    }

    private void FitSlider()
    {
        var space = DisplayUtility.IsTablet() ? Space.Around.Sm : Space.Around.Xs2;
        var rect = Middle;
        rect.OffsetLow = rect.OffsetLow with { X = PreviousButton.Rect.Width + space };
        rect.OffsetHigh = rect.OffsetHigh with { X = -NextButton.Rect.Width - space };
    }
}

[Template(Label = PresentationFactory.DefaultPresentationDirectory)]
internal static class StepNavigationTemplate
{
    private const float SliderHeight = 32;

    public static StepNavigationPresentation Make()
    {
        var root = SceneObject.NewUi("StepNavigation");
        root.Rect.Fill();
        root.Add<Canvas>();
        var safe = new SceneObject("Safe", root);
        safe.Rect.Fill();
        safe.Add<TessaroMarginSafeZoneComponent>();
        var previous = MakeButton(StepNavigationPresentation.PreviousLook, "Previous", 0);
        var next = MakeButton(StepNavigationPresentation.NextLook, "Next", 1);
        var middle = new SceneObject("Middle", safe);
        middle.Rect.Pin(Vector2.Zero, new(0, (previous.Rect.Height - SliderHeight) / 2), new(0, SliderHeight));
        middle.Rect.AnchorHigh = Vector2.UnitX;
        var slider = SliderControl.Make(middle);
        slider.Rect.Fill();
        LetComeAndGo(slider.Object);
        return root.Add<StepNavigationPresentation>(one => (one.NextButton, one.PreviousButton, one.Slider) = (next, previous, slider));

        ConfigurableButton MakeButton(ButtonOptions look, string name, float side)
        {
            var button = ConfigurableButton.GenerateButton(look, name, safe);
            button.Rect.Pin(new(side, 0), Vector2.Zero, new(TessaroResources.GetButtonSize(look.GetSize())));
            LetComeAndGo(button.Object);
            return button;
        }
    }

    private static void LetComeAndGo(SceneObject part)
    {
        var group = part.Add<UiGroup>();
        part.Add<ElementShowHideTween>(tween => tween.FadeGroup = group);
    }
}
