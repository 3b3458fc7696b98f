/*
 * Translates a file's version into named switches, so that reading code can ask for a feature
 * instead of comparing version numbers. Each is worked out once, on construction, and cannot
 * change afterwards. The switches are grouped by the major version that sets their threshold.
 */
namespace InstructionsLibrary.Reading;

/// <summary>What the versions of the format write differently, by the version that brought it.</summary>
internal sealed class Grammar(QbxfVersion version)
{
    // 5
    public bool RevisionsInIdentifiers { get; } = version.IsAtLeast(5, 5);
    public bool ArrowColors { get; } = version.IsAtLeast(5, 5);
    public bool StepsAreRootSubBuild { get; } = version.IsAtLeast(5, 6);
    public bool NestedExplosions { get; } = version.IsAtLeast(5, 6);
    public bool ViewCameraScales { get; } = version.IsAtLeast(5, 11);
    public bool StickerPlaces { get; } = version.IsAtLeast(5, 12);
    /// <summary>
    /// Has a later threshold than ViewCameraScales: versions 5.11 and 5.12 have view camera scales
    /// that are not factors.
    /// </summary>
    public bool CameraScalesAreFactors { get; } = version.IsAtLeast(5, 13);
    /// <summary>
    /// Element names rather than a switch: 5.12 gives "View" and "RealSize", 5.13 only "ExtraView".
    /// Code that loops over them needs no version test of its own.
    /// </summary>
    public string[] ExtraViews { get; } = version.IsAtLeast(5, 13) ? ["ExtraView"] : ["View", "RealSize"];
    public bool VisibilityRanges { get; } = version.IsAtLeast(5, 13);
    public bool ViewBricks { get; } = version.IsAtLeast(5, 14);

    // 6
    public bool BrickUuids { get; } = version.IsAtLeast(6, 0);
    public bool Configurations { get; } = version.IsAtLeast(6, 0);
    public bool FunctionArrows { get; } = version.IsAtLeast(6, 0);
    public bool PreferredFittings { get; } = version.IsAtLeast(6, 0);
    public bool ArrowsArePointed { get; } = version.IsAtLeast(6, 0);

    // 7
    public bool Bags { get; } = version.IsAtLeast(7, 0);
    public bool InstructionNamedByRoot { get; } = version.IsAtLeast(7, 0);

    // 8
    public bool Uuids { get; } = version.IsAtLeast(8, 0);
    public bool SeveralInstructions { get; } = version.IsAtLeast(8, 0);

    // 9
    public bool VariantBones { get; } = version.IsAtLeast(9, 0);
    public bool Overrides { get; } = version.IsAtLeast(9, 0);
}
