using App.Audio;
using App.Play.GameModes;
using App.Toys.Levels;
using App.UI.Buttons;
using App.UI.Navigation.Bars;
using App.Utility;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;
using Foundation.Logging;

namespace App.Field.Home;

/// <summary>The tabs of the three main screens.</summary>
public sealed class NavigationBarHub : NavigationBarBase
{
    private readonly IMoskLogger logger = new MoskLogger<NavigationBarHub>();
    private IGameModeProvider? gameModeProvider;

    [field: Designed] public Button PlayCenterButton { get; set; } = null!;
    [field: Designed] public Button FieldButton { get; set; } = null!;
    [field: Designed] public Button CommunityButton { get; set; } = null!;

    /// <summary>Marks the play tab while a game mode is running.</summary>
    [field: Designed] public SceneObject PlayCenterActiveGameMode { get; set; } = null!;

    /// <summary>One per tab.</summary>
    [field: Designed] public List<ButtonSpriteStateSwitcher> SpriteStateSwitchers { get; set; } = [];

    public void InjectDependencies(IGameModeProvider? gameModeProvider) => this.gameModeProvider = gameModeProvider;

    public override void OnTransitionInStart() => FeedbackEventBus.HubBarIn.Publish();

    public void SetPlayCenterLayout() => UpdateLayout(UiScreenType.PlayCenter, MoskScene.PLAYCENTER, PlayCenterButton);
    public void SetCommunityLayout() => UpdateLayout(UiScreenType.Community, MoskScene.COMMUNITY, CommunityButton);

    public void UpdateLayout(UiScreenType screenType, MoskScene scene, Button button)
    {
        if (!NavigationController.RequestChangeScreen(screenType)) return;
        FeedbackEventBus.BeginSceneChange.Publish(scene);
        Open(button);
    }

    public void ActivateHubButton(Button button, UiScreenType screenType)
    {
        logger.Verbose($"Setting the hub button for {screenType} as the active button.");
        Open(button);
    }

    /// <summary>Leaves the tabs unchanged for screens without a tab.</summary>
    public void SetActiveNavigationHubSpriteState(UiScreenType screenType)
    {
        switch (screenType)
        {
            case UiScreenType.Community: ActivateHubButton(CommunityButton, screenType); break;
            case UiScreenType.FieldUi: ActivateHubButton(FieldButton, screenType); break;
            case UiScreenType.PlayCenter: ActivateHubButton(PlayCenterButton, screenType); break;
        }
    }

    protected override void Created()
    {
        PlayCenterButton.Clicked += SetPlayCenterLayout;
        FieldButton.Clicked += () => UpdateLayout(UiScreenType.FieldUi, MoskScene.UI, FieldButton);
        CommunityButton.Clicked += SetCommunityLayout;
        foreach (var tab in SpriteStateSwitchers) Show(tab, isOpen: false);
        Own(NavigationEventBus.OnScreenChanging.Subscribe(SetActiveNavigationHubSpriteState));
        PlayCenterActiveGameMode.Active = gameModeProvider is { CurrentGameMode.GameModeActiveHex: not 0 };
        gameModeProvider?.GameModeChanged += ActivatePlayCenterHighlightedSprite;
    }

    protected override void Destroyed() => gameModeProvider?.GameModeChanged -= ActivatePlayCenterHighlightedSprite;

    private void ActivatePlayCenterHighlightedSprite(GameModeEventData gameMode, ReasonForGameModeChange reason) =>
        PlayCenterActiveGameMode.Active = gameModeProvider!.CurrentGameMode.GameModeActiveHex != 0;

    private void Open(Button button)
    {
        var open = SpriteStateSwitchers.Find(tab => tab.ButtonComponent == button) ?? SpriteStateSwitchers[0];
        foreach (var tab in SpriteStateSwitchers) Show(tab, isOpen: tab == open);
    }

    private static void Show(ButtonSpriteStateSwitcher tab, bool isOpen)
    {
        if (isOpen) tab.SetActiveSprite();
        else tab.SetInactiveSprite();
        var ink = isOpen ? ColorLibrary.DarkBlue : ColorLibrary.AlmostBlack;
        foreach (var element in tab.ButtonComponent.Content!.AllBelow<Element>(Inactive.Include)) element.Tint = ink;
    }
}
