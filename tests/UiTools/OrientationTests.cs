using Engine;
using Engine.Devices;
using Engine.Time;
using UiTools.Display;
using UiTools.Orientations;
using static Engine.Devices.Orientation;

namespace UiTools.Tests;

public sealed class OrientationTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly IDisposable watch = InterfaceEvents.Start();
    private readonly Holder holder = new();

    public OrientationTests() => DisplayUtility.SetOrientationHandler(holder);

    public void Dispose()
    {
        DisplayUtility.SetOrientationHandler(null);
        watch.Dispose();
        run.Dispose();
    }

    /// <summary>Records the requested orientations. A stubborn device ignores them.</summary>
    private sealed class Holder : IOrientationHandler
    {
        public readonly List<string> Asked = [];
        public Orientation Held = Portrait;
        public bool IsStubborn, IsLocked;

        public Orientation GetCurrentOrientation() => Held;
        public bool GetIsLocked() => IsLocked;
        public void LockOrientation() => IsLocked = true;
        public void UnlockOrientation() => IsLocked = false;

        public Task SetOrientation(Orientation orientation)
        {
            Asked.Add($"{orientation}");
            if (!IsStubborn) Held = orientation;
            return Task.CompletedTask;
        }

        public Task SetAutoRotationModes(bool portrait, bool portraitUpsideDown, bool landscapeLeft, bool landscapeRight)
        {
            Asked.Add($"may turn {portrait} {portraitUpsideDown} {landscapeLeft} {landscapeRight}");
            return Task.CompletedTask;
        }
    }

    public static TheoryData<Orientation[], string[]> Allowed => new()
    {
        { [LandscapeRight], ["LandscapeRight"] },
        { [LandscapeLeft, LandscapeRight], ["LandscapeLeft", "may turn False False True True", "AutoRotation"] },
        { [LandscapeLeft, PortraitUpsideDown], ["PortraitUpsideDown"] },
        { [LandscapeLeft, Portrait], ["may turn True False True False", "AutoRotation"] },
        { [], [] },
    };

    [Theory]
    [MemberData(nameof(Allowed))]
    public void A_device_held_upright_turns_as_little_as_it_must(Orientation[] allowed, string[] expected)
    {
        using var manager = new OrientationManager(allowed);
        HandClock.Advance(2);
        Assert.Equal(expected, holder.Asked);
        Assert.False(manager.IsRefreshing);
    }

    [Fact]
    public void A_stubborn_device_is_asked_twice_and_again_when_the_display_changes()
    {
        holder.IsStubborn = true;
        var manager = new OrientationManager([LandscapeLeft]);
        HandClock.Advance(2);
        Assert.Equal(["LandscapeLeft", "LandscapeLeft"], holder.Asked);

        holder.IsStubborn = false;
        Device.Choose(DeviceModel.Phone);
        HandClock.Advance(1);
        Assert.Equal(3, holder.Asked.Count);

        manager.LockOrientation();
        manager.SetPhoneOrientations([Portrait]);
        HandClock.Advance(1);
        Assert.Equal(3, holder.Asked.Count);
        manager.UnlockOrientation();
        HandClock.Advance(1);
        Assert.Equal("Portrait", holder.Asked[^1]);

        manager.SetActive(false);
        manager.SetPhoneOrientations([LandscapeLeft]);
        manager.Dispose();
        Device.Choose(DeviceModel.Tablet);
        HandClock.Advance(1);
        Assert.Equal(4, holder.Asked.Count);
    }
}
