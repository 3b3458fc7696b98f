using System.Numerics;
using Engine.Controls;
using Engine.Maths;
using Engine.Objects;

namespace Gallery.Engine;

public sealed class ShapesPage : GalleryPage
{
    public override string Title => "Cards, buttons and rings";

    public override void Build(SceneObject root)
    {
        Add("Ground", Vector2.Zero, root.Rect.Size, shape => (shape.Tint, shape.LowerColor) = (Color.Hex("A6D5F2"), Color.Hex("DCF0FB")));
        Add("Card", new(0.08f, 0.2f), new(240, 260), shape => (shape.Corners, shape.Shadow) = (24, 4));
        Add("Button", new(0.42f, 0.6f), new(180, 56), shape => (shape.Corners, shape.Tint, shape.Lip, shape.LipColor) = (20, Color.Hex("FFD237"), 6, Color.Hex("E09A1A")));
        Add("Round", new(0.42f, 0.25f), new(56, 56), shape => (shape.Corners, shape.Lip, shape.LipColor) = (28, 6, Color.Hex("7FB2D3")));
        Add("Chosen", new(0.7f, 0.25f), new(200, 200), shape => (shape.Corners, shape.Tint, shape.Ring, shape.RingColor) = (20, Color.Hex("DDF3FC"), 4, Color.Hex("009AF7")));

        void Add(string name, Vector2 at, Vector2 size, Action<Shape> fill)
        {
            var made = new SceneObject(name, root);
            made.Rect.Pin(Vector2.Zero, at * root.Rect.Size, size);
            made.Add(fill);
        }
    }
}
