using System.Numerics;
using Engine;
using Engine.Layout;
using Engine.Objects;
using InstructionsPlatform.Utilities;
using RenderingCore.Quality;

namespace InstructionsPlatform.Tests.Utilities;

public sealed class UtilityTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();

    public void Dispose() => run.Dispose();

    [Theory]
    [InlineData(999, 0, "999")]
    [InlineData(1500, 1, "1.5K")]
    [InlineData(1_000_000, 2, "1M")]
    [InlineData(12_345_678, 2, "12.35M")]
    [InlineData(0, 1, "0")]
    [InlineData(-5, 1, "-5")]
    [InlineData(long.MaxValue, 0, "9223Q")]
    public void Large_numbers_are_shortened(long number, int places, string expected) =>
        Assert.Equal(expected, number.FormatNumberSuffix(places));

    [Fact]
    public void Groups_tell_what_their_children_take()
    {
        var canvas = Canvas.New("screen");
        var column = canvas.Object.Add<Column>(column => (column.Spacing, column.Padding) = (10, new(5, 5, 5, 5)));
        var (low, high) = (Child(40), Child(60));
        Child(99).Object.Active = false;
        Assert.Equal(130, column.GetOccupiedHeight());
        Assert.Equal(80, column.GetOccupiedHeight(except: low));
        Assert.True(high.IsWithinScreen());
        QualityManager.SetScreenSizeOverride(320, 200); // the picture of a tool
        Assert.False(high.IsWithinScreen());
        Assert.Equal(320 / DeviceSizeUtil.GetDpi() * 2.54f, DeviceSizeUtil.GetDeviceSizeCm().X, 0.001f);
        QualityManager.SetScreenSizeOverride(4000, 4000);
        high.Position2 = new(-2000, 0);
        Assert.False(high.IsWithinScreen());

        UiRect Child(float size)
        {
            var rect = new SceneObject("child", canvas.Object).Rect;
            rect.ExtraSize = new(size);
            return rect;
        }
    }

    [Fact]
    public void Objects_return_to_their_places()
    {
        var (kept, gone) = (new SceneObject("kept"), new SceneObject("gone"));
        var store = new PlaceStore();
        store.StoreInitialTransformations([kept, gone]);
        kept.Place.Position = new(1, 2, 3);
        gone.DestroyNow();
        store.RevertToInitialTransformations();
        Assert.Equal(Vector3.Zero, kept.Place.Position);
    }

    [Fact]
    public void Rotations_written_differently_are_the_same()
    {
        var turn = Quaternion.CreateFromYawPitchRoll(1, 0, 0);
        var comparer = new ToleranceQuaternionEqualityComparer(0.001f);
        Assert.True(comparer.Equals(turn, -turn));
        Assert.False(comparer.Equals(turn, Quaternion.Identity));
        Assert.Equal(new Vector3(2, 4, -2), new Vector3(2.5f, 3.5f, -2.5f).Round(0));
    }
}
