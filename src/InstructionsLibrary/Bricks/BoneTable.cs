namespace InstructionsLibrary.Bricks;

/// <summary>The bones of a part by shape. Nearly all parts have one shape, and sets have thousands of parts: only others get a
/// map.</summary>
internal struct BoneTable
{
    private Identifier firstShape;
    private List<Bone>? first;
    private Dictionary<Identifier, List<Bone>>? others;

    public readonly List<Bone>? Find(Identifier shape) =>
        first is not null && firstShape == shape ? first : others?.GetValueOrDefault(shape);

    /// <exception cref="ArgumentException">The shape has bones.</exception>
    public void Add(Identifier shape, List<Bone> bones)
    {
        if (Find(shape) is not null) throw new ArgumentException($"The part has bones for {shape}", nameof(shape));
        if (first is null) (firstShape, first) = (shape, bones);
        else (others ??= []).Add(shape, bones);
    }

    public void Remove(Identifier shape)
    {
        if (first is not null && firstShape == shape) first = null;
        else others?.Remove(shape);
    }
}
