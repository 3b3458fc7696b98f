using App.Audio;
using App.Figures.Connecting;
using App.Toys;
using App.UI.Navigation;
using App.UI.Navigation.Bars;
using DeviceSdk.Figures;
using Engine.Controls;
using Engine.Objects;

namespace App.Figures.Bar;

/// <summary>
/// Shows the connected figures in their costumes; a tap anywhere opens their menu. It follows connections and costumes also while it is
/// hidden.
/// </summary>
public sealed class NavigationDrumbo : NavigationBarBase
{
    private IFigureModelManager figureModelManager = null!;
    private FriendshipManager friendshipManager = null!;

    [field: Designed] public Button DrumboButton { get; set; } = null!;

    /// <summary>One for each figure that can be connected at the same time.</summary>
    [field: Designed] public DrumboFigure[] DrumboFigures { get; set; } = [];
    [field: Designed] public ConnectionPrompt ConnectionPrompt { get; set; } = null!;

    public void InjectDependencies(IFigureModelManager figureModelManager, FriendshipManager friendshipManager)
    {
        this.figureModelManager = figureModelManager;
        this.friendshipManager = friendshipManager;
        friendshipManager.OnWaitingChanged += ShowFigures;
        figureModelManager.ConnectedSubscription.Subscribe(OnFigureConnectionChanged);
        figureModelManager.OutfitSubscription.Subscribe(OnFigureOutfitUpdated);
        figureModelManager.NameSubscription.Subscribe(OnDeviceNameUpdated);
    }

    /// <summary>The prompt is updated first, so that it slides in together with the bar.</summary>
    public override void OnTransitionInStart() => UpdateConnectionPrompt();

    public override void OnTransitionInEnd()
    {
        UpdateConnectionPrompt();
        ShowAssignedFigures();
    }

    public void UpdateConnectionPrompt()
    {
        if (figureModelManager.FigureModels.Count == 0) ConnectionPrompt.Show();
        else ConnectionPrompt.Hide();
    }

    public void ShowAssignedFigures()
    {
        foreach (var seat in DrumboFigures) seat.ShowIfAssigned();
    }

    public void HideUnassignedFigures()
    {
        foreach (var seat in DrumboFigures) seat.HideIfUnassigned();
    }

    public void NavigateToTovanAndSettings() => NavigationController.RequestChangeScreen(
        UiScreenType.PeltoAndSettings, TransitionConfigType.None, TransitionConfigType.PeltoMenuOverviewIn);

    protected override void Created() => DrumboButton.Clicked += NavigateToTovanAndSettings;
    protected override void Enabled() => HideUnassignedFigures();

    protected override void Destroyed()
    {
        friendshipManager.OnWaitingChanged -= ShowFigures;
        figureModelManager.ConnectedSubscription.Unsubscribe(OnFigureConnectionChanged);
        figureModelManager.OutfitSubscription.Unsubscribe(OnFigureOutfitUpdated);
        figureModelManager.NameSubscription.Unsubscribe(OnDeviceNameUpdated);
    }

    private void OnFigureConnectionChanged(string deviceId, FigureConnectedState connectedState) => ShowFigures();

    /// <summary>Shows the connected figures, or the one that waits for its friend.</summary>
    private void ShowFigures()
    {
        var waiting = figureModelManager.IsFigureConnected ? null : friendshipManager.WaitingFigure;
        IReadOnlyList<IFigureModel> figures = waiting is null ? figureModelManager.FigureModels : [waiting];
        for (var i = 0; i < DrumboFigures.Length; i++)
        {
            var seat = DrumboFigures[i];
            if (i >= figures.Count) seat.Remove();
            else if (seat.FigureModel is null) seat.Show(figures[i]);
            else if (seat.FigureModel != figures[i]) seat.ChangeFigure(figures[i]);
        }
        if (waiting is not null) DrumboFigures[^1].KeepFor(friendshipManager.MissingFriend);
        var wasShown = ConnectionPrompt.Object.Active;
        UpdateConnectionPrompt();
        if (!wasShown && ConnectionPrompt.Object.ActiveInScene) ConnectionPrompt.FadeIn();
    }

    private void OnFigureOutfitUpdated(string deviceID, OutfitValue newOutfit)
    {
        foreach (var seat in DrumboFigures)
        {
            if (!seat.IsAssignedDeviceId(deviceID)) continue;
            // The first outfit event after a connection only reports the costume that the figure already wore.
            if (seat.FigureModel!.TryGet<OutfitValue>(out _))
                (newOutfit == OutfitValue.NoOutfit ? FeedbackEventBus.OnCostumeChangeOut : FeedbackEventBus.OnCostumeChangeIn).Publish();
            seat.UpdateOutfitOnFigure(newOutfit);
        }
    }

    private void OnDeviceNameUpdated(string deviceID, DeviceName deviceName)
    {
        foreach (var seat in DrumboFigures)
            if (seat.IsAssignedDeviceId(deviceID)) seat.UpdateIcon();
    }
}
