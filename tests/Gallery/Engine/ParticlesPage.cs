using System.Numerics;
using Engine.Controls;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;

namespace Gallery.Engine;

public sealed class ParticlesPage : GalleryPage
{
    private Particles confetti = null!, sparks = null!;

    public override string Title => "Confetti, and sparks from a button";
    public override double BestAfter => 0.9;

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
        button.Clicked += () => sparks.Play();
        sparks = Place("Sparks", new(0.5f), new(0, -size.Y * 0.2f), new(180, 56), particles =>
        {
            (particles.Burst, particles.Size, particles.Speed) = (40, new(6, 12), new(150, 350));
            (particles.Lifetime, particles.Gravity, particles.Drag) = (new(0.9f, 1.4f), Vector2.Zero, 0.7f);
            particles.ColorsToDraw = new(new(0, Color.Hex("FFD237")), new(1, Color.White));
        });

        confetti = Place("Confetti", new(0.5f, 1), Vector2.Zero, new(size.X, 20), particles =>
        {
            (particles.Burst, particles.Rate, particles.Duration) = (80, 120, 1.5f);
            (particles.Size, particles.Speed, particles.Direction) = (new(12, 22), new(100, 500), new(200, 340));
            (particles.Lifetime, particles.Gravity) = (new(2, 3), new(0, -300));
            particles.ColorsToDraw = new(new(0.2f, Color.Hex("009AF7")), new(0.4f, Color.Hex("FFD237")), new(0.6f, Color.Hex("F2637E")), new(0.8f, Color.Hex("3DC47E")), new(1, Color.White)) { IsStepped = true };
        });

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
