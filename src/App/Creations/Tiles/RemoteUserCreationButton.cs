using App.Creations.SocialContent;
using App.UI.Buttons;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Objects;
using Engine.Pictures;

namespace App.Creations.Tiles;

/// <summary>A post, with its author's avatar and a bookmark if the child has saved it.</summary>
public sealed class RemoteUserCreationButton : UserCreationButton
{
    [field: Designed] public Picture AvatarImage { get; set; } = null!;
    [field: Designed] public SceneObject FavoriteBookmark { get; set; } = null!;

    public MoskInspirationContentData? Post { get; private set; }

    /// <summary>Whether the picture was loaded before. If it cannot be loaded again, the network is missing, not the picture.</summary>
    public bool WasShown { get; set; }

    /// <summary>Whether the picture or the avatar did not come at the first request.</summary>
    public bool IsAskedAgain { get; set; }

    /// <summary>The pictures are asked for again, as the author may have another avatar by now.</summary>
    public void Initialize(MoskInspirationContentData post, Action onPressed)
    {
        if (Post?.VessaroPostId == post.VessaroPostId) AskAgain();
        else
        {
            StartAnew();
            WasShown = false;
        }
        (Post, IsAskedAgain) = (post, false);
        OnPressed(onPressed);
    }

    /// <summary>An avatar that arrives after the tile has left the visible part would only take up memory.</summary>
    public void SetAvatar(Sprite avatar)
    {
        if (IsSeen) AvatarImage.Sprite = avatar;
    }

    public void SetFavoriteBookmark(bool isEnabled) => FavoriteBookmark.Active = isEnabled;

    protected override void DropImage()
    {
        base.DropImage();
        AvatarImage.Sprite = null;
    }

    internal static RemoteUserCreationButton Make(int frame) =>
        Make<RemoteUserCreationButton>(nameof(RemoteUserCreationButton), frame, tile =>
        {
            var (side, edge) = Device.IsTablet ? (48, 8) : (30, 5);
            var shown = tile.Animator;
            var avatar = PutAvatar(shown, side);
            avatar.Ring.Rect.Pin(default, new(edge), new(side));
            var bookmark = shown.Put<Picture>("Bookmark", picture => picture.Sprite = Packaged.Load<Sprite>("pictures/bookmark"));
            bookmark.Rect.Pin(new(1, 1), new(-2 * edge, 0), new(side * 0.75f, side * 0.96f));
            (tile.AvatarImage, tile.FavoriteBookmark) = (avatar.Picture, bookmark.Object);
            tile.Button.Get<ButtonAudio>()!.Type = ButtonAudio.AudioType.VessaroButton;
        });

    /// <summary>A user's avatar in a white ring.</summary>
    internal static (Shape Ring, Picture Picture) PutAvatar(SceneObject parent, float size)
    {
        var ring = parent.Put<Shape>("Avatar", shape => shape.Corners = Corners.Pill);
        var hole = ring.Object.Put<Shape>("Hole", shape => (shape.Corners, shape.Tint) = (Corners.Pill, ColorLibrary.PaleBlue));
        hole.Rect.Fill(size / 16, size / 16, size / 16, size / 16);
        var picture = hole.Object.Put<Picture>("Picture", one => (one.Style, one.Rounding) = (PictureStyle.Photo, size));
        picture.Rect.Fill();
        return (ring, picture);
    }
}

/// <summary>A small tile, for a card with several posts.</summary>
[Template]
internal static class SmallPostTemplate
{
    internal static RemoteUserCreationButton Make() => RemoteUserCreationButton.Make(frame: 0);
}

/// <summary>A tile framed like a photo, for a page of posts.</summary>
[Template]
internal static class PostTemplate
{
    internal static RemoteUserCreationButton Make() => RemoteUserCreationButton.Make(frame: Device.IsTablet ? 8 : 5);
}
