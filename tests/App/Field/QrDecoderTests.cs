using System.Numerics;
using App.Field.Scanning;
using Engine;
using Engine.Pictures;
using Engine.Time;

namespace App.Tests.Field;

public sealed class QrDecoderTests
{
    private const string Text = "https://companion.example/go/371/81202/build/";

    /// <summary>Three pictures are seen within a third of a second.</summary>
    [Theory]
    [InlineData(0, 0)]
    [InlineData(50, 0)]
    [InlineData(0, 50)]
    [InlineData(-58, 0)]
    [InlineData(0, 58)]
    public void A_code_is_read_from_three_pictures_also_on_a_box_that_is_held_at_a_slant(float aroundHeight, float aroundWidth)
    {
        using var run = EngineRun.StartByHand();
        using var picture = See(Quaternion.CreateFromYawPitchRoll(aroundHeight * MathF.PI / 180, aroundWidth * MathF.PI / 180, 0.05f));
        var (decoder, read) = (new QrDecoder(), new List<string>());
        decoder.OnDecoded += read.Add;
        for (var i = 0; i < 3; i++)
        {
            HandClock.Advance(0.2);
            decoder.Decode(() => picture);
        }
        HandClock.Advance(0.2);
        Assert.Contains(Text, read);
    }

    /// <summary>Draws what a camera sees of a code that is turned in front of it, with the noise of a dim room.</summary>
    private static Texture See(Quaternion turn)
    {
        const float lens = 1000, distance = 5; // in pixels, and in the code's own width
        using var code = QrPicture.Draw(Text, 400);
        var (right, up) = (Vector3.Transform(Vector3.UnitX, turn), Vector3.Transform(Vector3.UnitY, turn));
        var (facing, middle, random) = (Vector3.Cross(right, up), new Vector3(0, 0, distance), new Random(1));
        var seen = new Texture(1280, 720);
        seen.Edit(pixels =>
        {
            for (var i = 0; i < pixels.Length; i++)
            {
                var ray = new Vector3((i % 1280 - 640) / lens, (i / 1280 - 360) / lens, 1);
                var point = ray * (Vector3.Dot(middle, facing) / Vector3.Dot(ray, facing)) - middle;
                var (x, y) = (Vector3.Dot(point, right) + 0.5f, Vector3.Dot(point, up) + 0.5f);
                var light = x is < 0 or > 1 || y is < 0 or > 1 ? 0.5f : 0.1f + 0.75f * code.Sample(x, y).R;
                var value = (byte)(255 * light + random.Next(-12, 13));
                pixels[i] = new(value, value, value);
            }
        });
        return seen;
    }
}
