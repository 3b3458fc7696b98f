using System.Numerics;
using App.UI;
using App.UI.Buttons;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Input;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;

namespace App.Field.Home;

/// <summary>The construction site on an empty field, which leads to the catalogue.</summary>
public sealed class SkuConstructionSite : Component, ITakesPresses
{
    private Tween? motion, leaving;

    [field: Designed] public UiRect Content { get; set; } = null!;
    [field: Designed] public UiRect AddButton { get; set; } = null!;

    public bool IsLeaving => leaving is { IsActive: true };

    /// <summary>The position of the button in world coordinates, which is also valid before the site is fully shown.</summary>
    public Vector3 AddButtonPlace
    {
        get
        {
            var scale = Content.LocalScale;
            Content.LocalScale = Vector3.One;
            var place = AddButton.PointToWorld(new((AddButton.Min + AddButton.Max) / 2, 0));
            Content.LocalScale = scale;
            return place;
        }
    }

    public Tween PlayAdd()
    {
        Content.LocalScale = default;
        return Play(Content.ScaleTo(1, MotionStyle.Slide).With(MotionStyle.PopInEase));
    }

    public Tween PlayRemove() => leaving = Play(Content.ScaleTo(0, MotionStyle.Slide).With(Ease.InBack));

    void ITakesPresses.Pressed(Pointer pointer) => Play(Content.ScaleTo(0.9f, 0.1).With(Ease.InOutSine));
    void ITakesPresses.Released(Pointer pointer) => Play(Content.ScaleTo(1, 0.1).With(Ease.InOutSine));

    private Tween Play(Tween next)
    {
        motion?.Kill();
        return motion = next;
    }
}

[Template]
internal static class SkuConstructionSiteTemplate
{
    internal static SkuConstructionSite Make()
    {
        var root = SceneObject.NewUi("SkuConstructionSite");
        root.Add<SizeHints>(hints => hints.Width = 400 * SkuScaler.Unit);
        var content = new SceneObject("Content", root);
        content.Rect.Fill();
        var graphic = content.Put<Picture>("Graphic", picture => picture.Sprite = Packaged.Load<Sprite>("pictures/construction-site"));
        graphic.Rect.Pin(new(0.5f, 0), new(0, SkuTemplate.Ground - 30 * SkuScaler.Unit),
            new Vector2(380, 380 * 216 / 340f) * SkuScaler.Unit);
        var side = Device.IsTablet ? 88 : 60;
        var add = graphic.Object.Put<Shape>("Add", shape =>
        {
            shape.Corners = Corners.Pill;
            shape.Tint = ColorLibrary.Yellow;
            shape.Lip = 6;
            shape.LipColor = ColorLibrary.YellowLip;
        });
        add.Rect.Pin(new(0.5f, 0.62f), default, new(side));
        add.Rect.Pivot = new(0.5f);
        var plus = add.Object.Put<LineIcon>("Plus", icon => icon.Path = LineIcon.Plus);
        plus.Rect.Fill(side / 4f, side / 4f, side / 4f, side / 4f);
        SkuTemplate.PutWords(SkuTemplate.PutPill(content), "MOSK_BI/Add Your First Set").Object.Parent!
            .Get<Row>()!.Padding = Padding.Sides(20);
        root.Add<Button>();
        root.Add<ButtonAudio>();
        return root.Add<SkuConstructionSite>(site => (site.Content, site.AddButton) = (content.Rect, add.Rect));
    }
}
