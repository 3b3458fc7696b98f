using System.Numerics;
using App.UI.Buttons;
using App.UI.Tweeners;
using App.Utility;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Media;
using Engine.Objects;

namespace App.Videos;

/// <summary>Template of the full-screen video, whose controls slide in from below.</summary>
[Template]
internal static class VideoPanel
{
    private const string Pause = "M16 8 V40 M32 8 V40";

    private static VideoPlayerUtility Make()
    {
        var made = SceneObject.NewUi(nameof(VideoPanel));
        made.Rect.Fill();
        // Not around the controls: a tap on their slider would hide them.
        var ground = made.Put<Shape>("VideoGround", shape => shape.Tint = ColorLibrary.Black);
        ground.Rect.Fill();
        var picture = made.Put<TexturePicture>("Picture", picture => picture.CatchesTouches = false);
        var aspect = picture.Object.Add<KeepAspect>(keep => (keep.Kind, keep.Ratio) = (AspectKind.Inside, 16f / 9));

        var (edge, height) = Device.IsTablet ? (24, 80) : (16, 72);
        var controls = made.Put<Shape>("Controls", shape => (shape.Corners, shape.Shadow) = (24, 4)).Object;
        (controls.Rect.AnchorLow, controls.Rect.AnchorHigh, controls.Rect.Pivot) = (Vector2.Zero, Vector2.UnitX, new(0.5f, 0));
        (controls.Rect.ExtraSize, controls.Rect.Position2) = (new(-2 * edge, height), new(0, edge));
        controls.Add<Row>(row => (row.Padding, row.Spacing, row.Align) = (Padding.Sides(16, 0), 20, Align.Left));
        var toggle = controls.PutRoundButton("PlayPause", Pause, ButtonLook.Second);
        toggle.Object.Add<ButtonAudio>();
        var pause = toggle.Content!.FindBelow<LineIcon>()!;
        var play = toggle.Content!.Put<LineIcon>("PlayIcon", icon => icon.Path = LineIcon.Play);
        play.Object.Active = false;
        var slider = controls.PutSlider("Scrub");
        slider.Object.Get<SizeHints>()!.FlexibleWidth = 1;

        return made.Add<VideoPlayerUtility>(video =>
        {
            (video.VideoPlayer, video.TargetImage, video.AspectRatioFitter) = (made.Add<VideoPlayer>(), picture, aspect);
            video.Ground = ground;
            video.PlayPauseButton = toggle;
            video.PauseIcon = pause.Object;
            video.PlayIcon = play.Object;
            video.ScrubSlider = slider;
            video.ShowControlsButton = ground.Object.Add<Button>();
            video.ControlsTweener = controls.Add<PivotTweener>(tweener =>
                (tweener.InPivot, tweener.OutPivot, tweener.InDuration) = (new(0.5f, 0), new(0.5f, 1 + 2f * edge / height), 0.32f));
        });
    }
}
