using Engine;
using Engine.Objects;
using FigureSimulator;

namespace Gallery.FigureSimulator;

/// <summary>All pages of a run play with the same toys: a program has only one Bluetooth module.</summary>
internal sealed class SharedToys : Component
{
    private static SharedToys? current;
    private readonly ToyBox box = new();

    public static ToyBox Box
    {
        get
        {
            if (current.Exists()) return current.box;
            var home = new SceneObject(nameof(SharedToys));
            Scenes.Keep(home);
            return (current = home.Add<SharedToys>()).box;
        }
    }

    protected override void Destroyed() => box.Dispose();
}
