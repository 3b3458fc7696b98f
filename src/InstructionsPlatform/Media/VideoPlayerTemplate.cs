using System.Numerics;
using DesignSystem.Buttons;
using DesignSystem.Resources;
using DesignSystem.Tokens;
using DesignSystem.Widgets;
using Engine.Controls;
using Engine.Layout;
using Engine.Media;
using Engine.Objects;
using Engine.Time;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Navigation;
using UiTools.Display;

namespace InstructionsPlatform.Media;

[Template(Label = PresentationFactory.DefaultPresentationDirectory)]
internal static class VideoPlayerTemplate
{
    public static VideoPlayerPresentation Make()
    {
        var root = SceneObject.NewUi("VideoPlayer");
        root.Rect.Fill();
        root.Add<Canvas>();
        var ground = root.Put<Shape>("Ground");
        ground.Rect.Fill();
        var (film, cover) = (PutPicture("Film"), PutPicture("Cover"));

        var overlay = root.Put<UiGroup>("Overlay");
        overlay.Rect.Fill();
        var shade = overlay.Object.Put<Shape>("Shade", static shade =>
        {
            shade.Tint = Colors.Gray1300.WithOpacity(0.35f);
            shade.CatchesTouches = false;
        });
        shade.Rect.Fill();
        var safe = new SceneObject("Safe", overlay.Object);
        safe.Rect.Fill();
        safe.Add<TessaroMarginSafeZoneComponent>();

        var playLook = StepNavigationPresentation.PreviousLook with { Icon = Types.Icon.MediaPauseSolid };
        var large = TessaroResources.GetButtonSize(playLook.GetSize());
        var play = ConfigurableButton.GenerateButton(playLook, "Playback", overlay.Object);
        play.Rect.Pin(new(0.5f), default, new(large));
        // While the film is a step, the place of the close button is taken by that of the view.
        var side = TessaroResources.GetButtonSize(ButtonVariants.CloseButton.GetSize());
        var close = PutButton(Types.Icon.Close, 0);
        var audio = PutButton(Types.Icon.VolumeHigh, 1);
        var subtitles = PutButton(Types.Icon.Subtitle, 2);

        // The controls are placed between the buttons for the steps.
        var aside = large + (DisplayUtility.IsTablet() ? Space.Around.Sm : Space.Around.Xs2);
        var height = TessaroResources.GetProgressBarHeight(onWhite: false);
        var progress = safe.Put<ProgressBar>("Progress", static bar => bar.SetOptions(new() { Knob = Types.Knob.None }));
        (progress.Rect.AnchorLow, progress.Rect.AnchorHigh) = (Vector2.Zero, Vector2.UnitX);
        (progress.Rect.OffsetLow, progress.Rect.OffsetHigh) = (new(aside, (large - height) / 2f), new(-aside, (large + height) / 2f));
        var name = safe.PutLabel("Name", "", 20, 700);
        (name.Tint, name.CatchesTouches) = (Colors.White, false);
        name.Rect.Pin(new(0, 1), default, new(480, 32));

        var spoken = root.Put<Shape>("Subtitle", static ground =>
        {
            ground.Corners = 12;
            ground.Tint = Colors.Gray1300.WithOpacity(0.75f);
            ground.CatchesTouches = false;
        });
        spoken.Rect.Pin(new(0.5f, 0), default, default);
        var text = spoken.Object.PutLabel("Text", "", DisplayUtility.IsTablet() ? 24 : 18, 700);
        text.Align = TextAlign.Centre;
        text.Stand = TextStand.Middle;
        text.Tint = Colors.White;
        text.CatchesTouches = false;
        text.Rect.Fill(20, 8, 20, 8);

        var spinner = new SceneObject("Spinner", root);
        spinner.Rect.Pin(new(0.5f), default, new(112, 80));
        spinner.Add<VideoPlayerLoadingSpinner>();

        var player = root.Add<VideoPlayer>();
        return root.Add<VideoPlayerPresentation>(one =>
        {
            one.Player = player;
            one.Ground = ground;
            one.Film = film;
            one.Cover = cover;
            one.Overlay = overlay;
            one.Spinner = spinner;
            one.PlaybackButton = play;
            one.AudioButton = audio;
            one.SubtitleButton = subtitles;
            one.CloseButton = close;
            (one.Progress, one.ContentName, one.Subtitle) = (progress, name, text);
        });

        TexturePicture PutPicture(string name)
        {
            var picture = root.Put<TexturePicture>(name, static picture => picture.CatchesTouches = false);
            picture.Rect.Fill();
            picture.Object.Add<KeepAspect>();
            return picture;
        }

        ConfigurableButton PutButton(Types.Icon icon, int place)
        {
            var button = ConfigurableButton.GenerateButton(ButtonVariants.CloseButton with { Icon = icon }, $"{icon}", safe);
            button.Rect.Pin(Vector2.One, new(-place * (side + Space.Around.Xs2), 0), new(side));
            return button;
        }
    }
}

/// <summary>A spinner of three bricks that hop one after another.</summary>
public sealed class VideoPlayerLoadingSpinner : Component
{
    private const float Side = 28, Gap = 8, Hop = 24;

    private static readonly Engine.Maths.Color[] colors = [Engine.Maths.Color.Hex("096EF2"), Engine.Maths.Color.Hex("FADB00"),
        Engine.Maths.Color.Hex("E40408")];
    private readonly Shape[] bricks = new Shape[colors.Length];

    protected override void Created()
    {
        for (var i = 0; i < bricks.Length; i++)
        {
            bricks[i] = Object.Put<Shape>($"Brick{i + 1}", brick =>
            {
                brick.Corners = 6;
                brick.Tint = colors[i];
                brick.CatchesTouches = false;
            });
            bricks[i].Rect.Pin(new(0.5f, 0), new((i - 1) * (Side + Gap), 0), new(Side));
        }
    }

    protected override void EachFrame()
    {
        for (var i = 0; i < bricks.Length; i++)
            bricks[i].Rect.Position2 = bricks[i].Rect.Position2 with
            {
                Y = Hop
                * MathF.Max(0, MathF.Sin((float)(Clock.RealNow % 1200) * 5 - i))
            };
    }
}
