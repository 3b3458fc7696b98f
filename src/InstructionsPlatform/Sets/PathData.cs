using ModelToolkit.Assets;

namespace InstructionsPlatform.Sets;

/// <summary>A path through a sub-model that the builder can choose.</summary>
public sealed class PathData
{
    /// <summary>The name by which the path's sub-build and timeline are found.</summary>
    public required string Name { get; init; }

    /// <summary>The id of the path's root sub-build, if it is known.</summary>
    public string? Id { get; init; }
    public string? CoverUrl { get; init; }
    public bool ShowCloseButton { get; init; } = true;

    // The film at the end of the path.
    public string VideoUrlHls { get; set; } = "";
    public string VideoCoverUrl { get; set; } = "";
    public string VideoAssetBundleUrlAndroid { get; set; } = "";
    public TextureAsset? VideoCoverAsset { get; set; }

    public bool HasVideoData() => !string.IsNullOrEmpty(VideoUrlHls) || !string.IsNullOrEmpty(VideoAssetBundleUrlAndroid);
}
