using InstructionsPlatform.Sets;

namespace InstructionsPlatform.Loading;

/// <summary>The document that lists a set's building instructions and all content that belongs to them.</summary>
internal sealed class SkuRecipe
{
    public AgeRange? Suitability { get; set; }
    public bool HasDependencyGraph { get; set; }
    public string? DependencyGraphUrl { get; set; }
    public List<Instruction> BuildingInstructions { get; set; } = [];

    public sealed class AgeRange
    {
        /// <summary>The age in years, possibly with decimals.</summary>
        public string From { get; set; } = "";
    }

    public sealed class Instruction
    {
        public string Name { get; set; } = "";
        public string Id { get; set; } = "";

        /// <summary>The address of the instruction file.</summary>
        public string Url { get; set; } = "";
        public string EnrichmentUrl { get; set; } = "";

        /// <summary>"true" if the story belongs to the whole portfolio.</summary>
        public string HasEnrichment { get; set; } = "";
        public string StyledThemeUrl { get; set; } = "";
        public string ImageUrl { get; set; } = "";
        public ImageMode ModelImageMode { get; set; }
        public ImageMode CYPImageMode { get; set; }
        public string LastModifiedDate { get; set; } = "";
        public string Revision { get; set; } = "";
        public string Maturity { get; set; } = "";
        public string TargetPlatform { get; set; } = "";
        public List<BIPath> Paths { get; set; } = [];
    }

    public sealed class BIPath
    {
        public string Name { get; set; } = "";
        public string ImageUrl { get; set; } = "";
    }
}
