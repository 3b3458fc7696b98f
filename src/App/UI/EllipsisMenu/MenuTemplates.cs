using System.Numerics;
using App.UI.Buttons;
using App.UI.Navigation.Screens;
using App.Utility;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using UiTools.Layout;
using UiTools.TweenSequencer;
using UiTools.TweenSequencer.TweenActions;
using static UiTools.TweenSequencer.ABaseTweenSequencePart.AdditionOperation;

namespace App.UI.EllipsisMenu;

/// <summary>The full-screen menu: a round button at the top right, and the list below it.</summary>
[Template("EllipsisMenu")]
internal static class MenuTemplate
{
    private const string Dots = "M10 24 V24.1 M24 24 V24.1 M38 24 V24.1";
    private const float Gap = 12;

    private static float NarrowestList => Device.IsTablet ? 304 : 240;

    private static Menu Make()
    {
        var made = SceneObject.NewUi("EllipsisMenu");
        made.Rect.Fill();
        var darken = made.Put<Shape>("Darken", shape => shape.Tint = ColorLibrary.Night);
        darken.Rect.Fill();

        var place = new SceneObject("Place", made);
        place.Rect.Pin(Vector2.One, new(-ScreenBuilding.Edge), Vector2.Zero);
        var holder = new SceneObject("ButtonHolder", place);
        holder.Rect.Pin(Vector2.One, Vector2.Zero, new(ScreenBuilding.CornerButton));
        var button = holder.PutRoundButton("Ellipsis", Dots);
        button.Rect.Fill();
        button.WidenTouch(new(ScreenBuilding.CornerButton));
        if (!Device.IsTablet) button.Content!.Get<Row>()!.Padding = 10;
        button.Content!.FindBelow<LineIcon>(Inactive.Include)!.Width = 8;
        button.Object.Add<ButtonAudio>();

        var list = new SceneObject("List", place);
        list.Rect.Pin(Vector2.One, new(0, -ScreenBuilding.CornerButton - Gap), Vector2.Zero);
        var container = list.Put<Shape>("Container", shape => (shape.Corners, shape.Shadow) = (24, 8)).Object;
        container.Rect.Pin(Vector2.One, Vector2.Zero, new(NarrowestList, 0));
        container.Add<Mask>();
        container.Add<Column>(column => (column.StretchesWidth, column.SizesHeight) = (true, false));
        var fitter = container.Add<ContentSizeFitterTweenable>(fitter =>
        {
            fitter.HorizontalFit = ContentSizeFitterTweenable.FitMode.PreferredSize;
            fitter.VerticalFit = ContentSizeFitterTweenable.FitMode.PreferredSize;
            fitter.MinWidth = NarrowestList;
            fitter.BaseHeight = 48;
        });
        var content = new SceneObject("Content", container);
        content.Add<Column>(column => (column.Padding, column.StretchesWidth) = (8, true));
        content.Add<FitContent>().Height = Fit.Preferred;

        var opening = Animator<MenuAnimatorOpen>(
            Enable(darken.Object, true), Enable(container, true),
            With(new ContentSizeFitterSizeYTweenAction
            {
                Target = fitter,
                EndValue = 1,
                Duration = MotionStyle.Slide,
                Ease = MotionStyle.SlideEase,
            }),
            With(new GraphicFadeTweenAction { Target = darken, EndValue = ColorLibrary.Scrim.A, Duration = MotionStyle.Slide }));
        var closing = Animator<MenuAnimatorClose>(
            With(new ContentSizeFitterSizeYTweenAction
            {
                Target = fitter,
                EndValue = 0,
                Duration = MotionStyle.PopOut,
                Ease = Ease.InQuad,
            }),
            With(new GraphicFadeTweenAction { Target = darken, EndValue = 0, Duration = MotionStyle.PopOut }),
            new SceneObjectSetEnabledTweenAction { Target = container, IsActive = false, Duration = 0 }, Enable(darken.Object, false));
        opening.DarkenAlpha = ColorLibrary.Scrim.A;

        var menu = made.Add<Menu>(menu =>
        {
            menu.ButtonEllipsis = button;
            menu.ButtonOutside = darken.Object.Add<Button>();
            menu.ButtonHolder = holder;
            menu.Content = content;
            menu.Corner = place.Rect;
            (menu.AnimatorOpen, menu.AnimatorClose) = (opening, closing);
            menu.TemplateMenuItem = Templates.Find("EllipsisMenuItem")!;
            menu.TemplateMenuSeparator = Templates.Find("EllipsisMenuSeparator")!;
        });
        menu.Prepare();
        return menu;

        T Animator<T>(params List<ABaseTweenSequencePart> parts) where T : AMenuAnimator, new() => made.Add<T>(animator =>
        {
            animator.TweenAnimationController = MenuParts.Animation(made, typeof(T).Name, parts);
            animator.MenuItemsContainerFitter = fitter;
            animator.MenuItemsContainerTransform = container.Rect;
            animator.ImageDarken = darken;
        });
    }

