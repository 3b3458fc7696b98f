namespace Engine.ThreeD;

/// <summary>The 32 layers of the scene; cameras see those in their masks.</summary>
public static class Layers
{
    public const int Default = 0, Ui = 31, Count = 32;
    public const int All = -1;

    private static readonly string[] names = new string[Count];

    static Layers() => (names[Default], names[Ui]) = ("Default", "UI");

    public static void SetName(int layer, string name) => names[layer] = name;
    public static string Name(int layer) => names[layer] ?? "";

    /// <summary>Returns the layer of that name, or −1.</summary>
    public static int Find(string name) => name.Length == 0 ? -1 : Array.IndexOf(names, name);

    public static int Mask(params ReadOnlySpan<int> layers)
    {
        var mask = 0;
        foreach (var layer in layers) mask |= 1 << layer;
        return mask;
    }

    /// <summary>Returns the mask of all named layers; unknown names are ignored.</summary>
    public static int Mask(params ReadOnlySpan<string> layers)
    {
        var mask = 0;
        foreach (var layer in layers)
            if (Find(layer) is >= 0 and var found) mask |= 1 << found;
        return mask;
    }
}
