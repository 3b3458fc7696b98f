using System.Numerics;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;

namespace App.Field.Scanning;

/// <summary>An animation of how to scan: instructions appear, the camera moves over them, and finds the code.</summary>
public sealed class QrPopupAnimation : Component
{
    private static readonly Vector2 paperAway = new(-26, -4), paperSeen = default, frameAway = new(74, 16), frameSeen = new(28, 2);
    private const float Turned = -10;
    private Sequence? animationSequence;

    [field: Designed] public UiRect Frame { get; set; } = null!;
    [field: Designed] public UiRect Paper { get; set; } = null!;

    protected override void Enabled()
    {
        ResetAnimation();
        animationSequence = SetupAnimation();
    }

    protected override void Disabled() => animationSequence?.Kill();

    private void ResetAnimation()
    {
        animationSequence?.Kill();
        (Frame.Position2, Frame.LocalScale, Paper.Position2) = (frameAway, Vector3.One, paperAway);
        Paper.LocalRotation = Turn.FromAngles(0, 0, Turned);
    }

    private Sequence SetupAnimation()
    {
        const double moveIn = 0.4, moveOut = 0.6;
        var sequence = new Sequence().AppendInterval(1)
            .Append(Frame.SlideTo(frameSeen, moveIn)).Join(Paper.SlideTo(paperSeen, moveIn)).Join(Paper.TurnTo(Quaternion.Identity, moveIn))
            .AppendInterval(1.1).Append(Frame.ScaleTo(0.7f, 0.4).With(Ease.OutBack)).AppendInterval(2)
            .Append(Frame.SlideTo(frameAway, moveOut).With(Ease.InOutBack)).Join(Paper.SlideTo(paperAway, moveOut).With(Ease.InOutBack))
            .Join(Paper.TurnTo(Turn.FromAngles(0, 0, Turned), moveOut)).Join(Frame.ScaleTo(1, moveOut).With(Ease.InOutBack));
        sequence.Loop(-1).On(this);
        return sequence;
    }
}

[Template]
internal static class QrPopupAnimationTemplate
{
    internal static QrPopupAnimation Make()
    {
        var root = SceneObject.NewUi("QrPopupAnimation");
        var scale = Device.IsTablet ? 1 : 0.75f; // fits into the low popup of phones
        root.Rect.ExtraSize = new Vector2(260, 132) * scale;
        var scene = new SceneObject("Scene", root);
        scene.Place.LocalScale = new(scale, scale, 1);
        var paper = scene.Put<Picture>("Paper", picture => picture.Sprite = Packaged.Load<Sprite>("pictures/building-code"));
        paper.Rect.Pin(new(0.5f), default, new(126, 90));
        var frame = scene.Put<LineIcon>("Frame", icon =>
        {
            icon.Path = ScanQrCodeTemplate.Frame;
            icon.Tint = ColorLibrary.Green;
            icon.Width = 3;
        });
        frame.Rect.Pin(new(0.5f), default, new(86));
        return root.Add<QrPopupAnimation>(animation => (animation.Frame, animation.Paper) = (frame.Rect, paper.Rect));
    }
}
