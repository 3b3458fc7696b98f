using System.Numerics;
using App.UI.PinchToZoom;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Input;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;

namespace Gallery.App;

public sealed class PinchToZoomPage : GalleryPage
{
    private BlueprintPinchToZoom zoom = null!;

    public override string Title => "A plan to pinch, to drag, and to zoom with the wheel";

    public override IEnumerable<PageState> States =>
        [new("Closer", () => zoom.HandleEditorZoom(0.5f)), new("Further away", () => zoom.HandleEditorZoom(-0.5f)),
            new("Two fingers", () => Spread(root: zoom.Rect))];

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.TovanBlue);
        root.Add<Mask>();
        var plan = root.Put<Shape>("Plan", shape => (shape.Corners, shape.Tint) = (24, ColorLibrary.White));
        plan.Rect.ExtraSize = root.Rect.Size * 0.8f;
        foreach (var (name, x) in ((string, float)[])[("varno", 0.2f), ("pelto", 0.5f), ("lirra", 0.8f)])
        {
            var figure = plan.Object.Put<Picture>(name, picture =>
            {
                picture.Sprite = Packaged.Load<Sprite>("figures/" + name);
                picture.KeepsAspect = true;
            });
            (figure.Rect.AnchorLow, figure.Rect.AnchorHigh) = (new(x - 0.14f, 0.1f), new(x + 0.14f, 0.9f));
            figure.Rect.ExtraSize = Vector2.Zero;
        }
        zoom = root.Add<BlueprintPinchToZoom>(zoom => (zoom.Blueprint, zoom.MaxScale) = (plan.Rect, 4));
    }

    /// <summary>Simulates two fingers that spread around the face of the upper right figure.</summary>
    private static void Spread(UiRect root)
    {
        var middle = Hand.Middle(root) + root.Size * new Vector2(0.25f, 0.1f);
        Hand.Press(middle - new Vector2(20, 0), 0);
        Hand.Press(middle + new Vector2(20, 0), 1);
        root.Object.Add<Fingers>().Middle = middle;
    }

    private sealed class Fingers : Component
    {
        private const float Last = 160;
        private float distance = 20;
        public Vector2 Middle { get; set; }

        protected override void EachFrame()
        {
            distance += 10;
            foreach (var (finger, side) in ((int, float)[])[(0, -1), (1, 1)])
            {
                var place = Middle + new Vector2(side * distance, 0);
                if (distance < Last) Hand.Move(place, finger);
                else Hand.Release(place, finger);
            }
            if (distance >= Last) Destroy();
        }
    }
}
