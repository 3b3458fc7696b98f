using System.Numerics;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;
using Engine.ThreeD;
using Gallery.Engine;

namespace Gallery.UiTools;

/// <summary>A card for one moving element, measured in units so that it looks the same on every device.</summary>
internal sealed class ActionStage
{
    private static readonly Mesh brick = BricksPage.Brick(2, 2);
    private readonly SceneObject films;

    /// <param name="films">The parent of filmed objects, which are separate from the canvas.</param>
    public ActionStage(SceneObject grid, string name, Vector2 size, SceneObject films)
    {
        this.films = films;
        var card = grid.Put<Shape>(name, shape => (shape.Corners, shape.Shadow) = (16, 4)).Object;
        card.Rect.ExtraSize = size;
        var words = card.PutLabel("Name", name, 16, 700);
        (words.SmallestSize, words.Align) = (9, TextAlign.Centre);
        (words.Rect.AnchorLow, words.Rect.AnchorHigh) = (Vector2.Zero, Vector2.UnitX);
        var line = MathF.Min(44, size.Y * 0.28f);
        (words.Rect.OffsetLow, words.Rect.OffsetHigh) = (new(8, 4), new(-8, 4 + line));
        Floor = card.Put<Shape>("Floor", shape => (shape.Corners, shape.Tint) = (12, ColorLibrary.AlmostWhite)).Object;
        Floor.Rect.Fill(8, line + 6, 8, 8);
        Unit = MathF.Min(size.X - 16, size.Y - line - 14) / 10;
    }

    public SceneObject Floor { get; }

    /// <summary>A tenth of the available height or width, whichever is less.</summary>
    public float Unit { get; }

    /// <summary>Adds a block to move; its distance from the middle and its size are in units.</summary>
    public Shape Block(float x = 0, float y = 0, float wide = 3, float high = 3)
    {
        var block = Floor.Put<Shape>("Block", shape => (shape.Corners, shape.Tint) = (Unit * 0.7f, ColorLibrary.Blue));
        Pin(block.Object, x, y, wide, high);
        return block;
    }

    public Picture Show(string picture, float x = 0, float y = 0, float size = 5)
    {
        var shown = Floor.Put<Picture>("Picture", shown => shown.Sprite = Packaged.Load<Sprite>(picture));
        Pin(shown.Object, x, y, size, size);
        return shown;
    }

    /// <summary>Marks the position to which an element should move.</summary>
    public SceneObject Goal(float x, float y)
    {
        var goal = Floor.Put<Shape>("Goal", shape =>
        {
            shape.Corners = Corners.Pill;
            shape.Tint = Color.Clear;
            shape.Ring = -2;
            shape.RingColor = ColorLibrary.LightGrey;
        }).Object;
        Pin(goal, x, y, 4, 4);
        return goal;
    }

    /// <summary>Adds a brick in a space of its own and the camera that films it.</summary>
    public (SceneObject Brick, Camera Camera) Film()
    {
        var own = films.ChildCount / 2 + 1;
        var model = new SceneObject("Brick", films) { Layer = own };
        var material = new Material(PlainShaders.Lit, "Brick");
        material.Set(Material.MainColor, ColorLibrary.Orange);
        model.Add<MeshView>(view => (view.Mesh, view.Material) = (brick, material));
        var camera = new SceneObject("Camera", films).Add<Camera>(camera =>
        {
            camera.Target = new(480, 480);
            camera.Background = ColorLibrary.AlmostWhite;
            camera.FieldOfView = 30;
            camera.Mask = Layers.Mask(own);
        });
        camera.Own(camera.Target!);
        camera.Place.Position = new(4, 5, -7);
        camera.Place.LookAt(new(0, 0.5f, 0));
        var picture = Floor.Put<TexturePicture>("Film", picture => picture.Texture = camera.Target);
        Pin(picture.Object, 0, 0, 9.4f, 9.4f);
        return (model, camera);
    }

    private void Pin(SceneObject thing, float x, float y, float wide, float high) =>
        thing.Rect.Pin(new(0.5f), new Vector2(x, y) * Unit, new Vector2(wide, high) * Unit);
}
