using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.ThreeD;

public enum LightKind { Directional, Point, Spot }

/// <summary>A light that shines along its place's forward axis, or from its position. It affects all layers.</summary>
public sealed class Light : Component
{
    private static readonly List<Light> all = [];

    static Light() => StaticState.Cleared += Forget;

    [Designed] private LightKind kind;
    [Designed] private Color color = Color.White;
    [Designed] private float intensity = 1, range = 10, spotAngle = 30;
    [Designed] private Shadows shadows;

    /// <summary>All enabled lights, in the order in which they were enabled.</summary>
    public static IReadOnlyList<Light> All => all;

    /// <summary>The colour of the light that comes from all directions.</summary>
    public static Color Ambient { get; set => SetForAll(ref field, value); } = new(0.55f, 0.58f, 0.62f);
    public static float AmbientStrength { get; set => SetForAll(ref field, value); } = 1;

    public LightKind Kind { get => kind; set => Set(ref kind, value); }
    public Color Color { get => color; set => Set(ref color, value); }
    public float Intensity { get => intensity; set => Set(ref intensity, value); }
    public float Range { get => range; set => Set(ref range, value); }

    /// <summary>The full angle of the cone, in degrees.</summary>
    public float SpotAngle { get => spotAngle; set => Set(ref spotAngle, value); }
    public Shadows Shadows { get => shadows; set => Set(ref shadows, value); }

    public Vector3 Direction => Place.Forward;

    /// <summary>Increases with each change of the light's own values.</summary>
    public int Version { get; private set; }

    protected override void Enabled() => all.Add(this);
    protected override void Disabled() => all.Remove(this);

    private static void Forget()
    {
        all.Clear();
        (Ambient, AmbientStrength) = (new(0.55f, 0.58f, 0.62f), 1);
    }

    private static void SetForAll<T>(ref T field, T value)
    {
        field = value;
        Redraw.Ask();
    }

    protected override void SettingChanged()
    {
        Version++;
        Redraw.Ask();
    }
}

/// <summary>The look of a light's shadows; at strength 0 it casts none.</summary>
public readonly record struct Shadows(float Strength, bool AreSoft = true, float Bias = 0.05f, float NormalBias = 0.4f, float Near = 0.2f);
