using App.UI.Buttons;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;

namespace App.UI.Navigation.Screens.Community;

/// <summary>A tile with somebody's creation and its maker. Until the picture comes it is a pale place.</summary>
public sealed class RemoteUserCreationButton : Component
{
    [field: Designed] public Button Button { get; set; } = null!;
    [field: Designed] public Picture ContentImage { get; set; } = null!;
    [field: Designed] public Picture AvatarImage { get; set; } = null!;
    [field: Designed] public SceneObject FavoriteBookmark { get; set; } = null!;

    /// <summary>What is seen once the picture is there.</summary>
    [field: Designed] public SceneObject Animator { get; set; } = null!;

    public string PostId { get; private set; } = "";

    public void Initialize(string postId, Action onPressed)
    {
        PostId = postId;
        Animator.Active = false;
        Button.SetClick(onPressed);
        Button.On = true;
    }

    /// <summary>Nothing stands here and nothing can be pressed.</summary>
    public void Clear()
    {
        PostId = "";
        Animator.Active = Button.On = false;
    }

    public void SetImage(Sprite image, Sprite avatar)
    {
        (ContentImage.Sprite, AvatarImage.Sprite, Animator.Active) = (image, avatar, true);
        var group = Animator.Get<UiGroup>()!;
        group.Opacity = 0;
        Tween.To(() => group.Opacity, opacity => group.Opacity = opacity, 1, MotionStyle.Slide).On(this);
    }

    public void SetFavoriteBookmark(bool isEnabled) => FavoriteBookmark.Active = isEnabled;

    internal static RemoteUserCreationButton Put(SceneObject parent, string name)
    {
        var (corner, side, edge) = Device.IsTablet ? (16, 48, 8) : (10, 30, 5);
        var made = parent.Put<Shape>(name, shape => (shape.Corners, shape.Tint) = (corner, ColorLibrary.PaleBlue.WithOpacity(0.4f))).Object;
        made.Add<Mask>();
        var shown = new SceneObject("Shown", made);
        shown.Rect.Fill();
        shown.Add<UiGroup>();
        var image = shown.Put<Picture>("Image");
        image.Object.Add<KeepAspect>(keep => (keep.Kind, keep.Ratio) = (AspectKind.Around, 4 / 3f));
        var avatar = PutAvatar(shown, side);
        avatar.Ring.Rect.Pin(default, new(edge), new(side));
        var bookmark = shown.Put<Shape>("Bookmark", shape => (shape.Corners, shape.Tint) = (new(0, 0, corner / 2f, corner / 2f), ColorLibrary.Blue));
        bookmark.Rect.Pin(new(1, 1), new(-2 * edge, 0), new(side * 0.75f, side * 0.85f));
        var heart = bookmark.Object.Put<Picture>("Heart", picture => (picture.Sprite, picture.KeepsAspect) = (Packaged.Load<Sprite>("icons/heart-filled"), true));
        heart.Rect.Fill(edge, edge, edge, edge);
        foreach (var element in shown.AllBelow<Element>(Inactive.Include)) element.CatchesTouches = false;
        var button = made.Add<Button>();
        made.Add<ButtonAudio>();
        shown.Active = false;
        return made.Add<RemoteUserCreationButton>(tile =>
            (tile.Button, tile.ContentImage, tile.AvatarImage, tile.FavoriteBookmark, tile.Animator) = (button, image, avatar.Picture, bookmark.Object, shown));
    }

    /// <summary>Somebody's face in a white ring.</summary>
    internal static (Shape Ring, Picture Picture) PutAvatar(SceneObject parent, float size)
    {
        var ring = parent.Put<Shape>("Avatar", shape => shape.Corners = Corners.Pill);
        var hole = ring.Object.Put<Shape>("Hole", shape => (shape.Corners, shape.Tint) = (Corners.Pill, ColorLibrary.PaleBlue));
        hole.Rect.Fill(size / 16, size / 16, size / 16, size / 16);
        hole.Object.Add<Mask>();
        var picture = hole.Object.Put<Picture>("Picture", one => one.KeepsAspect = true);
        picture.Rect.Fill();
        return (ring, picture);
    }
}
