using App.Atlases;
using App.Play.GameModes;
using App.Toys.Levels;
using App.UI.Buttons;
using App.UI.Decorations;
using App.UI.Texts;
using App.Utility;
using Engine;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;

namespace App.Play.Centre;

/// <summary>The card of a game mode; its swirl turns while the mode is running.</summary>
public sealed class PlayCenterGameModeButton : Component
{
    private AtlasManagementSystem atlas = null!;
    private GameModeEventData gameMode = null!;
    private IGameModeProvider? gameModeProvider;

    [field: Designed] public Swirl Swirl { get; set; } = null!;
    [field: Designed] public Picture Icon { get; set; } = null!;
    [field: Designed] public Shape Background { get; set; } = null!;
    [field: Designed] public Localize Title { get; set; } = null!;
    [field: Designed] public SceneObject PlaceholderText { get; set; } = null!;
    [field: Designed] public Button Button { get; set; } = null!;

    public void Configure(GameModeEventData gameMode, AtlasManagementSystem atlas, Action<GameModeEventData> onClick,
        IGameModeProvider gameModeProvider)
    {
        (this.gameMode, this.atlas, this.gameModeProvider) = (gameMode, atlas, gameModeProvider);
        gameModeProvider.GameModeChanged += UpdateGameModeActiveState;
        var look = gameMode.GameModeViewData!;
        Swirl.SetColors(look.SwirlArmsColor);
        Background.Tint = look.BackgroundColor;
        Object.Name = look.Title.Split('/')[^1].Replace(" ", "", StringComparison.Ordinal) + "Button";
        Title.SetTerm(look.Title);
        if (look.IsPlaceholder) EngineLog.Warning("A GameModeButton contains a placeholder.");
        else PlaceholderText.Destroy();
        Button.SetClick(() => onClick(gameMode));
        // the mode may have been started on the figure before this screen was first opened
        UpdateGameModeActiveState(gameModeProvider.CurrentGameMode, ReasonForGameModeChange.RequestedByApp);
    }

    public void UpdateGameModeActiveState(GameModeEventData activeGameMode, ReasonForGameModeChange reason)
    {
        var isActive = activeGameMode.GameModeActiveHex == gameMode.GameModeActiveHex;
        Swirl.SetActiveAnimation(isActive);
        atlas.GetSpriteFromUIAtlas(gameMode.GetIcon(isActive), sprite =>
        {
            if (this.Exists()) Icon.Sprite = sprite;
        });
    }

    protected override void Destroyed() => gameModeProvider?.GameModeChanged -= UpdateGameModeActiveState;
}

[Template]
internal static class GameModeButtonTemplate
{
    private static readonly ButtonLook look = new(ColorLibrary.White, ColorLibrary.WhiteLip, ColorLibrary.AlmostBlack);

    internal static PlayCenterGameModeButton Make()
    {
        var (inset, below, corner) = Device.IsTablet ? (12, 72, 24) : (8, 36, 16);
        var root = SceneObject.NewUi("GameModeButton");
        root.Add<SizeHints>(hints => hints.Width = 0); // all cards get the same share of the row
        var face = root.Add<Shape>(shape => shape.Corners = corner);
        var content = new SceneObject("Content", root);
        content.Rect.Fill();

        var ground = content.Put<Shape>("Background", shape => shape.Corners = Device.IsTablet ? 16 : 12);
        ground.Rect.Fill(inset, below, inset, inset);
        ground.Object.Add<Mask>();
        var swirl = ground.Object.PutSwirl(new(0.5f), Device.IsTablet ? 760 : 420);
        var icon = ground.Object.PutModePicture();

        var title = content.PutText("Title", "", Device.IsTablet ? 28 : 18, 700);
        title.Align = TextAlign.Centre;
        title.Wraps = false;
        title.Stand = TextStand.Capitals;
        title.SmallestSize = 14;
        title.Rect.Pin(default, new(inset, 0), new(-2 * inset, below));
        title.Rect.AnchorHigh = System.Numerics.Vector2.UnitX;
        var placeholder = content.PutText("Placeholder", "MOSK_PLAY/More Soon", 16, 700);
        placeholder.Align = TextAlign.Centre;
        placeholder.Rect.Pin(new(0.5f, 1), new(0, -2 * inset), new(160, 24));

        foreach (var element in content.AllBelow<Element>(Inactive.Include)) element.CatchesTouches = false;
        var button = root.Add<Button>(made => (made.Face, made.Content, made.Look) = (face, content, look));
        root.Add<ButtonAudio>();
        return root.Add<PlayCenterGameModeButton>(made =>
        {
            made.Swirl = swirl;
            made.Icon = icon;
            made.Background = ground;
            made.Title = title.Get<Localize>()!;
            made.PlaceholderText = placeholder.Object;
            made.Button = button;
        });
    }
}
