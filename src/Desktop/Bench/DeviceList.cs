using App.Utility;
using DeviceSdk.Devices;
using DeviceSdk.Manager;
using Engine.Controls;
using Engine.Objects;
using Engine.Time;
using FigureSimulator;

namespace Desktop.Bench;

/// <summary>
/// What the app's device manager finds around it, the nearest first. One that was lost stays for a while and says why.
/// The app searches too; only a search that was begun here can be stopped here.
/// </summary>
internal sealed class DeviceList : Component
{
    private const double SecondsBetweenLooks = 0.1;

    private readonly Dictionary<string, DeviceEntry> entries = [];
    private IZEKODeviceManager manager = null!;
    private Interviews interviews = null!;
    private SceneObject content = null!;
    private Label nobody = null!, search = null!;
    private Button searching = null!;
    private double nextLook;
    private bool isOurs;

    private bool IsSearching => manager.ScanState is DeviceManagerState.Scanning or DeviceManagerState.ScanRequested;

    public ToyBox Box { get; set; } = null!;

    protected override void Created()
    {
        manager = ZEKODeviceManager.Instance ?? ZEKODeviceManager.Initialize();
        manager.ClearPersistedModeInformationCache(); // otherwise a wrong answer that was remembered would count in every run
        interviews = new(Box);
        var scroll = Object.PutScrollView("Found");
        scroll.Rect.Fill(0, 12, 0, 0);
        content = scroll.Content!;
        nobody = Object.PutText("Switch a toy on and bring it near.").At(12, 4, 368, 24);
        nobody.Tint = ColorLibrary.Grey;
        searching = Object.PutSmallButton("Search").At(296, -34, 84, 28);
        search = searching.Content!.FindBelow<Label>(Inactive.Include)!;
        searching.Clicked += () =>
        {
            isOurs = !IsSearching;
            if (isOurs) manager.Scan();
            else manager.StopScanning();
        };
    }

    protected override void Enabled()
    {
        interviews.Listen();
        manager.OnDeviceStateUpdated += HandleState;
        manager.OnDeviceDisconnected += HandleDisconnection;
    }

    protected override void Disabled()
    {
        interviews.Ignore();
        manager.OnDeviceStateUpdated -= HandleState;
        manager.OnDeviceDisconnected -= HandleDisconnection;
    }

    protected override void Late()
    {
        if (Clock.Now < nextLook) return;
        nextLook = Clock.Now + SecondsBetweenLooks;
        isOurs &= IsSearching;
        search.Text = (isOurs ? "Stop" : "Search").Local();
        searching.Usable = isOurs || !IsSearching;
        foreach (var device in manager.Devices)
        {
            if (entries.TryGetValue(device.DeviceID, out var known) && known.Device == device) continue;
            known?.Object.Destroy();
            entries[device.DeviceID] = DeviceEntry.Put(content, manager, device, interviews.With(device));
        }
        foreach (var entry in entries.Values.Where(entry => entry.IsOver).ToArray())
        {
            entry.Object.Destroy();
            entries.Remove(entry.Device.DeviceID);
        }
        foreach (var (place, entry) in entries.Values.OrderByDescending(entry => entry.Device.RSSIValue).Index())
        {
            if (entry.Object.ChildIndex != place) entry.Object.ChildIndex = place;
            entry.Refresh();
        }
        nobody.Object.Active = entries.Count == 0;
        nobody.Text = (IsSearching ? "Switch a toy on and bring it near." : "Press Search to find toys.").Local();
    }

    private void HandleState(IZEKODevice device, DeviceState before, DeviceState now)
    {
        if (now == DeviceState.InterrogationFailed && entries.TryGetValue(device.DeviceID, out var entry))
            entry.Fail("Did not answer everything");
    }

    private void HandleDisconnection(IZEKODevice device, DeviceDisconnectReason reason)
    {
        if (reason != DeviceDisconnectReason.Closed && entries.TryGetValue(device.DeviceID, out var entry)) entry.Fail("Connection lost");
    }
}
