using System.Net;
using Engine;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Time;
using ModelToolkit.Utilities;

namespace ModelToolkit.Tests.Utilities;

public sealed class WaitingTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    public void Dispose() => run.Dispose();

    [Fact]
    public async Task A_wait_can_be_given_up_while_the_task_runs_on()
    {
        var work = new TaskCompletionSource<int>();
        using var cancel = new CancellationTokenSource();
        var cancelled = 0;
        var waiting = work.Task.WithCancellation(cancel.Token, () => cancelled++);
        var patient = work.Task.WithCancellation(CancellationToken.None);
        cancel.Cancel();
        HandClock.Advance(0.1);
        Assert.True(waiting.IsCanceled);
        Assert.Equal(cancel.Token, (await Assert.ThrowsAnyAsync<OperationCanceledException>(() => waiting)).CancellationToken);
        Assert.Equal((1, false), (cancelled, work.Task.IsCompleted));

        work.SetResult(7);
        HandClock.Advance(0.1);
        Assert.Equal(7, await patient);
        Assert.Equal(7, await work.Task.WithCancellation(cancel.Token, () => cancelled++));
        Assert.Equal(1, cancelled);
    }

    [Fact]
    public void Groups_fade_and_things_shake_back_to_rest()
    {
        var group = SceneObject.NewUi("Group").Add<UiGroup>();
        Routine.Start(group.AnimateAlpha(0, 1, Curve.Line(), 1));
        HandClock.Advance(0.5);
        Assert.InRange(group.Opacity, 0.45f, 0.55f);
        HandClock.Advance(0.6);
        Assert.Equal(1, group.Opacity);
        Utils.ToggleUiGroup(group, false);
        Assert.Equal((0, false, false), (group.Opacity, group.Usable, group.CatchesTouches));
        Utils.ToggleUiGroup(null, true);

        var picture = SceneObject.NewUi("Picture").Add<Shape>();
        picture.Tint = new(1, 0, 0, 0.2f);
        Routine.Start(Utils.LerpImageAlhpa(picture, 1, 0, 1));
        Assert.Equal(new(1, 0, 0), picture.Tint);
        HandClock.Advance(0.5);
        Assert.InRange(picture.Tint.A, 0.45f, 0.55f);
        HandClock.Advance(0.6);
        Assert.Equal(new(1, 0, 0, 0), picture.Tint);
        Assert.False(Routine.Start(Utils.WaitCO(0)).IsRunning);

        var place = new SceneObject("Shaken").Place;
        place.LocalAngles = new(10, 20, 30);
        var rest = place.Rotation;
        var furthest = 0f;
        Routine.Start(Utils.ShakeTransformCo(place, 1, 20, 5));
        for (var i = 0; i < 70; i++)
        {
            HandClock.Advance(HandClock.FrameTime);
            furthest = MathF.Max(furthest, Turn.Between(rest, place.Rotation));
        }
        Assert.InRange(furthest, 4, 5.1f);
        Assert.True(Near.Equal(rest, place.Rotation));
    }

    [Fact]
    public void The_network_is_there_when_the_probe_answers()
    {
        using var server = new HttpListener();
        var port = FreePort();
        server.Prefixes.Add($"http://127.0.0.1:{port}/");
        server.Start();
        server.GetContextAsync().ContinueWith(context => context.Result.Response.Close(), TaskScheduler.Default);

        Assert.True(Probe($"http://127.0.0.1:{port}/"));
        server.Stop();
        Assert.False(Probe($"http://127.0.0.1:{port}/"));
        Assert.False(Probe(""));

        static bool Probe(string address)
        {
            bool? connected = null;
            Utils.ConnectivityProbe = address;
            Routine.Start(Utils.NetCheckerCo(answer => connected = answer));
            Assert.True(HandClock.AdvanceUntil(() => connected is not null));
            return connected!.Value;
        }
        static int FreePort()
        {
            using var listener = new System.Net.Sockets.TcpListener(IPAddress.Loopback, 0);
            listener.Start();
            return ((IPEndPoint)listener.LocalEndpoint).Port;
        }
    }
}
