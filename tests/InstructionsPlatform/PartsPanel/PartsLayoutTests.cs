using System.Numerics;
using Engine;
using Engine.Devices;
using InstructionsPlatform.PartsPanel;

namespace InstructionsPlatform.Tests.PartsPanel;

public sealed class PartsLayoutTests
{
    [Theory]
    [InlineData(true, false, 206, 530)]
    [InlineData(true, true, 1028, 616)]
    [InlineData(false, false, 102, 190)]
    [InlineData(false, true, 618, 240)]
    public void Every_part_can_be_seen_on_its_card_beside_its_number(bool isTablet, bool isWide, float width, float height)
    {
        using var run = EngineRun.StartByHand();
        Device.Choose(isTablet ? DeviceModel.Tablet : DeviceModel.Phone);
        foreach (var count in (int[])[1, 2, 6, 12, 60])
        {
            // Sizes of a small round plate, a beam, a brick and a tall brick, and in longer lists of a base plate.
            Vector2[] kinds = [new(0.8f, 0.7f), new(5.4f, 3), new(2.2f, 2), new(1.1f, 3), new(9, 5.5f)];
            Vector2[] sizes = [.. Enumerable.Range(0, count).Select(i => kinds[i % kinds.Length])];
            var layout = PartsLayout.Of(sizes, 1, new(width, height), isWide);
            foreach (var (i, card) in layout.Cards.Index())
            {
                Assert.True(card is { X: >= 0, Y: >= 0 } && card.X + card.Z <= width + 0.1f && card.Y + card.W <= height + 0.1f,
                    $"Card {i} of {count} is not in its room: {card}");
                var (shown, room) = (sizes[i] * layout.Scales[i], new Vector2(card.Z - layout.Room.Number, card.W));
                Assert.True(shown.X <= room.X && shown.Y <= room.Y, $"Part {i} of {count} covers more than its card.");
                Assert.True(MathF.Max(shown.X, shown.Y) >= MathF.Min(layout.Room.Smallest, MathF.Min(room.X, room.Y) * 0.6f),
                    $"Part {i} of {count} can hardly be seen: {shown} on {card}");
                foreach (var other in layout.Cards.Skip(i + 1))
                    Assert.False(card.X < other.X + other.Z - 0.1f && other.X < card.X + card.Z - 0.1f && card.Y < other.Y + other.W - 0.1f
                        && other.Y < card.Y + card.W - 0.1f, $"{card} covers {other}.");
            }
        }
    }

    [Fact]
    public void Buttons_stand_beside_the_parts()
    {
        using var run = EngineRun.StartByHand();
        Device.Choose(DeviceModel.Phone);
        Vector2[] sizes = [.. Enumerable.Repeat(new Vector2(1.1f, 0.9f), 6)];
        Assert.Contains(PartsLayout.Of(sizes, 1, new(132, 190), isWide: false).Cards, static card => card.X > 0);
        Assert.All(PartsLayout.Of(sizes, 1, new(132, 190), isWide: false, [0, 28, 28, 0, 0, 0]).Cards,
            static card => Assert.Equal(0, card.X));

        var withLong = PartsLayout.Of([new(3.5f, 1.2f), new(1.1f, 0.9f)], 1, new(132, 190), isWide: false, [28, 0]);
        Assert.InRange(3.5f * withLong.Scales[0] + withLong.Room.Number + 28, 100, 132);
    }

    [Fact]
    public void A_single_part_has_a_number_that_can_be_read_however_large_the_part_is()
    {
        using var run = EngineRun.StartByHand();
        Device.Choose(DeviceModel.Phone);
        Assert.Equal(PartsLayout.Of([new(2, 2)], 1, new(102, 190), isWide: false).Room.Text,
            PartsLayout.Of([new(18, 10)], 1, new(102, 190), isWide: false).Room.Text);
    }
}
