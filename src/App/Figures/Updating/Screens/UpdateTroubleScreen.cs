using System.Numerics;
using App.Figures.Pictures;
using App.Toys;
using App.UI;
using App.UI.Buttons;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.Texts;
using App.UI.Tweeners;
using App.Utility;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;

namespace App.Figures.Updating.Screens;

/// <summary>
/// An update has stopped. The background loses its colour, a help button is shown, and the close button returns to where the update was
/// started.
/// </summary>
public abstract class UpdateTroubleScreen<T> : NavigationScreenGeneric<T> where T : ScreenParameter
{
    private const float FadeDuration = 0.15f, HelpLimit = 3;

    private IDeviceFlashManager updates = null!;
    private OnlineHelpUtility onlineHelp = null!;
    private ButtonClickRateLimiter rateLimiter = null!;

    [field: Designed] public FigureCollection FigureCollection { get; set; } = null!;
    [field: Designed] public Label Title { get; set; } = null!;
    [field: Designed] public Label Body { get; set; } = null!;
    [field: Designed] public Button CloseButton { get; set; } = null!;
    [field: Designed] public Button HelpButton { get; set; } = null!;
    [field: Designed] public Shape Background { get; set; } = null!;

    /// <summary>These slide in from above.</summary>
    [field: Designed] public List<LocalPositionTweener> SafeAreaTweeners { get; set; } = [];

    public override bool CanComeBack => false;

    /// <inheritdoc cref="DeviceFlashStepProvider.Update"/>
    protected FigureUpdate? Update => updates.Update;

    public void InjectDependencies(IDeviceFlashManager updates, OnlineHelpUtility onlineHelp) =>
        (this.updates, this.onlineHelp) = (updates, onlineHelp);

    /// <summary>Called by the close button; the back key does nothing.</summary>
    protected abstract void Close();

    protected override void Created()
    {
        rateLimiter = new(HelpButton, HelpLimit);
        CloseButton.Clicked += Close;
        HelpButton.Clicked += () => onlineHelp.OpenUrlWithParentalGate(HelpUrlIdentifier.faq_link, rateLimiter);
    }

    protected void Show(FigureType figureType)
    {
        FigureCollection.ToggleFigure(figureType);
        FigureCollection.InitializeBellyScreenOnFigure(figureType);
    }

    protected void FadeFromBlue()
    {
        Tween.Over(FadeDuration, part => Background.Tint = Color.Blend(ColorLibrary.TovanBlue, ColorLibrary.FailureGrey, part)).On(this);
        foreach (var tweener in SafeAreaTweeners) tweener.TweenIn();
    }

    internal void Take(UpdateStage stage)
    {
        stage.Prepare(this);
        (FigureCollection, Background) = (stage.Figures, stage.Ground);
        Background.Tint = ColorLibrary.FailureGrey;
        (Title, Body) = (stage.PutTitle(), stage.PutBody("Information"));

        var (side, size) = Device.IsTablet ? (56, 22) : (44, 16);
        (CloseButton, HelpButton) = (stage.Root.PutBackButton(LineIcon.Cross), stage.Root.PutRoundButton("Help", HelpIcon));
        HelpButton.Rect.Pin(new(1), new(-ScreenBuilding.Edge), new(side));
        if (!Device.IsTablet) HelpButton.Content!.Get<Row>()!.Padding = 10;
        HelpButton.WidenTouch(new(side));
        HelpButton.Object.Add<ButtonAudio>();
        var word = stage.Root.PutText("HelpText", "MOSK_SETTINGS/Help", size, 700);
        word.Tint = ColorLibrary.White;
        word.Align = TextAlign.Right;
        word.Wraps = false;
        word.Stand = TextStand.Capitals;
        word.Rect.Pin(new(1), new(-ScreenBuilding.Edge - side - 16, -ScreenBuilding.Edge), new(240, side));
        foreach (var rect in (UiRect[])[CloseButton.Rect, HelpButton.Rect, word.Rect])
            SafeAreaTweeners.Add(rect.Object.Add<LocalPositionTweener>(tweener =>
            {
                tweener.UseAnchoredPosition = true;
                tweener.InPosition = rect.Position2;
                tweener.OutPosition = rect.Position2 + new Vector2(0, 2 * side);
                tweener.InDuration = MotionStyle.Slide;
            }));
    }

    private const string HelpIcon = "M15 17 A9 9 0 1 1 27.5 25.3 C25 26.4 24 28 24 31 M24 40 V40.1";
}
