using System.Numerics;
using App.Audio;
using App.UI;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;

namespace App.Field.Home;

/// <summary>Plays the unboxing of a set: its box shakes and bursts, bricks fly, and the built model appears out of the dust.</summary>
public sealed class SkuAnimatorUnbox : Component
{
    private const double Tremble = 0.95, Bang = 1.2, Change = 1.36, DustSettles = 1.5;

    /// <summary>The seconds between the start of the sound and the bang in it.</summary>
    private const double SoundLead = 0.36;

    private Tween? motion;

    [field: Designed] public UiRect[] Dust { get; set; } = [];
    [field: Designed] public Particles Bricks { get; set; } = null!;

    /// <param name="whileHidden">Called while dust hides the box, to replace it by the built model.</param>
    public Tween Play(Sku tile, Action bang, Action whileHidden)
    {
        Cleanup();
        var box = tile.ImageContainer;
        PutAt(box, height: 0.5f);
        var sequence = new Sequence()
            .Append(Tween.Over(Tremble, part => box.LocalRotation = Turn.FromAngles(0, 0, 7 * part * MathF.Sin(part * 12 * MathF.PI)))
                .With(Ease.Linear))
            .InsertCall(0.35, () => Throw(3)).InsertCall(0.7, () => Throw(5))
            .Insert(Tremble, box.ScaleTo(new Vector3(1.16f, 0.72f, 1), 0.15).With(Ease.OutQuad))
            .Insert(Tremble + 0.15, box.ScaleTo(new Vector3(0.94f, 1.2f, 1), Bang - Tremble - 0.15).With(Ease.InQuad))
            .InsertCall(Bang - SoundLead, FeedbackEventBus.OnRevealAnimation.Publish)
            .InsertCall(Bang, () =>
            {
                Throw(46);
                bang();
            })
            .Insert(Bang, box.ScaleTo(0.4f, Change - Bang).With(Ease.InQuad))
            .InsertCall(Change, () =>
            {
                whileHidden();
                tile.Label.Opacity = 0;
            })
            .Insert(Change + 0.01, tile.MakeRoom()) // the built model or its name may be wider than the box
            .Insert(Change + 0.08, box.ScaleTo(1, 0.5).With(Ease.OutBack))
            .Insert(DustSettles + 0.3, Tween.To(() => tile.Label.Opacity, value => tile.Label.Opacity = value, 1, MotionStyle.PopIn))
            .Insert(DustSettles + 0.3, tile.Label.Place.ScaleTo(1.12f, 0.16).With(Ease.OutQuad))
            .Insert(DustSettles + 0.46, tile.Label.Place.ScaleTo(1, 0.24).With(Ease.InOutQuad));
        for (var i = 0; i < Dust.Length; i++) AddPuff(sequence, Dust[i], i);
        return motion = sequence.On(this).WhenCompleted(HideDust);
    }

    /// <summary>Shows dust on both sides of a set that has just fallen to the ground.</summary>
    public void StirDust(Sku tile)
    {
        Cleanup();
        PutAt(tile.ImageContainer, height: 0.04f);
        var (sequence, reach) = (new Sequence(), tile.ImageContainer.Width / Rect.LocalScale.X / 2);
        for (var i = 0; i < 8; i++)
        {
            var (puff, side, step) = (Dust[i], i % 2 == 0 ? -1 : 1, i / 2);
            (puff.Position2, puff.LocalScale) = (new(side * reach * (0.4f + 0.18f * step), 0), Vector3.Zero);
            puff.Object.Active = true;
            sequence.Insert(0, puff.SlideTo(new(side * reach * (0.8f + 0.2f * step), 12 + 8 * (step % 2)), 0.6).With(Ease.OutCubic));
            sequence.Insert(0, puff.ScaleTo(0.42f - 0.05f * step, 0.12).With(Ease.OutQuad)).Insert(0.14 + step * 0.04,
                puff.ScaleTo(0, 0.36).With(Ease.InQuad));
        }
        motion = sequence.On(this).WhenCompleted(HideDust);
    }

    /// <summary>Stops the animation at any point and removes all its effects.</summary>
    public void Cleanup()
    {
        motion?.Kill();
        motion = null;
        HideDust();
        Bricks.Stop();
        Bricks.Clear();
    }