    private static TweenSequencePart Enable(SceneObject target, bool enabled) =>
        With(new SceneObjectSetEnabledTweenAction { Target = target, IsActive = enabled, Duration = 0 });
    private static TweenSequencePart With(ATweenAction action) => new() { Action = action, Operation = Join };
}

[Template("EllipsisMenuItem")]
internal static class MenuItemTemplate
{
    private static MenuItem Make()
    {
        var made = SceneObject.NewUi("EllipsisMenuItem");
        made.Add<Shape>().Tint = Color.Clear; // its whole width takes touches
        made.Add<Row>(row => (row.StretchesWidth, row.StretchesHeight) = (true, true));
        made.Add<SizeHints>(hints => hints.Height = Button.Height);
        var content = made.Put<Row>("Content", row => (row.Padding, row.Spacing, row.Align) = (Padding.Sides(16), 12, Align.Left)).Object;
        var icon = content.Put<Picture>("Icon");
        icon.Object.Add<SizeHints>(hints => (hints.Width, hints.Height) = (32, 32));
        var text = content.PutLabel("Text", "", 20, 700);
        (text.Wraps, text.Stand) = (false, TextStand.Capitals);
        return made.Add<MenuItem>(item =>
        {
            item.IconPicture = icon;
            item.TextComponent = text;
            item.Content = content;
            item.Button = made.Add<Button>();
            made.Add<ButtonAudio>();
            item.AnimatorFade = MenuParts.Fading(made, icon, text);
        });
    }
}

[Template("EllipsisMenuSeparator")]
internal static class MenuSeparatorTemplate
{
    private static AnimatorFade Make()
    {
        var made = SceneObject.NewUi("EllipsisMenuSeparator");
        made.Add<SizeHints>(hints => hints.Height = 18);
        var line = made.Put<Shape>("Line", shape => shape.Tint = ColorLibrary.LightGrey);
        line.Rect.Fill(16, 8, 16, 8);
        return MenuParts.Fading(made, line);
    }
}

internal static class MenuParts
{
    /// <summary>An animation that plays once, when it is started.</summary>
    public static TweenAnimationController Animation(SceneObject parent, string name, List<ABaseTweenSequencePart> parts) =>
        parent.Put<TweenAnimationController>(name, animation =>
        {
            (animation.Parts, animation.Loops, animation.OnEnable) = (parts, 1, TweenAnimationController.PlayAction.None);
            animation.Object.Add<SizeHints>().IgnoreLayout = true;
        });

    public static AnimatorFade Fading(SceneObject parent, params Element[] targets) => parent.Add<AnimatorFade>(fade =>
    {
        foreach (var target in targets)
        {
            fade.AnimatorsFadeIn.Add(Fade(target, 0, 1, MotionStyle.Slide));
            fade.AnimatorsFadeOut.Add(Fade(target, 1, 0, MotionStyle.PopOut));
        }

        AnimatorGraphicFade Fade(Element target, float from, float to, float seconds)
        {
            var animation = Animation(parent, "Fade", [new GraphicFadeTweenAction { Target = target, EndValue = to, Duration = seconds }]);
            return animation.Object.Add<AnimatorGraphicFade>(one =>
            {
                one.AnimationController = animation;
                one.Target = target;
                one.StartAlpha = from;
                one.EndAlpha = to;
            });
        }
    });
}
