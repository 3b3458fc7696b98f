using System.Numerics;
using App.Configuration;
using App.Data;
using App.Data.UserData;
using App.Sets;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using Engine.Controls;
using Engine.Input;
using Engine.Layout;
using Engine.Objects;
using static App.Configuration.DebugStateUtility.FeatureFlipType;

namespace App.Debugging;

/// <summary>
/// Developers' panel over the app: versions, the connected figure, some switches, and access to any set. Control+D opens and closes it.
/// </summary>
public sealed class DebugMenu : Component
{
    private const float Width = 424, RowHeight = 36;

    private static readonly (DebugStateUtility.FeatureFlipType Type, string Name)[] flips =
    [
        (FORCE_FIRMWARE_UPDATE, "Update figures at each connection"), (SHOW_PLAY_ANYWHERE, "Play without a figure"),
        (SHOW_TRAINING_LAUNCHER, "Show all sets"), (ADD_SETS_DEBUG_BUTTON_ENABLED, "Offer to own all sets"),
        (SHOW_SYNC_DATA, "Show synced data"),
    ];

    private static readonly (DebugStateUtility.FeatureFlipType Type, string Name)[] consoleFlips =
    [
        (INCLUDE_ERRORS_IN_LOG, "Errors"), (INCLUDE_WARNINGS_IN_LOG, "Warnings"), (INCLUDE_INFO_IN_LOG, "Information"),
        (AUTO_SCROLL_LOG, "Follow new lines"),
    ];

    private readonly DebugStateUtility debugState = DebugStateUtility.GetInstance();
    private INavigationController navigationController = null!;
    private ContentIndex contents = null!;
    private CollectionRoom collection = null!;
    private SceneObject sheet = null!, addSets = null!, training = null!, syncData = null!;

    public void InjectDependencies(INavigationController navigationController, ContentIndex contents, CollectionRoom collection) =>
        (this.navigationController, this.contents, this.collection) = (navigationController, contents, collection);

    public ConsoleView Console { get; private set; } = null!;

    public void ShowUI(bool show) => sheet.Active = show;

    protected override void Created()
    {
        var ground = Object.Put<Shape>("Developer menu", static shape =>
        {
            shape.Corners = 20;
            shape.Tint = Look.Now.Inset;
            shape.Shadow = 6;
        });
        (ground.Rect.AnchorLow, ground.Rect.AnchorHigh, ground.Rect.Pivot) = (new(1, 0), Vector2.One, Vector2.One);
        (ground.Rect.ExtraSize, ground.Rect.Position2) = (new(Width, -32), new(-16, -16));
        sheet = ground.Object;
        sheet.PutLine("Title", "Developers", 700, 22).At(20, 8, 300, 40);
        var scroll = sheet.PutScrollView("Cards");
        scroll.Rect.Fill(12, 12, 12, 52);
        scroll.Content!.Get<Column>()!.Spacing = 12;
        PutCard(scroll, "Actions").Add<DebugActions>(actions => actions.Menu = this);
        var switches = PutCard(scroll, "Switches");
        PutSwitches(switches, flips);
        var add = switches.PutSmallButton("AddSets", "Add all sets to the collection");
        add.Object.Add<SizeHints>(static hints => hints.Height = RowHeight);
        add.Clicked += AddSets;
        addSets = add.Object;
        PutTraining(training = PutCard(scroll, "Training"));
        (syncData = PutCard(scroll, "Synced data")).Add<SyncDataWindow>();
        ExecuteDebugActions();
        PutCard(scroll, "Info").Add<DebugInfo>();
        var console = PutCard(scroll, "Console");
        Console = console.Add<ConsoleView>();
        PutSwitches(console, consoleFlips);
        ShowUI(false);
    }

    protected override void EachFrame()
    {
        if (Keys.IsHeld(Key.LeftControl) && Keys.WentDown(Key.D)) ShowUI(!sheet.Active);
    }

    private static SceneObject PutCard(ScrollView scroll, string title)
    {
        var card = scroll.Content!.Put<Shape>(title, static shape => shape.Corners = 16).Object;
        card.Add<Column>(static column => (column.Padding, column.Spacing, column.StretchesWidth) = (12, 6, true));
        card.PutLabel("Title", title, 16, 700);
        return card;
    }

    private void PutSwitches(SceneObject card, (DebugStateUtility.FeatureFlipType Type, string Name)[] switches)
    {
        foreach (var (type, name) in switches)
        {
            var row = card.Put<Row>("Row", static row => (row.Spacing, row.Align) = (8, Align.Left)).Object;
            row.PutLabel("Text", name, SmallBuilding.TextSize).Object.Add<SizeHints>(static hints => hints.FlexibleWidth = 1);
            var toggle = row.PutSmallToggle($"{type}");
            toggle.SetSilently(debugState.GetState(type) != 0);
            toggle.Changed += _ =>
            {
                debugState.Toggle(type);
                ExecuteDebugActions();
            };
        }
    }

    /// <summary>Shows what has its switch on.</summary>
    private void ExecuteDebugActions()
    {
        addSets.Active = debugState.GetState(ADD_SETS_DEBUG_BUTTON_ENABLED) != 0;
        training.Active = debugState.GetState(SHOW_TRAINING_LAUNCHER) != 0;
        syncData.Active = debugState.GetState(SHOW_SYNC_DATA) != 0;
    }

    private void AddSets()
    {
        foreach (var set in contents.All.Values)
            if (set is { IsHidden: false, IsIdentifierBaseSku: true }) collection.AddToDigitalCollection(set.ContentIdentifier);
    }

    /// <summary>Buttons that open the training of any set, whether or not it is in the collection.</summary>
    private void PutTraining(SceneObject card)
    {
        var grid = card.Put<Grid>("Sets", static grid =>
        {
            grid.Cell = new(119, RowHeight);
            grid.Spacing = new(6, 6);
            grid.Columns = 3;
        }).Object;
        foreach (var (uid, set) in contents.All)
            if (set.ContentType == ContentType.Expansion)
                grid.PutSmallButton(set.ContentIdentifier, set.ContentIdentifier).Clicked += () => OpenTrainingScreen(uid);
    }

    private void OpenTrainingScreen(int uid)
    {
        ShowUI(false);
        navigationController.RequestChangeScreen(UiScreenType.TrainingGroup,
            new ScreenParameterTrainingGroup { ContentId = new ContentIdMosk(uid), ReturnScreenType = UiScreenType.FieldUi });
    }
}
