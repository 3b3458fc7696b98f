using Engine.Content;
using Engine.Maths;
using InstructionsPlatform.Utilities;

namespace InstructionsPlatform.Themes;

/// <summary>The theme of a product line inside the instructions. Values that a document leaves out keep the defaults given here.</summary>
public sealed partial class FranchiseData
{
    public string? ThemeName { get; set; }
    public Color PrimaryColor { get; set; }
    public Color SecondaryColor { get; set; }
    public Color ProgressBarColor { get; set; }
    public string? BackgroundTextureName { get; set; }
    public HostedTexture? BackgroundTexture { get; set; }
    public Color LoadingBarEmptyColor { get; set; }
    public Color LoadingBarFullColor { get; set; }
    public Color LoadingBackgroundColor { get; set; }
    public Color EopBackgroundColor { get; set; }
    public Color EopOutlineColor { get; set; }
    public float EopOutlineThickness { get; set; }
    public Color ButtonOutlineColor { get; set; }
    public Color SliderHandleBottomColor { get; set; }
    public Color SliderHandleTopColor { get; set; }
    public string? ProgressBarTextureName { get; set; }
    public HostedTexture? ProgressBarTexture { get; set; }
    public string? SliderHandleTextureName { get; set; }
    public HostedTexture? SliderHandleTexture { get; set; }
    public float SliderHandleSizeMultiplier { get; set; }
    public bool HasMusic { get; set; }
    public Color SideBarColor { get; set; }
    public Color PathCompleteColor { get; set; }
    public Color AssemblyPathBackgroundColor { get; set; }
    public Color AssemblyPathOutlineColor { get; set; }
    public Color CypBackgroundColor { get; set; }
    public string? CypBackgroundImageName { get; set; }
    public HostedTexture? CypBackgroundTexture { get; set; }
    public HostedTexture? HoymBackgroundTexture { get; set; }
    public string? AmbientMusic { get; set; }
    public Color BxLight { get; set; }
    public Color BxDark { get; set; }

    /// <summary>Returns a theme with the values of this one, and those of <paramref name="other"/> where this one has none.</summary>
    public FranchiseData Over(FranchiseData other)
    {
        var both = new FranchiseData();
        foreach (var property in typeof(FranchiseData).GetProperties())
        {
            var own = property.GetValue(this);
            var isSet = own is not (null or "")
                && (!property.PropertyType.IsValueType || !own.Equals(Activator.CreateInstance(property.PropertyType)));
            property.SetValue(both, isSet ? own : property.GetValue(other));
        }
        // The theme's name alone may stand for a background, which one that the other theme names would replace.
        if (BackgroundTexture is null && !(string.IsNullOrEmpty(BackgroundTextureName) && string.IsNullOrEmpty(ThemeName)))
            (both.BackgroundTexture, both.BackgroundTextureName) = (null, BackgroundTextureName);
        return both;
    }

    public static FranchiseData Default() => FromResources("Default");

    /// <summary>Loads the packaged theme of this name; without a name, or for "none", the default one.</summary>
    public static FranchiseData FromResources(string? name)
    {
        if (string.IsNullOrEmpty(name) || name.Equals("none", StringComparison.OrdinalIgnoreCase)) name = "Default";
        return Packaged.Load<FranchiseData>("FranchiseDataAssets/" + name) ?? throw new FileNotFoundException($"There is no theme {name}.");
    }

    public static FranchiseData FromJson(string json) => ContentJson.Read<FranchiseData>(json) ?? new();
}

/// <summary>A picture of the content service, stored in the disk cache under its address.</summary>
public sealed class HostedTexture
{
    public string? ImageUrl { get; set; }
    public string? WrapMode { get; set; }
}
