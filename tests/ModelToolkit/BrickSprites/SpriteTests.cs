using System.Numerics;
using ModelToolkit.BrickSprites;

namespace ModelToolkit.Tests.BrickSprites;

public class SpriteTests
{
    public static TheoryData<float, int, (int Wide, int High)[]> Sheets => new()
    {
        { 1, 3, [(30, 30), (40, 20), (10, 50)] },
        // Two free areas adjoin where the last picture would overlap the third one.
        { 0.875f, 4, [(30, 30), (30, 30), (40, 20), (90, 10)] },
        { 0.46875f, 2, [(200, 100), (200, 100)] },
        { 0, 1, [(100000, 10)] },
    };

    [Theory]
    [MemberData(nameof(Sheets))]
    public void Sprites_lie_side_by_side_and_shrink_together(float factor, int count, (int Wide, int High)[] sizes)
    {
        var service = new BrickSpriteService();
        foreach (var (wide, high) in sizes) service.AddItem(new Sized(wide, high));
        Assert.Equal(factor, service.ComputeViewports(100, 100, 1, 2));
        Assert.Equal(count, service.Items.Count);
        for (var i = 0; i < count; i++)
            for (var j = 0; j < i; j++)
            {
                var (a, b) = (service.Items[i].viewport, service.Items[j].viewport);
                Assert.True(a.X >= b.X + b.Z || b.X >= a.X + a.Z || a.Y >= b.Y + b.W || b.Y >= a.Y + a.W, $"{a} lies on {b}");
            }
        Assert.All(service.Items, item => Assert.True(item.viewport is { X: >= 0, Y: >= 0 } v && v.X + v.Z <= 1 && v.Y + v.W <= 1));
    }

    private sealed class Sized : BrickSpriteData
    {
        public Sized(int wide, int high) => size = new Vector2(wide, high);
    }
}
