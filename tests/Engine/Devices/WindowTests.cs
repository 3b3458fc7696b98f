using System.Numerics;
using Engine.Controls;
using Engine.Devices;
using Engine.Input;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;

namespace Engine.Tests.Devices;

public sealed class WindowTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();

    public WindowTests() => Window.Open("Tests", offscreen: true);

    public void Dispose() => run.Dispose();

    [Fact]
    public void Touches_on_the_device_and_beside_it_never_meet()
    {
        var pressed = new List<string>();
        Button("device", Canvas.New("Screen"));
        var beside = Window.Beside = Canvas.New("Tools");
        Window.BesideWidth = 400;
        Button("beside", beside);
        HandClock.Advance(HandClock.FrameTime);

        var (device, tools) = (Middle(Window.Plan.Device), Middle(Window.Plan.Beside));
        Tap(device, device);
        Tap(tools, tools);
        Tap(device, tools); // begun on the device, it ends there
        Tap(new(3, 3), device); // begun on the ground beside the casing, it is nobody's
        Assert.Equal(["device", "beside"], pressed);

        void Button(string name, Canvas canvas)
        {
            var made = new SceneObject(name, canvas.Object);
            made.Rect.Fill();
            made.Add<Shape>();
            made.Add<Button>().Clicked += () => pressed.Add(name);
        }

        static void Tap(Vector2 from, Vector2 to)
        {
            WindowEvents.Pointer(RawKind.Pressed, -1, from);
            HandClock.Advance(HandClock.FrameTime);
            WindowEvents.Pointer(RawKind.Moved, -1, to);
            WindowEvents.Pointer(RawKind.Released, -1, to);
            HandClock.Advance(HandClock.FrameTime);
        }

        static Vector2 Middle(SkiaSharp.SKRect area) => new(area.MidX, area.MidY);
    }

    [Fact]
    public void The_device_keeps_its_size_whatever_room_the_window_leaves_it()
    {
        Device.Choose(DeviceModel.Phone, 2);
        var canvas = Canvas.New("Screen");
        Window.BesideWidth = 700;
        HandClock.Advance(HandClock.FrameTime);
        Assert.Equal((new Vector2(1688, 780), 320, new Vector2(1688, 780)), (Device.Pixels, Device.Dpi, canvas.Size));
        using var picture = SkiaSharp.SKBitmap.Decode(Window.DevicePicture());
        Assert.Equal((1688, 780), (picture.Width, picture.Height));
    }
}
