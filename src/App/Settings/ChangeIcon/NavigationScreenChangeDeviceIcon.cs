using App.Figures.Pictures;
using App.Toys;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.Texts;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;

namespace App.Settings.ChangeIcon;

/// <summary>Changes a figure's sign: a symbol and a colour, which are stored in the figure's name.</summary>
public sealed class NavigationScreenChangeDeviceIcon : NavigationScreenGeneric<ScreenParameterChangeDeviceIcon>
{
    private const string DefaultIconKey = "a", DefaultColorKey = "r";
    private const int IdLength = 4;

    private string iconKey = DefaultIconKey, colorKey = DefaultColorKey;
    private IFigureModel? figureModel;
    private IFigureModelManager figureModelManager = null!;

    [Designed] public Localize title = null!;
    [Designed] public NameSymbolSelector nameSymbolSelector = null!;
    [Designed] public NameColorSelector nameColorSelector = null!;
    [Designed] public Button backButton = null!, confirmButton = null!;
    [Designed] public DeviceIconDataContainer deviceIconDataContainer = null!;

    public override bool CanComeBack => figureModel is not null && figureModelManager.IsDeviceConnected(figureModel.DeviceID);

    public void InjectDependencies(IFigureModelManager figureModelManager) => this.figureModelManager = figureModelManager;

    public override void OnTransitionInStart()
    {
        figureModelManager.ConnectedSubscription.Subscribe(OnConnectionChanged);
        figureModelManager.NameSubscription.Subscribe(OnNameChanged);
        if (figureModel is not null) title.SetTerm(figureModel.FigureConstants.FigureLabels.IconTitle);
    }

    /// <summary>Leaves if the figure has disconnected while the screen was arriving.</summary>
    public override void OnTransitionInEnd()
    {
        if (!CanComeBack) Leave();
    }

    public override void OnTransitionOutStart()
    {
        figureModelManager.ConnectedSubscription.Unsubscribe(OnConnectionChanged);
        figureModelManager.NameSubscription.Unsubscribe(OnNameChanged);
    }

    public override void OnTransitionOutEnd()
    {
        nameSymbolSelector.Deactivate();
        nameColorSelector.Deactivate();
    }

    public override void Return() => GoBack();

    public void ConfirmSelectedDeviceIcon()
    {
        if (!NavigationController.RequestChangeScreen(UiScreenType.PeltoAndSettings, TransitionConfigType.PeltoMenuChangeNameOut,
            TransitionConfigType.None)) return;
        var name = DeviceInfoSerializer.DeserializedDeviceInfo(figureModel!.DeviceName);
        figureModel.SetName(DeviceInfoSerializer.SerializedDeviceInfo(name with
        {
            IconKey = EnsureIconKeyIsValid(),
            ColorKey = EnsureColorKeyIsValid(),
            DeviceID = name.DeviceID.Length > 0 ? name.DeviceID : DeviceIdGenerator.GenerateRandomString(IdLength),
        }));
    }

    public void OnNameChanged(string deviceId, DeviceName name)
    {
        if (deviceId != figureModel?.DeviceID) return;
        if (FigureCustomIcon.TryGetSpriteAndBackgroundColorData(DeviceInfoSerializer.DeserializedDeviceInfo(name.Name),
            deviceIconDataContainer, out var icon, out var color))
            (iconKey, colorKey) = (icon.Key ?? "", color.Key ?? "");
        nameSymbolSelector.Activate(iconKey, deviceIconDataContainer.KeyIconPairs, OnIconKeySet);
        nameColorSelector.Activate(colorKey, deviceIconDataContainer.KeyColorPairs, OnColorSet);
    }

    public void OnConnectionChanged(string deviceId, FigureConnectedState state)
    {
        if (deviceId == figureModel?.DeviceID && !state.IsConnected) Leave();
    }

    protected override void SetSpecificParameters(ScreenParameterChangeDeviceIcon? parameters) =>
        figureModel = figureModelManager.FigureModels.FirstOrDefault(figure => figure.DeviceID == parameters?.DeviceId);

    protected override void Created()
    {
        backButton.Clicked += Return;
        confirmButton.Clicked += ConfirmSelectedDeviceIcon;
    }

    private void OnIconKeySet(string key) => iconKey = key;

    private void OnColorSet(string key)
    {
        colorKey = key;
        nameSymbolSelector.SelectedTint = FigureCustomIcon.InkOn(nameColorSelector._targetImage.Tint);
        nameSymbolSelector.Emphasize();
    }

