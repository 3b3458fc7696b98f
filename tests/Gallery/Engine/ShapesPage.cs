using System.Numerics;
using App.Utility;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;

namespace Gallery.Engine;

public sealed class ShapesPage : GalleryPage
{
    public override string Title => "Cards, buttons and rings";

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(ground => (ground.Tint, ground.LowerColor) = (Color.Hex("A6D5F2"), Color.Hex("DCF0FB")));
        var scroll = root.PutScrollView("Page");
        scroll.Rect.Fill();
        scroll.Content!.Get<Column>()!.Padding = 24;
        var width = (root.Rect.Width - 48 - 3 * 16) / 4;
        var height = Device.IsTablet ? 240 : 163;
        var grid = scroll.Content!.Put<Grid>("Kinds", grid => (grid.Cell, grid.Spacing) = (new(width, height), new(16, 16))).Object;
        var (card, button) = (new Vector2(width - 40, height - 60), new Vector2(width - 40, 56));

        Add("Card", card, shape => (shape.Corners, shape.Shadow) = (24, 4));
        Add("Popup", card, shape => (shape.Corners, shape.Shadow) = (32, 8));
        Add("Chosen", card, shape =>
        {
            shape.Corners = 24;
            shape.Ring = 4;
            shape.RingGap = 4;
            shape.RingColor = ColorLibrary.BrightBlue;
        });
        Add("Corners of its own", card, shape => (shape.Corners, shape.Tint) = (Corners.Top(32), ColorLibrary.DarkBlue));
        Add("Button", button, shape =>
        {
            shape.Corners = 20;
            shape.Tint = ColorLibrary.Yellow;
            shape.Lip = 6;
            shape.LipColor = ColorLibrary.YellowLip;
        });
        Add("Pressed", button, shape =>
        {
            shape.Corners = 20;
            shape.Tint = ColorLibrary.Yellow;
            shape.Lip = 6;
            shape.LipColor = ColorLibrary.YellowLip;
            shape.Sunk = 4;
        });
        Add("Round", new(56), shape => (shape.Corners, shape.Lip, shape.LipColor) = (Corners.Pill, 6, ColorLibrary.WhiteLip));
        Add("Pill", button, shape => (shape.Corners, shape.Tint) = (Corners.Pill, ColorLibrary.Purple));
        Add("Line inside", card, shape =>
        {
            shape.Corners = 20;
            shape.Ring = 2;
            shape.RingGap = -2;
            shape.RingColor = ColorLibrary.LightGrey;
        });
        Add("Colours run down", card, shape =>
        {
            shape.Corners = 24;
            shape.Tint = ColorLibrary.TovanBlue;
            shape.LowerColor = ColorLibrary.Blue;
        });
        Add("Or across", card, shape =>
        {
            shape.Corners = 24;
            shape.Tint = ColorLibrary.Yellow;
            shape.LowerColor = ColorLibrary.Orange;
            shape.GradientAngle = 90;
        });
        Add("Half there", card, shape => (shape.Corners, shape.Tint) = (24, ColorLibrary.Night.WithOpacity(0.5f)));

        void Add(string name, Vector2 size, Action<Shape> fill)
        {
            var room = new SceneObject(name, grid);
            room.Put(name, fill).Rect.Pin(new(0.5f), new(0, 16), size);
            var label = room.PutLabel("Name", name, 16, 700);
            label.Align = TextAlign.Centre;
            label.Rect.Pin(new(0.5f, 0), Vector2.Zero, new(width, 24));
        }
    }
}
