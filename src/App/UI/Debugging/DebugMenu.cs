using System.Globalization;
using System.Numerics;
using App.Configuration;
using App.Data;
using App.Figures;
using App.Sets;
using App.UI.Navigation;
using App.UI.Navigation.Screens.MainMap;
using Engine.Controls;
using Engine.Devices;
using Engine.Input;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;
using Foundation.Versions;
using static App.Configuration.DebugStateUtility.FeatureFlipType;

namespace App.UI.Debugging;

/// <summary>
/// Developers' panel over the app: versions, the connected figure, some switches, and access to any set. Control+D opens and closes it.
/// </summary>
public sealed class DebugMenu : Component
{
    private const float Width = 424, RowHeight = 36;
    private const double SecondsBetweenLooks = 0.4;

    private static readonly (DebugStateUtility.FeatureFlipType Type, string Name)[] flips =
    [
        (FORCE_FIRMWARE_UPDATE, "Update figures at each connection"), (SHOW_PLAY_ANYWHERE, "Play without a figure"),
        (SHOW_TRAINING_LAUNCHER, "Show all sets"),
    ];

    private static readonly (DebugStateUtility.FeatureFlipType Type, string Name)[] consoleFlips =
    [
        (INCLUDE_ERRORS_IN_LOG, "Errors"), (INCLUDE_WARNINGS_IN_LOG, "Warnings"), (INCLUDE_INFO_IN_LOG, "Information"),
        (AUTO_SCROLL_LOG, "Follow new lines"),
    ];

    private readonly List<(Func<string> Value, DebugWindowInfo Row)> rows = [];
    private readonly DebugStateUtility debugState = DebugStateUtility.GetInstance();
    private INavigationController navigationController = null!;
    private IDataManager dataManager = null!;
    private IFigureModelManager figures = null!;
    private SceneObject sheet = null!, training = null!;
    private double lastLook;
    private long lastFrame;

    public void InjectDependencies(INavigationController navigationController, IDataManager dataManager, IFigureModelManager figures) =>
        (this.navigationController, this.dataManager, this.figures) = (navigationController, dataManager, figures);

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
        PutSwitches(PutCard(scroll, "Switches"), flips);
        PutTraining(training = PutCard(scroll, "Training"));
        training.Active = debugState.GetState(SHOW_TRAINING_LAUNCHER) != 0;
        PutInfo(PutCard(scroll, "Info"));
        var console = PutCard(scroll, "Console");
        Console = console.Add<ConsoleView>();
        PutSwitches(console, consoleFlips);
        ShowUI(false);
    }

    protected override void EachFrame()
    {
        if (Keys.IsHeld(Key.LeftControl) && Keys.WentDown(Key.D)) ShowUI(!sheet.Active);
        if (!sheet.Active || Clock.RealNow < lastLook + SecondsBetweenLooks) return;
        foreach (var (value, row) in rows) row.SetValue(value());
        (lastLook, lastFrame) = (Clock.RealNow, Clock.Frame);
    }

    private static SceneObject PutCard(ScrollView scroll, string title)
    {
        var card = scroll.Content!.Put<Shape>(title, static shape => shape.Corners = 16).Object;
        card.Add<Column>(static column => (column.Padding, column.Spacing, column.StretchesWidth) = (12, 6, true));
        card.PutLabel("Title", title, 16, 700);
        return card;
    }

    private void PutInfo(SceneObject card)
    {
        var version = VersionUtil.Load();
        Put("App Version",
            () => string.Create(CultureInfo.InvariantCulture, $"v: {version} b: {VersionUtil.GetBundleIdentifierCode(version)}"));
        Put("Device",
            static () => string.Create(CultureInfo.InvariantCulture,
                $"{Device.Points.X} × {Device.Points.Y}, {Device.Density} pixels a point"));
        Put("FPS Count",
            () => ((Clock.Frame - lastFrame) / Math.Max(Clock.RealNow - lastLook, 0.001)).ToString("0", CultureInfo.InvariantCulture));
        Put("Memory Usage", static () => string.Create(CultureInfo.InvariantCulture, $"{Environment.WorkingSet / 1_000_000} MB"));
        Put("Scanned tags", () => dataManager.GetScannedTags() is { Count: > 0 } tags
            ? string.Join(' ', tags.Select(static tag => tag.ToString("000", CultureInfo.InvariantCulture)))
            : "None found");
        Put("Device Name", () => OfFigure(static figure => figure.DeviceName));
        Put("Device ID", () => OfFigure(static figure => figure.DeviceID));
        Put("Device Volume",
            () => OfFigure(static figure => figure.TryGet<DeviceVolumeLevel>(out var level)
                ? level.Volume.ToString(CultureInfo.InvariantCulture)
                : ""));
        Put("Device Hardware Version", () => OfFigure(static figure => $"{figure.Device.DeviceInfo?.HardwareRevision}"));
        Put("Device Firmware Version", () => OfFigure(static figure => $"{figure.Device.DeviceInfo?.FirmwareRevision}"));
        Put("Device Asset Pack Version", () => OfFigure(static figure => $"{figure.AssetPackVersion}"));

        void Put(string name, Func<string> value)
        {
            var row = card.PutDebugInfo(name);
            row.SetName(name);
            foreach (var label in row.Object.AllBelow<Label>()) label.Size = SmallBuilding.TextSize;
            rows.Add((value, row));
        }
    }

    private string OfFigure(Func<IFigureModel, string?> tell) => figures.FigureModels is [var figure, ..] ? tell(figure) ?? "" : "None";

    private void PutSwitches(SceneObject card, (DebugStateUtility.FeatureFlipType Type, string Name)[] switches)
    {
        foreach (var (type, name) in switches)
        {
            var row = card.Put<Row>("Row", static row => (row.Spacing, row.Align) = (8, Align.Left)).Object;
            row.PutLabel("Text", name, SmallBuilding.TextSize).Object.Add<SizeHints>(static hints => hints.FlexibleWidth = 1);
            var toggle = row.PutSmallToggle($"{type}");
            (toggle.Object.Get<SizeHints>()!.Width, toggle.Object.Get<SizeHints>()!.Height) = (52, 28);
            toggle.SetSilently(debugState.GetState(type) != 0);
            toggle.Changed += _ =>
            {
                debugState.Toggle(type);
                if (type == SHOW_TRAINING_LAUNCHER) training.Active = debugState.GetState(type) != 0;
            };
        }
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
        foreach (var (uid, set) in dataManager.GetMoskContentData())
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
