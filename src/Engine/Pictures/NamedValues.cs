using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Pictures;

/// <summary>Values by name, as materials pass them to their shaders. A value that was never set reads as 0 or null.</summary>
public class NamedValues
{
    private readonly Dictionary<string, Vector4> numbers = [];
    private readonly Dictionary<string, AnyTexture?> textures = [];
    private readonly Dictionary<string, Matrix4x4> matrices = [];
    private readonly Dictionary<string, Array> lists = [];

    /// <summary>Increases with every change.</summary>
    public int Version { get; private set; }

    internal IReadOnlyDictionary<string, Vector4> Numbers => numbers;

    /// <summary>Arrays of <see cref="Vector4"/>, <see cref="Matrix4x4"/> or float.</summary>
    internal IReadOnlyDictionary<string, Array> Lists => lists;

    public bool Has(string name) =>
        numbers.ContainsKey(name) || textures.ContainsKey(name) || matrices.ContainsKey(name) || lists.ContainsKey(name);

    public float Float(string name) => numbers.GetValueOrDefault(name).X;
    public int Whole(string name) => (int)MathF.Round(Float(name));
    public Vector4 Vector(string name) => numbers.GetValueOrDefault(name);
    public Color Color(string name) => Maths.Color.From(Vector(name));
    public Matrix4x4 Matrix(string name) => matrices.GetValueOrDefault(name);
    public AnyTexture? Texture(string name) => textures.GetValueOrDefault(name);
    public IReadOnlyList<T> List<T>(string name) where T : unmanaged => lists.GetValueOrDefault(name) as T[] ?? [];

    public void Set(string name, float value) => Put(numbers, name, new(value, 0, 0, 0));
    public void Set(string name, Vector2 value) => Put(numbers, name, new(value, 0, 0));
    public void Set(string name, Vector3 value) => Put(numbers, name, new(value, 0));
    public void Set(string name, Vector4 value) => Put(numbers, name, value);
    public void Set(string name, Color value) => Put(numbers, name, value.AsVector);
    public void Set(string name, Matrix4x4 value) => Put(matrices, name, value);
    public void Set(string name, AnyTexture? value) => Put(textures, name, value);

    /// <summary>Keeps a copy of the numbers, vectors or matrices.</summary>
    public void Set<T>(string name, ReadOnlySpan<T> values) where T : unmanaged
    {
        if (lists.GetValueOrDefault(name) is T[] kept && kept.Length == values.Length) values.CopyTo(kept);
        else lists[name] = values.ToArray();
        Changed();
    }

    public virtual void Clear()
    {
        numbers.Clear();
        textures.Clear();
        matrices.Clear();
        lists.Clear();
        Changed();
    }

    /// <summary>Takes over all values of <paramref name="other"/>; values that it does not have stay as they are.</summary>
    public virtual void CopyFrom(NamedValues other)
    {
        foreach (var (name, value) in other.numbers) numbers[name] = value;
        foreach (var (name, value) in other.textures) textures[name] = value;
        foreach (var (name, value) in other.matrices) matrices[name] = value;
        foreach (var (name, value) in other.lists) lists[name] = (Array)value.Clone();
        Changed();
    }

    private protected void Changed()
    {
        Version++;
        Redraw.Ask();
    }

    private void Put<T>(Dictionary<string, T> kind, string name, T value)
    {
        if (kind.TryGetValue(name, out var old) && EqualityComparer<T>.Default.Equals(old, value)) return;
        kind[name] = value;
        Changed();
    }
}
