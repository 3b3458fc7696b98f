using DesignSystem.Tokens;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;
using SkiaSharp;
using UiTools.Effects;
using Button = Engine.Controls.Button;

namespace InstructionsPlatform.Moments.Copies;

/// <summary>The progress of one copy.</summary>
internal enum MultiBuildProgress { Uninitialized, Done, InProgress, NotStarted }

/// <summary>The small picture of a copy: green when it is finished, larger and outlined while it is being built.</summary>
public sealed class MultiBuildEntry : Component
{
    private const float Larger = 1.2f, Popped = 1.5f, Green = 0.38f;
    private const string OutlineShader = "MultiBuild/Outline";

    private Tween? motion;

    static MultiBuildEntry() => UiMaterial.Register(OutlineShader, static (canvas, element, material, size, opacity) =>
    {
        using var widened = SKImageFilter.CreateDilate(2, 2);
        using var brush = new SKPaint
        {
            ImageFilter = widened,
            ColorFilter = SKColorFilter.CreateBlendMode(new(0x6A, 0x1F, 0x9E), SKBlendMode.SrcIn),
        };
        canvas.SaveLayer(brush);
        element.DrawPlain(canvas, size, opacity);
        canvas.Restore();
    });

    [field: Designed] internal TexturePicture Outline { get; set; } = null!;
    [field: Designed] internal TexturePicture Image { get; set; } = null!;
    [field: Designed] internal HSBEffect Effect { get; set; } = null!;
    internal MultiBuildProgress Progress { get; private set; }

    /// <summary>The parent of both pictures, which are scaled about its middle.</summary>
    private UiRect Pictures => Image.Object.Parent!.Rect;

    internal static MultiBuildEntry Make(SceneObject parent, AnyTexture? picture)
    {
        const float beyond = 2;
        var made = SceneObject.NewUi("Copy", parent);
        var pictures = SceneObject.NewUi("Pictures", made);
        pictures.Rect.Fill(beyond, beyond, beyond, beyond);
        var outline = pictures.Put<TexturePicture>("Outline", one =>
        {
            one.Texture = picture;
            one.CatchesTouches = false;
            one.Material = new(OutlineShader);
        });
        outline.Rect.Fill();
        outline.Object.Active = false;
        var image = pictures.Put<TexturePicture>("Picture", one => (one.Texture, one.CatchesTouches) = (picture, false));
        image.Rect.Fill();
        var effect = image.Object.Add<HSBEffect>();
        effect.SetHSB(Green, 0.5f, 1);
        effect.SetBlendAmount(0);
        effect.SetColorizeAmount(1);
        return made.Add<MultiBuildEntry>(entry => (entry.Outline, entry.Image, entry.Effect) = (outline, image, effect));
    }

    internal Tween Show(MultiBuildProgress progress, double seconds)
    {
        motion?.Kill();
        if (progress == Progress) return Tween.Nothing(0);
        Progress = progress;
        Outline.Object.Active = progress == MultiBuildProgress.InProgress;
        Effect.SetBlendAmount(progress == MultiBuildProgress.Done ? 1 : 0);
        var scale = progress == MultiBuildProgress.InProgress ? Larger : 1;
        if (seconds <= 0)
        {
            Pictures.LocalScale = new(scale);
            return Tween.Nothing(0);
        }
        var moving = new Sequence();
        if (progress == MultiBuildProgress.Done) moving.Append(Pictures.ScaleTo(Popped, seconds));
        moving.Append(Pictures.ScaleTo(scale, seconds).With(Ease.OutQuad));
        return motion = moving.On(this);
    }
}

/// <summary>Shows the share of finished copies. When it is a button, it opens the grid of all copies.</summary>
public sealed class MultiBuildTick : Component
{
    private const string Ring = "DesignSystem/MultiBuild/Ring";

    private static readonly Color completion = new(0, 132 / 255f, 57 / 255f), border = new(190 / 255f, 190 / 255f, 190 / 255f);

    [field: Designed] internal Button Button { get; set; } = null!;
    [field: Designed] internal Picture Done { get; set; } = null!;
    [field: Designed] internal Shape Middle { get; set; } = null!;
    [field: Designed] internal LineIcon Mark { get; set; } = null!;

    internal static MultiBuildTick Make(SceneObject parent)
    {
        var made = SceneObject.NewUi("Tick", parent);
        var ground = made.Put<Shape>("Ground", static shape => shape.Tint = Color.Clear);
        ground.Rect.Fill();
        PutRing("Border", border);
        var done = PutRing("Done", completion);
        (done.Style, done.FillFrom, done.Filled) = (PictureStyle.Filled, FillFrom.RingClockwise, 0);
        var middle = made.Put<Shape>("Middle", static shape =>
        {
            shape.Tint = Colors.Gray50;
            shape.Corners = Corners.Pill;
            shape.CatchesTouches = false;
        });
        middle.Rect.Fill(14, 14, 14, 14);
        var mark = made.Put<LineIcon>("Mark", static icon =>
        {
            icon.Path = LineIcon.Check;
            icon.Tint = Colors.OffBlack;
            icon.Width = 5;
            icon.CatchesTouches = false;
        });
        mark.Rect.Fill(20, 20, 20, 20);
        var button = made.Add<Button>(one => one.Face = ground);
        made.Add<PressShrink>();
        return made.Add<MultiBuildTick>(tick =>
        {
            tick.Button = button;
            tick.Done = done;
            tick.Middle = middle;
            tick.Mark = mark;
        });

        Picture PutRing(string name, Color color)
        {
            var ring = made.Put<Picture>(name, picture =>
            {
                picture.Sprite = Packaged.Load<Sprite>(Ring);
                picture.Tint = color;
                picture.CatchesTouches = false;
            });
            ring.Rect.Fill(9, 9, 9, 9);
            return ring;
        }
    }

    /// <param name="done">The number of finished copies. When all are finished, the tick can no longer be pressed.</param>
    internal Tween Show(int done, int all, double seconds)
    {
        var isComplete = done >= all;
        Button.Usable = !isComplete;
        var share = (float)Math.Clamp(done, 0, all) / all;
        share = share >= 0.95f ? 1 : share <= 0.05f ? 0 : share;
        (Middle.Tint, Mark.Tint) = isComplete ? (completion, Color.White) : (Colors.Gray50, Colors.OffBlack);
        if (seconds > 0) return Tween.To(() => Done.Filled, part => Done.Filled = part, share, seconds).On(this);
        Done.Filled = share;
        return Tween.Nothing(0);
    }
}
