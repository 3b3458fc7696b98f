using System.Numerics;
using App.Atlases;
using App.Toys;
using App.UI.Decorations;
using App.UI.PinchToZoom;
using App.UI.Tweeners;
using Engine;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;
using Foundation.Logging;

namespace App.Instructions;

/// <summary>Shows the two things that an idea needs: a set, and a figure or another set. Hidden while the picture is zoomed in.</summary>
public sealed class SetCombinationView : Component
{
    private const char Separator = ';';
    private const float Delay = 0.4f;

    private readonly IMoskLogger logger = new MoskLogger<SetCombinationView>();
    private AtlasManagementSystem atlases = null!;
    private bool isHideSetBlocked;
    private string shown = "";

    [field: Designed] public LocalPositionTweener GraphicsContainer { get; set; } = null!;
    [field: Designed] public Shape Background { get; set; } = null!;
    [field: Designed] public LineIcon AddIcon { get; set; } = null!;
    [field: Designed] public Picture LeftImage { get; set; } = null!;
    [field: Designed] public Picture LeftShadow { get; set; } = null!;
    [field: Designed] public Picture RightImage { get; set; } = null!;

    /// <summary>Hidden below figures, which stand on nothing.</summary>
    [field: Designed] public Picture RightShadow { get; set; } = null!;
    [field: Designed] public float HideSetCombinationAtScaleValue { get; set; } = 1.1f;

    public void InjectDependencies(AtlasManagementSystem atlases) => this.atlases = atlases;

    /// <param name="addresses">A set's number and a figure's name or another set's number, separated by a semicolon.</param>
    public void Setup(string addresses, int waveNumber, Color setCombinationColor, Color setCombinationIconColor)
    {
        var pieces = addresses.Split(Separator, StringSplitOptions.RemoveEmptyEntries);
        if (pieces is not [var left, var right])
        {
            logger.Error($"Found {pieces.Length} addresses, expected 2");
            return;
        }
        shown = addresses;
        (Background.Tint, AddIcon.Tint) = (setCombinationColor, setCombinationIconColor);
        ShowBox(left, isStarterCourse: false, LeftImage, LeftShadow);
        RightShadow.Object.Active = !Enum.TryParse<FigureType>(right, out _) || char.IsDigit(right[0]);
        if (RightShadow.Object.Active) ShowBox(right, isStarterCourse: true, RightImage, RightShadow);
        else atlases.GetFigureSprite(right, sprite => ShowImage(RightImage, sprite));
        GraphicsContainer.TweenIn(Delay);
        isHideSetBlocked = false;

        void ShowBox(string set, bool isStarterCourse, Picture box, Picture shadow)
        {
            atlases.GetBoxSprite(set, isStarterCourse, waveNumber, sprite => ShowImage(box, sprite));
            atlases.GetShadowSprite(set, isStarterCourse, waveNumber, sprite => Show(shadow, sprite));
        }

        // The shadow has its place relative to the image, so their common frame has the image's shape.
        void ShowImage(Picture picture, Sprite sprite)
        {
            Show(picture, sprite);
            if (picture.Exists()) picture.Object.Parent!.Get<KeepAspect>()!.Ratio = sprite.Size.X / sprite.Size.Y;
        }

        // The picture may arrive after another idea was opened.
        void Show(Picture picture, Sprite sprite)
        {
            if (picture.Exists() && shown == addresses) picture.Sprite = sprite;
        }
    }

    public bool IsOut() => GraphicsContainer.IsOut;

    public void Hide()
    {
        if (IsOut() || isHideSetBlocked) return;
        GraphicsContainer.TweenOut(setInactiveWhenOut: false);
        isHideSetBlocked = true;
    }

    /// <summary>Shows the view only if <see cref="Hide"/> has hidden it.</summary>
    public void Show()
    {
        if (!isHideSetBlocked) return;
        GraphicsContainer.TweenIn();
        isHideSetBlocked = false;
    }

    protected override void Enabled() => PinchToZoomBase.OnZoomChanged += BlueprintZoomed;

    protected override void Disabled()
    {
        PinchToZoomBase.OnZoomChanged -= BlueprintZoomed;
        GraphicsContainer.SetOutPosition();
    }

    private void BlueprintZoomed(float scale)
    {
        if (scale > HideSetCombinationAtScaleValue) Hide();
        else Show();
    }
}

[Template]
internal static class SetCombinationTemplate
{
    internal static SetCombinationView Make()
    {
        var root = SceneObject.NewUi("SetCombination");
        root.Rect.Fill();
        var (width, height) = Device.IsTablet ? (264, 84) : (76, 176);
        var card = root.Put<Shape>("Graphics", shape => (shape.Corners, shape.Ring) = (Device.IsTablet ? 24 : 18, 4)).Object;
        var place = Device.IsTablet ? new Vector2(0, -14) : new(-16, 0);
        card.Rect.Pin(Device.IsTablet ? new(0.5f, 1) : new(1, 0.5f), place, new(width, height));
        var tweener = card.Add<LocalPositionTweener>(tweener =>
        {
            tweener.UseAnchoredPosition = true;
            tweener.InPosition = place;
            tweener.OutPosition = Device.IsTablet ? new(0, 120) : new(120, 0);
            tweener.InDuration = 0.4f;
            tweener.TurnsOnItsWay = true; // fingers can zoom in and out at any moment
        });
        var (left, leftShadow, leftImage) = Put("Left");
        var (right, rightShadow, rightImage) = Put("Right");
        left.Pin(Device.IsTablet ? new(0, 0.5f) : new(0.5f, 1), Device.IsTablet ? new(14, 0) : new(0, -10),
            Device.IsTablet ? new(88, 68) : new(60, 56));
        right.Pin(Device.IsTablet ? new(1, 0.5f) : new(0.5f, 0), Device.IsTablet ? new(-14, 0) : new(0, 10),
            Device.IsTablet ? new(88, 68) : new(60, 56));
        var plus = card.Put<LineIcon>("Add", icon => (icon.Path, icon.Width) = (LineIcon.Plus, 6));
        plus.Rect.Pin(new(0.5f), default, new(Device.IsTablet ? 32 : 24));
        return root.Add<SetCombinationView>(view =>
        {
            view.GraphicsContainer = tweener;
            view.Background = card.Get<Shape>()!;
            view.AddIcon = plus;
            (view.LeftImage, view.LeftShadow) = (leftImage, leftShadow);
            (view.RightImage, view.RightShadow) = (rightImage, rightShadow);
        });

        (UiRect Place, Picture Shadow, Picture Image) Put(string name)
        {
            var place = new SceneObject(name, card);
            var frame = new SceneObject("Frame", place);
            frame.Add<KeepAspect>();
            var shadow = frame.PutBoxShadow();
            var image = frame.Put<Picture>("Image");
            image.Rect.Fill();
            return (place.Rect, shadow, image);
        }
    }
}
