using Engine.Maths;
using Engine.Objects;

namespace Engine.Motion;

/// <summary>
/// A piece of animation that animators can share: channels that pose an object over time, and functions that are called by name at given
/// times.
/// </summary>
public sealed class Clip(string name, float length, bool loops = false)
{
    private readonly List<Action<SceneObject, float>> channels = [];
    private readonly List<ClipCall> calls = [];

    public string Name { get; } = name;
    public float Length { get; } = length;
    public bool Loops { get; } = loops;
    internal IReadOnlyList<ClipCall> Calls => calls;

    /// <summary>Animates a value along a curve over the clip's seconds.</summary>
    public Clip Curve(Curve curve, Action<SceneObject, float> show)
    {
        channels.Add((target, time) => show(target, curve.At(time)));
        return this;
    }

    public Clip Pose(Action<SceneObject, float> show)
    {
        channels.Add(show);
        return this;
    }

    /// <summary>Calls a function of the animated object by its name, with one text argument.</summary>
    public Clip CallAt(float time, string function, string text = "")
    {
        calls.Add(new(time, function, text));
        return this;
    }

    internal void Show(SceneObject target, float time)
    {
        foreach (var channel in channels) channel(target, time);
    }
}

internal readonly record struct ClipCall(float Time, string Function, string Text);
