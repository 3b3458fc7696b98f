using System.Numerics;
using App.Creations.Scrolling;
using App.UI.Buttons;
using App.Utility;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;
using Engine.Time;

namespace App.Creations.Tiles;

/// <summary>
/// A tile with a user's creation. A new tile grows over a pale area in its place, and then its picture grows in it. Far outside the visible
/// part of its list the tile releases the picture.
/// </summary>
public abstract class UserCreationButton : Component, ISeen
{
    private const double PopIn = 0.5, BetweenTiles = 0.1, AtOnce = 0.1;

    /// <summary>Overshoots by less than half the gap between tiles: they would melt into one block.</summary>
    private static readonly Ease softBounce = Ease.Bezier(0.3f, 1.15f, 0.6f, 1);

    private bool isSeen, isStale, hasEntered;
    private double shownSince;
    private Tween? faceEntrance, entrance;

    [field: Designed] public Button Button { get; set; } = null!;

    /// <summary>Looks like an empty tile of the list, whose place the tile takes; shown until the tile covers it.</summary>
    [field: Designed] public SceneObject LoadingGhost { get; set; } = null!;

    /// <summary>All parts of the tile.</summary>
    [field: Designed] public SceneObject Face { get; set; } = null!;

    /// <summary>The picture and everything on top of it.</summary>
    [field: Designed] public SceneObject Animator { get; set; } = null!;
    [field: Designed] public Picture ContentImage { get; set; } = null!;

    public bool IsSeen
    {
        get => isSeen;
        set
        {
            if (isSeen == value) return;
            Face.Active = isSeen = value;
            if (!isSeen)
            {
                DropImage();
                return;
            }
            shownSince = Clock.RealNow;
            if (!hasEntered) GrowFace();
        }
    }

    /// <summary>Whether the tile is visible and its picture has not been requested yet.</summary>
    public bool WantsImage => isSeen && !IsAsked && (isStale || !Animator.Active);

    /// <summary>Whether the picture has been requested.</summary>
    public bool IsAsked { get; set; }

    /// <summary>Replaces the previous action.</summary>
    public void OnPressed(Action action) => Button.SetClick(action);

    /// <summary>
    /// The pictures of new tiles grow one after the other. If a tile comes back into sight and its picture is available at once, it appears
    /// without animation.
    /// </summary>
    /// <param name="order">Position among the pictures that were loaded together.</param>
    public void SetImage(Sprite sprite, int order)
    {
        IsAsked = isStale = false;
        if (!isSeen) return;
        (ContentImage.Sprite, ContentImage.Object.Active) = (sprite, true);
        Enter(order);
    }

    /// <summary>Shows the tile without a picture, only with its other information.</summary>
    /// <inheritdoc cref="SetImage"/>
    public void DoWithoutImage(int order)
    {
        (IsAsked, isStale) = (true, false);
        if (!isSeen) return;
        ContentImage.Object.Active = false;
        Enter(order);
    }

    /// <summary>Requests the picture again, and shows the old one until the new one is loaded.</summary>
    protected void AskAgain() => (isStale, IsAsked) = (true, false);

    /// <summary>Empties the tile for another creation.</summary>
    protected void StartAnew()
    {
        DropImage();
        hasEntered = false;
        if (isSeen) GrowFace();
    }

    protected virtual void DropImage()
    {
        faceEntrance?.Complete();
        entrance?.Complete();
        Animator.Active = false;
        ContentImage.Sprite = null;
        IsAsked = false;
        shownSince = Clock.RealNow;
    }

    protected override void Created() => Face.Active = Animator.Active = false;

    private void Enter(int order)
    {
        if (Animator.Active) return;
        Animator.Active = true;
        if (!hasEntered || Clock.RealNow - shownSince > AtOnce) entrance = Grow(Animator.Place, Ease.OutCubic, order * BetweenTiles);
        hasEntered = true;
    }

    private void GrowFace()
    {
        LoadingGhost.Active = true;
        faceEntrance = Grow(Face.Place, softBounce, delay: 0).WhenCompleted(() => LoadingGhost.Active = false);
    }

    private Tween Grow(Place target, Ease ease, double delay)
    {
        target.LocalScale = Vector3.Zero;
        return Tween.To(() => target.LocalScale, scale => target.LocalScale = scale, Vector3.One, PopIn).With(ease).After(delay)
            .On(this);
    }

    /// <summary>The parts that all tiles have.</summary>
    /// <param name="frame">Width of the white edge around the picture.</param>
    internal static T Make<T>(string name, int frame, Action<T> fill) where T : UserCreationButton, new()
    {
        var corner = Device.IsTablet ? 20 : 12;
        var inner = Math.Max(corner - frame / 2, 4);
        var made = SceneObject.NewUi(name);
        var ghost = CreationPlaceholder.PutGround(made);
        var face = made.Put<Shape>("Face", shape =>
        {
            shape.Corners = corner;
            shape.Tint = ColorLibrary.White;
            shape.Lip = Button.Lip;
            shape.LipColor = ColorLibrary.WhiteLip;
        });
        face.Rect.Fill();
        var content = new SceneObject("Content", face.Object);
        content.Rect.Fill();
        var place = Cut("Place", content, new(frame));
        var shown = Cut("Shown", place, default);
        var image = shown.Put<Picture>("Image", photo => (photo.Style, photo.Rounding) = (PictureStyle.Photo, inner));
        image.Rect.Fill();
        var button = face.Object.Add<Button>(one => (one.Face, one.Content) = (face, content));
        face.Object.Add<ButtonAudio>();
        return made.Add<T>(tile =>
        {
            tile.Button = button;
            tile.LoadingGhost = ghost.Object;
            tile.Face = face.Object;
            tile.Animator = shown;
            tile.ContentImage = image;
            fill(tile);
            foreach (var element in content.AllBelow<Element>(Inactive.Include)) element.CatchesTouches = false;
        });

        SceneObject Cut(string part, SceneObject parent, Vector2 edge)
        {
            var cut = parent.Put<Shape>(part, shape =>
            {
                shape.Corners = inner;
                shape.Tint = Color.Hex("DCEEF9");
            });
            cut.Rect.Fill(edge.X, edge.Y, edge.X, edge.Y);
            return cut.Object;
        }
    }
}
