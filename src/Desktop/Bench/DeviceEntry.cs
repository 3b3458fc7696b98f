using App.Figures.Connecting;
using App.Toys;
using App.Utility;
using DeviceSdk.Devices;
using Engine.Controls;
using Engine.Injection;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;
using Radio;

namespace Desktop.Bench;

/// <summary>One device as the app sees it: how near it is, how far its connection has come, and then all that it offers.</summary>
internal sealed class DeviceEntry : Component
{
    private const double FailureSeconds = 10;

    private readonly Dictionary<IZEKOService, PortEntry> ports = [];
    private IZEKODeviceManager manager = null!;
    private Interview interview = null!;
    private IConnectionStateManager? app;
    private Label name = null!, state = null!, connect = null!;
    private Button link = null!;
    private Shape progress = null!;
    private SceneObject renaming = null!;
    private TextInput newName = null!;
    private string failure = "";
    private double failureEnds;

    public IZEKODevice Device { get; private set; } = null!;

    /// <summary>Whether the device is out of reach, and the reason has been shown long enough.</summary>
    public bool IsOver => Device.State == DeviceState.DisconnectedNotAdvertising && Clock.Now >= failureEnds;

    private IConnectionStateManager? App => app ??= Services.Current?.Find<IConnectionStateManager>();

    private bool IsFree => Device.State is DeviceState.DisconnectedAdvertising or DeviceState.DisconnectedNotAdvertising;

    public static DeviceEntry Put(SceneObject parent, IZEKODeviceManager manager, IZEKODevice device, Interview interview) =>
        Lifecycle.Build(() =>
        {
            var entry = parent.Put<Column>(device.DeviceID, column => column.StretchesWidth = true).Object.Add<DeviceEntry>();
            (entry.manager, entry.Device, entry.interview) = (manager, device, interview);
            entry.Build();
            return entry;
        });

    public void Fail(string reason) => (failure, failureEnds) = (reason, Clock.Now + FailureSeconds);

    public void Refresh()
    {
        var own = Device.DeviceName ?? "";
        if (Device.GetFigureType() != FigureType.Unknown) own = ToyCard.WithoutSign(own);
        name.Text = SystemRadio.Owns(Device.DeviceID) ? $"{own} ({"real".Local()})" : own;
        state.Text = Device.State switch
        {
            DeviceState.Connecting => "Connecting".Local(),
            DeviceState.Interrogating => "Answers questions".With($"{interview.Answered}/{interview.Asked}"),
            DeviceState.InterrogationFinished => "Questions about modes".With($"{interview.AskedAboutModes}"),
            _ when Clock.Now < failureEnds => failure.Local(),
            _ => $"{"Calling".Local()}, {Device.RSSIValue} dBm",
        };
        state.Tint = IsFree && Clock.Now < failureEnds ? ColorLibrary.DarkRed : ColorLibrary.AlmostBlack;
        connect.Text = (IsFree ? "Connect" : "Disconnect").Local();
        link.Usable = !IsFree || App?.CurrentState != State.Scanning; // what the app looks for stays free
        progress.Object.Active = Device.State == DeviceState.Interrogating;
        if (interview.Asked > 0) progress.Rect.SetWidth(368f * interview.Answered / interview.Asked);
        renaming.Active = Device is { State: DeviceState.InterrogationFinished, IsBootLoader: false };
        ShowPorts();
    }

    private void Build()
    {
        var top = PutPart("Top", 56);
        top.Put<Shape>("Line", shape => shape.Tint = ColorLibrary.Silver).At(12, 0, 368, 1);
        progress = top.Put<Shape>("Progress", shape => (shape.Tint, shape.Corners) = (ColorLibrary.Progress, Corners.Pill)).At(12, 0, 0, 4);
        name = top.PutText("", weight: 700, size: 16).At(12, 8, 260, 22);
        state = top.PutText("").At(12, 30, 276, 20);
        link = top.PutSmallButton("Connect").At(292, 12, 88, 32);
        link.Clicked += () =>
        {
            if (IsFree) Borrow();
            else manager.DisconnectDevice(Device);
        };
        connect = link.Content!.FindBelow<Label>(Inactive.Include)!;

        renaming = PutPart("Renaming", 40);
        newName = renaming.PutSmallTextInput("New name", "New name").At(12, 2, 272, 32);
        newName.Limit = 14;
        renaming.PutSmallButton("Rename").At(292, 2, 88, 32).Clicked += () =>
        {
            if (!string.IsNullOrWhiteSpace(newName.Text)) Device.UpdateDeviceName(newName.Text); // the device takes as much of it as fits
            newName.Text = "";
        };
    }

    protected override void Destroyed() => app?.OnStateChanged -= GiveBack;

    private void Borrow()
    {
        manager.ConnectToDevice(Device);
        App?.OnStateChanged -= GiveBack;
        App?.OnStateChanged += GiveBack;
    }

    /// <summary>The app finds no toy that is connected already, so it gets this one back as soon as it looks for toys.</summary>
    private void GiveBack(State appState)
    {
        if (appState != State.Scanning || IsFree || manager.FlashState != DeviceFlashState.Idle) return;
        if (Services.Current?.Find<IFigureModelManager>()?.IsDeviceConnected(Device.DeviceID) != true) manager.DisconnectDevice(Device);
    }

    private SceneObject PutPart(string name, float height) =>
        Object.Put<SizeHints>(name, hints => hints.Height = height).Object;

    private void ShowPorts()
    {
        var services = Device.Services;
        if (ports.Count > 0)
        {
            foreach (var gone in ports.Keys.Except(services).ToArray())
            {
                ports[gone].Object.Destroy();
                ports.Remove(gone);
            }
        }
        if (Device.State != DeviceState.InterrogationFinished) return;
        foreach (var service in services)
            if (!ports.ContainsKey(service)) ports.Add(service, PortEntry.Put(Object, service));
    }
}
