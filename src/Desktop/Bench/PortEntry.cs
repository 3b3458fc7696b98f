using DeviceSdk.Devices;
using DeviceSdk.Messages;
using DeviceSdk.Services;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;

namespace Desktop.Bench;

/// <summary>One port of a connected device: what is attached, one mode at a time with its live value, and a way to drive it.</summary>
internal sealed class PortEntry : Component
{
    private const float LineHeight = 28;
    private const int MostNumbers = 3;

    private IZEKOService service = null!;
    private Button next = null!;
    private Label mode = null!, value = null!;
    private ZEKOValue? shown;

    public static PortEntry Put(SceneObject parent, IZEKOService service) => Lifecycle.Build(() =>
    {
        var isDriven = service is IZEKOMotorBase or ZEKOSingleColorLight or ZEKORGBLight;
        var port = parent.Put<SizeHints>($"Port {service.ConnectInfo.PortID}",
            hints => hints.Height = isDriven ? 2 * LineHeight : LineHeight).Object.Add<PortEntry>();
        port.service = service;
        port.Build();
        return port;
    });

    protected override void Late()
    {
        var now = service.InputFormat?.Mode;
        mode.Text = now is { } number ? service.modeInformationForModeNo(number)?.Name ?? "" : "";
        next.Object.Active = next.Usable || mode.Text.Length > 0; // some modes never report a value
        var latest = now is { } current ? service.ValueForMode(current) : null;
        if (latest == shown) return;
        shown = latest;
        value.Text = latest is null ? "" : Describe(latest);
    }

    /// <summary>As people measure it, with its unit; of a long row only the beginning.</summary>
    private string Describe(ZEKOValue latest)
    {
        var numbers = latest.SIValues ?? latest.RawValues;
        var shown = string.Join(" ", numbers.Take(MostNumbers).Select(static number => $"{number:0.#}"))
            + (numbers.Length > MostNumbers ? " …" : "");
        return $"{shown} {service.modeInformationForModeNo(latest.Mode)?.Symbol}".TrimEnd();
    }

    private void Build()
    {
        Object.PutText($"{service.ConnectInfo.PortID}", weight: 700).At(12, 2, 24, 24);
        Object.PutText(service.ServiceName is "Undefined" ? service.ioType.ToString().Replace("ZEIOType", "") : service.ServiceName).At(38,
            2, 150, 24);
        next = Object.PutSmallButton("Mode").At(194, 2, 82, 24);
        next.Clicked += ShowNextMode;
        mode = next.Content!.FindBelow<Label>(Inactive.Include)!;
        value = Object.PutText("", weight: 700, align: TextAlign.Right).At(282, 2, 98, 24);

        if (service is IZEKOMotorBase motor) PutSlider(-100, power => motor.SendCommand(motor.SetPowerCommand(power)));
        if (service is ZEKOSingleColorLight)
            PutSlider(0, percent => service.SendCommand(new ZEKOSingleColorLight.SetPercentCommand { Percentage = percent }));
        if (service is ZEKORGBLight) PutColors();
        // What the app listens to stays as it is: a figure would tell it nothing more.
        next.Usable = !IOTypes.MOSKServices.Contains(service.ioType);
        if (next.Usable && service.InputFormat is null) service.UpdateInputFormat(service.DefaultInputFormat);
    }

    private void ShowNextMode()
    {
        var modes = service.ModeInformation.AttachedIOModeInformation;
        var at = Array.FindIndex(modes, known => known.Number == service.InputFormat?.Mode);
        if (modes.Length > 0) service.UpdateCurrentInputFormatWithNewMode(modes[(at + 1) % modes.Length].Number);
    }

    private void PutSlider(int low, Action<int> drive)
    {
        var slider = Object.PutSmallSlider("Drive", low, 100).At(38, LineHeight, 342, 24);
        slider.WholeSteps = true;
        slider.SetSilently(0);
        slider.Changed += power => drive((int)power);
    }

    private void PutColors()
    {
        const float size = 20, step = 32;
        foreach (var (index, color) in ZEKORGBLight.DefaultColorSet.Index())
        {
            var dot = Object.Put<Shape>($"Colour {index}", shape =>
            {
                shape.Corners = Corners.Pill;
                shape.Tint = color;
            }).At(38 + step * index, LineHeight + 2, size, size);
            dot.Object.Add<Button>().Clicked += () => service.SendCommand(new ZEKORGBLight.SetColorIndexCommand { ColorIndex = index });
        }
    }
}
