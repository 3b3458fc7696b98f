/*
 * Shows three particle systems: confetti from the top edge, sparks from a button, and solid bricks
 * in a panel. Confetti and sparks are placed straight on the page by the local function Place. The
 * bricks live outside the page's tree, where a camera of their own films them into a texture that
 * the panel shows. Build sets the two fields, and the states steer the confetti and the sparks
 * through them.
 */
using System.Numerics;
using App.Utility;
using Engine.Controls;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.ThreeD;

namespace Gallery.Engine;

public sealed class ParticlesPage : GalleryPage
{
    private Particles confetti = null!, sparks = null!;

    public override string Title => "Confetti, and sparks from a button";
    public override double BestAfter => 0.9;

    /// <summary>
    /// "Again" is the only state that touches the sparks; the others steer the confetti alone.
    /// </summary>
    public override IEnumerable<PageState> States =>
    [
        new("Again", () =>
        {
            confetti.Play();
            sparks.Play();
        }),
        new("Pause", () => confetti.Pause()),
        new("Go on", () => confetti.Play()),
        new("Stop", () => confetti.Stop()),
        new("Clear", () => confetti.Clear()),
    ];

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(ground => (ground.Tint, ground.LowerColor) = (Color.Hex("A6D5F2"), Color.Hex("DCF0FB")));
        var size = root.Rect.Size;

        var button = root.PutButton("Celebrate", "Celebrate");
        button.Rect.Pin(new(0.5f), new(0, -size.Y * 0.2f), new(180, 56));
        // Reads the field at the time of the click, so it does not matter that the sparks are made
        // only afterwards.
        button.Clicked += () => sparks.Play();
        // Has the same corner, offset and area as the button, so that the sparks come from it;
        // move both together.
        sparks = Place("Sparks", new(0.5f), new(0, -size.Y * 0.2f), new(180, 56), particles =>
        {
            (particles.Burst, particles.Size, particles.Speed) = (40, new(6, 12), new(150, 350));
            (particles.Lifetime, particles.Gravity, particles.Drag) = (new(0.9f, 1.4f), Vector3.Zero, 0.7f);
            particles.Colors = new(new(0, Color.Hex("FFD237")), new(1, Color.White));
        });

        confetti = Place("Confetti", new(0.5f, 1), Vector2.Zero, new(size.X, 20), particles =>
        {
            (particles.Burst, particles.Rate, particles.Duration) = (80, 120, 1.5f);
            (particles.Size, particles.Speed, particles.Direction) = (new(12, 22), new(100, 500), new(200, 340));
            (particles.Lifetime, particles.Gravity) = (new(2, 3), new(0, -300, 0));
            // The keys split the range into five equal steps, and IsStepped picks one of the five
            // colours where a blend would mix them.
            particles.Colors = new(new(0.2f, Color.Hex("009AF7")), new(0.4f, Color.Hex("FFD237")), new(0.6f, Color.Hex("F2637E")),
                new(0.8f, Color.Hex("3DC47E")), new(1, Color.White))
            { IsStepped = true };
        });

        // Solid bricks, seen by a camera of their own.
        var bricks = new SceneObject("Bricks").Add<Particles>(particles =>
        {
            particles.Mesh = BricksPage.Brick(2, 2);
            particles.Rate = 14;
            particles.Duration = 1;
            particles.Loops = true;
            particles.PlaysWhenEnabled = true;
            particles.Size = new(0.4f, 0.7f);
            particles.Speed = new(6, 10);
            particles.Direction = new(55, 125);
            particles.Depth = 0.3f;
            particles.Lifetime = 2;
            particles.Gravity = new(0, -9, 0);
            particles.Drag = 0.1f;
            particles.Spin = new(90, 270);
            particles.Colors = confetti.Colors;
        });
        // Layer 5 matches the camera's mask, 1 << 5, so that the camera picks out the bricks;
        // change both together.
        bricks.Object.Layer = 5;
        BricksPage.Sun();
        // Takes the smaller of a quarter of the width and 45% of the height, so the panel fits
        // wide and tall pages: 1200 by 800 gives 300.
        var side = (int)MathF.Min(size.X * 0.25f, size.Y * 0.45f);
        var camera = new SceneObject("Camera").Add<Camera>(camera =>
        {
            // Two pixels for each unit of the panel, which is as square as the texture, so nothing
            // is distorted.
            camera.Target = new(side * 2, side * 2);
            camera.Background = ColorLibrary.AlmostWhite;
            camera.Mask = 1 << 5;
            camera.FieldOfView = 40;
        });
        camera.Place.Position = new(0, 2, -11);
        var panel = root.Put<Shape>("Panel", shape => (shape.Corners, shape.Shadow) = (24, 4));
        panel.Rect.Pin(new(0, 0), new(24, 24), new(side));
        // Inside Gallery.Engine the plain name Engine would mean that namespace, so global:: is
        // needed to reach the engine's own.
        panel.Object.Add<global::Engine.Layout.Mask>();
        panel.Object.Put<TexturePicture>("Picture", shown => shown.Texture = camera.Target).Rect.Fill();

        // Sets PlaysWhenEnabled after fill has run, so a value that fill gave it would be
        // replaced.
        Particles Place(string name, Vector2 corner, Vector2 offset, Vector2 area, Action<Particles> fill)
        {
            var made = new SceneObject(name, root);
            made.Rect.Pin(corner, offset, area);
            return made.Add<Particles>(particles =>
            {
                fill(particles);
                particles.PlaysWhenEnabled = true;
            });
        }
    }
}
