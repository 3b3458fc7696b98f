using System.Numerics;
using App.UI;
using App.UI.Tweeners;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;
using UiTools.TweenSequencer;

namespace Gallery.App.Motion;

/// <summary>Elements that slide in and out, a help hint, and a group with animated padding.</summary>
public sealed class TweenersPage : GalleryPage
{
    private LocalPositionTweener slider = null!;
    private PivotTweener riser = null!;

    public override string Title => "Sliding in and out, the help hint, padding";
    public override double BestAfter => 1.8;

    public override IEnumerable<PageState> States =>
    [
        new("In", In),
        new("Out", () =>
        {
            slider.TweenOut();
            riser.TweenOut();
        }),
    ];

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        var cell = root.Rect.Size * 0.5f - new Vector2(32);
        var grid = root.Put<Grid>("Cards", grid => (grid.Cell, grid.Spacing, grid.Align) = (cell, new(16), Align.Middle)).Object;
        grid.Rect.Fill();

        var button = Card(grid, "By position").PutButton("Next", "Next", ButtonLook.Main);
        var width = button.Rect.WishFor(Axis.Horizontal).Preferred;
        button.Rect.Pin(new(0.5f), Vector2.Zero, new(width, Button.Height));
        slider = button.Object.Add<LocalPositionTweener>(tweener =>
        {
            tweener.UseAnchoredPosition = true;
            tweener.OutPosition = new(-cell.X / 2 - width, 0);
            tweener.InDuration = MotionStyle.Slide;
            tweener.OutDuration = MotionStyle.PopOut;
        });

        var figure = Card(grid, "By pivot").Put<Picture>("Figure", picture => picture.Sprite = Packaged.Load<Sprite>("figures/varno"));
        figure.Rect.Pin(new(0.5f, 0), Vector2.Zero, new(cell.Y * 0.7f));
        riser = figure.Object.Add<PivotTweener>(tweener =>
        {
            tweener.InPivot = new(0.5f, 0);
            tweener.OutPivot = new(0.5f, 1);
            tweener.InDuration = 0.5f;
        });
        riser.SetOutPosition();

        var hint = new SceneObject("Hint", Card(grid, "Help hint"));
        hint.Rect.Pin(new(0.5f), Vector2.Zero, new(120, 96));
        var box = hint.Put<Shape>("Box", shape => (shape.Corners, shape.Tint) = (24, ColorLibrary.Blue));
        box.Rect.Pin(new(0.5f), Vector2.Zero, new(120, 96));
        var sign = new SceneObject("Sign", box.Object);
        sign.Rect.Fill();
        var help = sign.Put<LineIcon>("Help", icon => icon.Path = "M15 18 A9 9 0 1 1 28 26 C25 28 24 29 24 32 M24 40 V40.1");
        help.Rect.Pin(new(0.5f), Vector2.Zero, new(56));
        hint.Add<SkuHelpTweener>(tweener => (tweener.Box, tweener.HelpIcon) = (box.Rect, help.Rect));

        var row = Card(grid, "Padding").Put<Shape>("Row", shape => (shape.Corners, shape.Tint) = (20, ColorLibrary.TovanBlue)).Object;
        row.Rect.Pin(new(0.5f), Vector2.Zero, new(100));
        var group = row.Add<Row>(group => (group.Padding, group.Spacing) = (12, 12));
        row.Add<FitContent>(fit => (fit.Width, fit.Height) = (Fit.Preferred, Fit.Preferred));
        for (var i = 0; i < 3; i++)
            row.Put<Picture>("Coin", picture => picture.Sprite = Packaged.Load<Sprite>("pictures/coin")).Object.Add<SizeHints>(hints =>
            {
                hints.Width = 40;
                hints.Height = 40;
            });
        Breathe();

        In();

        void Breathe()
        {
            group.TweenPaddingVertical(group.Padding.Top > 20 ? 12 : 36, 0.8f, Ease.InOutCubic);
            group.TweenPaddingHorizontal(group.Padding.Left > 20 ? 12 : 36, 0.8f, Ease.InOutCubic).WhenCompleted(Breathe);
        }
    }

    private void In()
    {
        slider.TweenIn();
        riser.TweenIn();
    }

    private static SceneObject Card(SceneObject grid, string title)
    {
        var card = grid.Put<Shape>(title, shape => (shape.Corners, shape.Shadow) = (24, 4)).Object;
        card.Rect.ExtraSize = grid.Get<Grid>()!.Cell;
        card.Add<Mask>();
        var caption = card.PutLabel("Caption", title, 20, 700);
        caption.Tint = ColorLibrary.DarkBlue;
        caption.Rect.Pin(new(0, 1), new(24, -16), new(300, 28));
        return card;
    }
}