    private string EnsureIconKeyIsValid() =>
        deviceIconDataContainer.KeyIconPairs.Any(pair => pair.Key == iconKey) ? iconKey : DefaultIconKey;
    private string EnsureColorKeyIsValid() =>
        deviceIconDataContainer.KeyColorPairs.Any(pair => pair.Key == colorKey) ? colorKey : DefaultColorKey;

    private void Leave() => Run(Ask(() => NavigationController.CurrentScreenType != ScreenType || GoBack()));
    private bool GoBack() =>
        Return(TransitionConfigType.PeltoMenuChangeNameOut, TransitionConfigType.None);
}

[Template("Screens/ChangeDeviceIcon", Label = NavigationView.ScreenTemplateLabel)]
internal static class ChangeDeviceIconTemplate
{
    internal static NavigationScreenChangeDeviceIcon Make()
    {
        // The band's top and height, then the distances of the sign, the colours and the button from the upper edge.
        var (top, high, sign, colors, done) = Device.IsTablet ? (144, 328, 288, 552, 656) : (64, 164, 148, 272, 326);
        var root = ScreenBuilding.New("ChangeDeviceIcon", "");
        var band = root.Put<Shape>("Symbols", shape => shape.Tint = ColorLibrary.White.WithOpacity(0.45f));
        band.Rect.Pin(new(0.5f, 1), new(0, -top), new(Device.Points.X, high));
        band.Object.Add<Mask>();
        var preview = band.Object.Put<Shape>("Preview", shape =>
        {
            shape.Corners = Corners.Pill;
            shape.Ring = sign * 0.07f;
            shape.RingGap = 0;
            shape.Shadow = sign * 0.09f;
            shape.ShadowColor = ColorLibrary.WhiteLip;
            shape.CatchesTouches = false;
        });
        preview.Rect.Pin(new(0.5f), new(0, sign * 0.02f), new(sign * 0.86f));
        var strip = new SceneObject("Strip", band.Object);
        strip.Rect.Pin(new(0.5f), new(0, sign * 0.02f), new(high));
        // The strip can be dragged anywhere on the band.
        strip.Put<Shape>("Ground", shape => shape.Tint = ColorLibrary.Transparent).Rect.ExtraSize = new(20 * Device.Points.X, high);
        var content = new SceneObject("Content", strip);
        content.Rect.Fill();
        var symbols = strip.Add<NameSymbolSelector>(selector =>
        {
            selector._viewport = band.Rect;
            selector._contentContainer = content;
            selector._iconSpacing = Device.IsTablet ? 240 : 140;
        });

        var row = root.Put<Row>("Colors", row => (row.Spacing, row.Align, row.Padding) = (16, Align.Middle, 8)).Object;
        row.Rect.Pin(new(0.5f, 1), default, new(Device.Points.X, NameColorButton.ActivatedSize + 24));
        (row.Rect.Pivot, row.Rect.Position2) = (new(0.5f), new(0, -colors));
        if (!Device.IsTablet) row.Rect.LocalScale = new(0.72f, 0.72f, 1);
        var choice = row.Add<NameColorSelector>(selector => (selector._contentContainer, selector._targetImage) = (row, preview));

        var back = root.PutBackButton();
        var title = root.PutTitle("");
        var confirm = root.PutTextButton("Done", "MOSK_UI/Done", ButtonLook.Main, LineIcon.Check);
        confirm.Rect.Pin(new(0.5f, 1), new(0, -done), new(240, Device.IsTablet ? Button.Height : 46));
        confirm.WidenTouch(confirm.Rect.ExtraSize);
        return root.Add<NavigationScreenChangeDeviceIcon>(screen =>
        {
            (screen.ScreenType, screen.NavigationAnalyticsEvent) = (UiScreenType.ChangeDeviceIcon, "change_icon");
            (screen.ScreenDisplayLayer, screen.ScreenOverlayLayerPriority) = (UiScreenDisplayLayer.Overlay, 2);
            screen.DefaultTransitionInType = TransitionConfigType.PeltoMenuChangeNameIn;
            screen.DefaultTransitionOutType = TransitionConfigType.PeltoMenuChangeNameOut;
            screen.title = title.Get<Localize>()!;
            screen.nameSymbolSelector = symbols;
            screen.nameColorSelector = choice;
            screen.backButton = back;
            screen.confirmButton = confirm;
            screen.deviceIconDataContainer = Packaged.Load<DeviceIconDataContainer>(nameof(DeviceIconDataContainer))!;
        });
    }
}
