using App.Figures.Pictures;
using App.Toys;
using App.UI.Texts;
using App.Utility;
using DeviceSdk.Figures;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;

namespace App.Settings;

/// <summary>A connected figure with its software versions, and a button to reinstall its software.</summary>
[Template]
public sealed class DeviceGrownUpsCardView : Component
{
    [field: Designed] public Shape Ground { get; set; } = null!;
    [field: Designed] public FigureImageSelector FigureImageSelector { get; set; } = null!;
    [field: Designed] public Label FigureName { get; set; } = null!;
    [field: Designed] public Label FirmwareVersionNumber { get; set; } = null!;
    [field: Designed] public Label AssetPackVersionNumber { get; set; } = null!;
    [field: Designed] public Label HardwareVersionNumber { get; set; } = null!;
    [field: Designed] public Label FirmwareVersionText { get; set; } = null!;
    [field: Designed] public Label AssetPackVersionText { get; set; } = null!;
    [field: Designed] public Label HardwareVersionText { get; set; } = null!;
    [field: Designed] public Localize RestoreFigureText { get; set; } = null!;
    [field: Designed] public Button RestoreDeviceButton { get; set; } = null!;

    public void SetupView(IFigureModel figure)
    {
        Ground.Tint = LevelPlayColorScheme.Of(figure.FigureType).Pale;
        FigureImageSelector.SetFigureSprite(OutfitValue.NoOutfit, figure.FigureType);
        FigureName.ShowComposed(() => figure.FigureConstants.FigureLabels.Name.Localize());
        RestoreFigureText.SetTerm(figure.FigureConstants.FigureLabels.RestoreLabels.UpdatingFigure);
        UpdateLabel(FirmwareVersionText, FirmwareVersionNumber, "MOSK_SETTINGS/Firmware version",
            figure.Device.DeviceInfo?.FirmwareRevision?.RevisionString);
        UpdateLabel(AssetPackVersionText, AssetPackVersionNumber, "MOSK_SETTINGS/Asset pack version", figure.AssetPackVersion?.ToString());
        UpdateLabel(HardwareVersionText, HardwareVersionNumber, "MOSK_SETTINGS/Hardware version",
            figure.Device.DeviceInfo?.HardwareRevision?.RevisionString);
    }

    public void AddRestoreDeviceButtonAction(Action action) => RestoreDeviceButton.SetClick(action);

    private static void UpdateLabel(Label title, Label number, string titleKey, string? content)
    {
        title.ShowComposed(() => titleKey.Localize() + ":");
        number.Text = content ?? "";
    }

    private static DeviceGrownUpsCardView Make()
    {
        var made = SceneObject.NewUi(nameof(DeviceGrownUpsCardView));
        var (height, inset, size, line, first) = Device.IsTablet ? (194, 16, 18, 30, 70) : (126, 10, 13, 21, 44);
        made.Add<Shape>(shape => (shape.Corners, shape.Shadow) = (Device.IsTablet ? 24 : 16, 4));
        made.Add<SizeHints>(hints => (hints.Height, hints.MinHeight) = (height, height));
        var side = height - 2 * inset;
        var ground = made.Put<Shape>("Ground", shape => (shape.Corners, shape.CatchesTouches) = (Device.IsTablet ? 16 : 12, false));
        ground.Rect.Pin(new(0, 0.5f), new(inset, 0), new(side));
        var picture = ground.Object.Put<Picture>("Figure", shown => (shown.KeepsAspect, shown.CatchesTouches) = (true, false));
        picture.Rect.Fill(inset / 2, inset / 2, inset / 2, inset / 2);

        var textAt = 2 * inset + side + 4;
        var name = Put("Name", textAt, Device.IsTablet ? 30 : 14, 200, Device.IsTablet ? 22 : 16, 700);
        var (titles, numbers) = (new Label[3], new Label[3]);
        for (var i = 0; i < 3; i++)
        {
            titles[i] = Put($"Version{i}", textAt, first + i * line, Device.IsTablet ? 136 : 96, size, 500);
            numbers[i] = Put($"Number{i}", textAt + (Device.IsTablet ? 142 : 100), first + i * line,
                Device.IsTablet ? 180 : 110, size, 700);
        }
        var restore = made.PutWordButton("Restore", ListRows.Again, "MOSK_DEVICE_UPDATE/Restore Pelto", ColorLibrary.Blue);
        restore.Rect.Pin(new(1), new(0, Device.IsTablet ? -14 : -2), restore.Rect.ExtraSize);
        return made.Add<DeviceGrownUpsCardView>(card =>
        {
            card.Ground = ground;
            card.FigureImageSelector = picture.Object.Add<FigureImageSelector>();
            card.FigureName = name;
            card.RestoreFigureText = restore.Object.FindBelow<Localize>(Inactive.Include)!;
            card.RestoreDeviceButton = restore;
            (card.FirmwareVersionText, card.AssetPackVersionText, card.HardwareVersionText) = (titles[0], titles[1], titles[2]);
            (card.FirmwareVersionNumber, card.AssetPackVersionNumber, card.HardwareVersionNumber) = (numbers[0], numbers[1], numbers[2]);
        });

        Label Put(string name, float x, float y, float width, float size, int weight)
        {
            var label = made.PutLabel(name, "", size, weight);
            (label.Wraps, label.SmallestSize) = (false, size * 0.7f);
            label.Rect.Pin(new(0, 1), new(x, -y), new(width, size * 1.4f));
            return label;
        }
    }
}