    private static void AddPuff(Sequence sequence, UiRect puff, int index)
    {
        var place = SkuAnimatorUnboxTemplate.Puffs[index].Place;
        sequence.InsertCall(Bang, () =>
        {
            (puff.Position2, puff.LocalScale) = (Vector2.Zero, Vector3.Zero);
            puff.Object.Active = true;
        });
        sequence.Insert(Bang, puff.ScaleTo(1, 0.2).With(Ease.OutBack)).Insert(Bang, puff.SlideTo(place, 0.24).With(Ease.OutCubic));
        var leaves = DustSettles + index * 0.025;
        sequence.Insert(leaves, puff.ScaleTo(0, 0.6).With(Ease.InQuad)).Insert(leaves,
            puff.SlideTo(place * 1.5f + new Vector2(0, 30), 0.6).With(Ease.OutQuad));
    }

    private void PutAt(UiRect box, float height)
    {
        Object.ChildIndex = int.MaxValue; // in front of all sets
        Rect.Position = box.PointToWorld(new(box.Min + box.Size * new Vector2(0.5f, height), 0));
        Rect.LocalScale = new(Math.Max(box.Height, 150 * SkuScaler.Unit) / 250);
    }

    private void Throw(int count)
    {
        Bricks.Burst = count;
        Bricks.Play();
    }

    private void HideDust()
    {
        foreach (var puff in Dust) puff.Object.Active = false;
    }
}

[Template]
internal static class SkuAnimatorUnboxTemplate
{
    /// <summary>The positions and sizes of the dust clouds around the centre of a box that is 250 high.</summary>
    internal static readonly (Vector2 Place, float Size)[] Puffs =
    [
        (new(-150, 0), 120), (new(152, 10), 124), (new(-92, 78), 140), (new(96, 74), 146), (new(2, 108), 132), (new(-110, -72), 156),
        (new(108, -76), 160), (new(0, -100), 148), (new(-50, 10), 190), (new(54, 6), 196), (new(0, 16), 180),
    ];

    private static readonly Color[] colors = [ColorLibrary.Red, ColorLibrary.Yellow, ColorLibrary.TovanBlue, ColorLibrary.Green,
        ColorLibrary.Orange, ColorLibrary.White, ColorLibrary.Blue, ColorLibrary.Yellow];

    internal static SkuAnimatorUnbox Make()
    {
        var root = SceneObject.NewUi("Unboxing");
        root.Rect.Pin(new(0.5f), default, new(10));
        root.Add<SizeHints>(hints => hints.IgnoreLayout = true);
        var dust = Array.ConvertAll(Puffs, puff =>
        {
            var picture = root.Put<Picture>("Puff", static picture =>
            {
                picture.Sprite = Packaged.Load<Sprite>("pictures/puff");
                picture.CatchesTouches = false;
            });
            picture.Rect.Pin(new(0.5f), default, new(puff.Size));
            picture.Object.Active = false;
            return picture.Rect;
        });
        var bricks = root.Put<Particles>("Bricks", static bricks =>
        {
            bricks.Pictures = [.. new[] { "2x2", "1x2", "1x1", "2x3" }
                .Select(static size => Packaged.Load<Sprite>("pictures/loose-brick-" + size)!)];
            bricks.Colors = new([
                .. colors.Select(static (color, i) => new Gradient.Key((i + 1f) / colors.Length, color))])
            { IsStepped = true };
            bricks.Duration = 0.01f;
            bricks.Lifetime = new(1.6f, 2.6f);
            bricks.Size = 64;
            bricks.TurnsOver = false; // relative to each other
            // The bricks land on the ground in front of and behind the box.
            bricks.Speed = new(500, 1500);
            bricks.Direction = new(38, 142);
            bricks.Gravity = new(0, -1900, 0);
            bricks.Floor = new(-200, -100);
        });
        bricks.Rect.Pin(new(0.5f), default, new(160, 90));
        return root.Add<SkuAnimatorUnbox>(animator => (animator.Dust, animator.Bricks) = (dust, bricks));
    }
}
