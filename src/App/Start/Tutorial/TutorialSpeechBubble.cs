using System.Numerics;
using App.Atlases;
using App.UI.Texts;
using App.Utility;
using Engine;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;

namespace App.Start.Tutorial;

/// <summary>The content and the position of a speech bubble.</summary>
public sealed record SpeechBubbleData(string Term, Vector2 Size)
{
    /// <summary>The point of the screen from which the position is measured.</summary>
    public TutorialAnchor Anchor { get; init; }
    public Vector2 AnchoredPosition { get; init; }
    public Vector2 Offset { get; init; }

    /// <summary>
    /// The corner or side of the bubble that is placed at the position. The arrow is positioned relative to it, and the
    /// bubble grows out of it.
    /// </summary>
    public TutorialAnchor Orientation { get; init; }
    public Vector2 ArrowPosition { get; init; }

    /// <summary>The rotation in degrees; at 0 the arrow points down.</summary>
    public float ArrowRotation { get; init; }

    /// <summary>The delay in seconds.</summary>
    public float Delay { get; init; }

    /// <summary>The name of a picture in the user interface's atlas that is shown above the text; null for none.</summary>
    public string? SpriteAddress { get; init; }
    public bool IsBold { get; init; }
}

public sealed class TutorialSpeechBubble : Component
{
    private const float PictureHeight = 120;
    private const double GrowTime = 0.24, ShrinkTime = 0.15;

    private static readonly Curve growth = new(new(0, 0, 0, 1.44f), new(2 / 3f, 1.06f), new(1, 1));

    private AtlasManagementSystem atlasManagementSystem = null!;
    private Tween? motion;

    [field: Designed] public Shape Graphics { get; set; } = null!;
    [field: Designed] public Label Text { get; set; } = null!;
    [field: Designed] public Picture StarterSet { get; set; } = null!;
    [field: Designed] public Picture Arrow { get; set; } = null!;

    public void InjectDependencies(AtlasManagementSystem atlasManagementSystem) => this.atlasManagementSystem = atlasManagementSystem;

    public void Configure(SpeechBubbleData data)
    {
        var hasPicture = data.SpriteAddress is not null;
        StarterSet.Object.Active = hasPicture;
        if (hasPicture) atlasManagementSystem.GetSpriteFromUIAtlas(data.SpriteAddress!, sprite =>
        {
            if (this.Exists()) StarterSet.Sprite = sprite;
        });
        var side = Device.IsTablet ? 20 : 12;
        Text.Rect.Fill(side, 12, side, hasPicture ? PictureHeight + 10 : 12);
        (Text.Align, Text.Weight) = (hasPicture ? TextAlign.Centre : TextAlign.Left, data.IsBold ? 700 : 500);
        Text.ShowComposed(() => data.Term.Localize());

        Rect.Pin(data.Anchor.Point(), data.AnchoredPosition, Vector2.Zero);
        Graphics.Rect.Pin(data.Orientation.Point(), data.Offset, data.Size);
        Arrow.Rect.AnchorLow = Arrow.Rect.AnchorHigh = data.Orientation.Point();
        Arrow.Rect.Position2 = data.ArrowPosition;
        Arrow.Place.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, float.DegreesToRadians(data.ArrowRotation));

        Graphics.Place.LocalScale = Vector3.Zero;
        Graphics.Object.Active = true;
        motion?.Kill();
        motion = Graphics.Place.ScaleTo(1, GrowTime).With(growth).After(data.Delay);
    }

    public void Hide()
    {
        motion?.Kill();
        motion = Graphics.Place.ScaleTo(0, ShrinkTime).With(Ease.InCubic).WhenCompleted(() => Graphics.Object.Active = false);
    }

    internal static TutorialSpeechBubble Put(SceneObject canvas)
    {
        var made = new SceneObject("SpeechBubble", canvas);
        var graphics = made.Put<Shape>("Graphics", shape => (shape.Corners, shape.Shadow, shape.Tint) = (20, 4, ColorLibrary.Blue));
        graphics.Object.Active = false;
        var arrow = graphics.Object.Put<Picture>("Arrow", picture =>
        {
            picture.Sprite = Packaged.Load<Sprite>("icons/bubble-tail");
            picture.Tint = ColorLibrary.Blue;
            picture.CatchesTouches = false;
        });
        (arrow.Rect.Pivot, arrow.Rect.ExtraSize) = (new(0.5f, 1), new(28, 14));
        var picture = graphics.Object.Put<Picture>("StarterSet", picture => picture.KeepsAspect = true);
        (picture.Rect.AnchorLow, picture.Rect.AnchorHigh, picture.Rect.Pivot) = (new(0, 1), new(1, 1), new(0.5f, 1));
        (picture.Rect.ExtraSize, picture.Rect.Position2) = (new(-32, PictureHeight), new(0, -12));
        var text = graphics.Object.PutLabel("Text", "", Device.IsTablet ? 20 : 18);
        (text.SmallestSize, text.Tint) = (14, ColorLibrary.White);
        return made.Add<TutorialSpeechBubble>(bubble =>
        {
            bubble.Graphics = graphics;
            bubble.Text = text;
            bubble.StarterSet = picture;
            bubble.Arrow = arrow;
        });
    }
}
