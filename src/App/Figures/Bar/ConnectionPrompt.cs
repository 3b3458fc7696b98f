using App.Figures.Connecting;
using App.Figures.Connecting.Screens;
using App.UI;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.Texts;
using App.Utility;
using App.Utility.Texts;
using Engine;
using Engine.Controls;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;
using Engine.Time;
using ServiceSdk.Localization;

namespace App.Figures.Bar;

/// <summary>
/// A speech bubble that leads to the figure roster while no figure is connected. If one waits for its friend, it says what to do.
/// </summary>
public sealed class ConnectionPrompt : Component
{
    public const string Term = "MOSK_UI/Connect Prompt";

    private INavigationController navigationController = null!;
    private INavigationModel navigationModel = null!;
    private FriendshipManager friendshipManager = null!;
    private UiGroup group = null!;
    private Tween? fading;

    [field: Designed] public Button ShortcutButton { get; set; } = null!;
    [field: Designed] public Label ConnectPromptText { get; set; } = null!;

    /// <summary>What belongs to the bubble while it stands above free places; null if it always looks the same.</summary>
    [field: Designed] public SceneObject? AboveSeats { get; set; }

    /// <summary>What belongs to the bubble while it stands beside a figure that waits for its friend.</summary>
    [field: Designed] public SceneObject? BesideFigure { get; set; }

    /// <summary>The bubble's left edge in both places.</summary>
    [field: Designed] public float LeftAboveSeats { get; set; }

    /// <inheritdoc cref="LeftAboveSeats"/>
    [field: Designed] public float LeftBesideFigure { get; set; }

    /// <summary>By how much the bubble is wider than its text.</summary>
    [field: Designed] public float TextPromptSpacingWidth { get; set; } = 44;

    /// <summary>Whether the bubble's width follows its text. If not, the bubble keeps its width.</summary>
    [field: Designed] public bool FollowsText { get; set; } = true;

    public void InjectDependencies(INavigationController navigationController, INavigationModel navigationModel,
        FriendshipManager friendshipManager)
    {
        this.navigationController = navigationController;
        this.navigationModel = navigationModel;
        this.friendshipManager = friendshipManager;
    }

    public void Show()
    {
        Object.Active = true;
        var isFree = friendshipManager.WaitingFigure is null;
        AboveSeats?.Active = isFree;
        BesideFigure?.Active = !isFree;
        Rect.SetAnchoredXPosition(isFree ? LeftAboveSeats : LeftBesideFigure);
        ShowText();
        ResizeBubble();
    }

    public void Hide() => Object.Active = false;

    /// <summary>Lets figures that are just leaving their places go first.</summary>
    public void FadeIn()
    {
        fading?.Kill();
        group.Opacity = 0;
        fading = Tween.To(() => group.Opacity, opacity => group.Opacity = opacity, 1, MotionStyle.PopIn)
            .After(DrumboFigure.AnimationDuration).On(this);
    }

    public void ResizeBubble()
    {
        if (!FollowsText) return;
        Canvas.UpdateAll();
        Rect.SetWidth(ConnectPromptText.DrawnWidth + TextPromptSpacingWidth);
    }

    public void NavigateToDeviceRoster() => navigationController.RequestChangeScreen(
        UiScreenType.DeviceRoster, new ScreenParameterDevicePairing { ReturnScreenType = navigationModel.CurrentScreenType });

    protected override void Created()
    {
        group = Object.GetOrAdd<UiGroup>();
        ShortcutButton.Clicked += NavigateToDeviceRoster;
        LocalizationManagerFacade.OnLanguageChangedEvent += ResizeLater;
    }

    protected override void Disabled() => fading?.Complete();
    protected override void Destroyed() => LocalizationManagerFacade.OnLanguageChangedEvent -= ResizeLater;

    /// <summary>The text has no term while it names the missing friend.</summary>
    private void ShowText()
    {
        var text = ConnectPromptText.Get<Localize>()!;
        if (friendshipManager.WaitingFigure is { } waiting)
        {
            text.Term = "";
            ConnectPromptText.Text = friendshipManager.IsFriendNear
                ? "MOSK_DEVICE_UPDATE/Firmware Update Connecting".Localize()
                : FriendshipTexts.SwitchOn(friendshipManager.MissingFriend, waiting.FigureType);
        }
        else if (text.Term.Length == 0) text.SetTerm(Term);
    }

    /// <summary>Waits for the late phase: the text may be notified of the new language after this.</summary>
    private void ResizeLater(Locale locale) => Loop.Next(Phase.Late, () =>
    {
        if (this.Exists() && Object.ActiveInScene) ResizeBubble();
    });
}
