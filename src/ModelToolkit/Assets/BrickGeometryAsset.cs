using Engine;
using Engine.Content;
using Engine.Objects;
using Engine.Pictures;
using Engine.ThreeD;
using ModelToolkit.Utilities;
using Newtonsoft.Json;

namespace ModelToolkit.Assets;

/// <summary>The geometry of one part design.</summary>
public sealed class BrickGeometryAsset : BundleAsset
{
    private const string PART_INFO_FILE = "partinfo.json", DecorationPrefix = "Decoration";
    private const float DecorationOffset = 0.01f, ScaledDownBy = 0.006f;
    private static readonly JsonSerializerSettings withoutNulls = new() { NullValueHandling = NullValueHandling.Ignore };

    public BrickGeometryAsset(AssetArgs args, Bundle? bundle) : base(args, bundle) => TakeOpened();

    /// <summary>
    /// Wraps a geometry that another asset has loaded and will unload. A missing one counts as optional, so that it does not
    /// fail a batch.
    /// </summary>
    public BrickGeometryAsset(SceneObject? template) : base(new() { ID = template?.Name ?? "" }, null)
    {
        (FbxGeometry, CustomGeometry) = (template, true);
        if (template is null) MarkedInvalid = Optional = true;
        else EntityStatus = EntityStatus.Complete;
    }

    /// <summary>Moves printed surfaces a little off the part, so that they do not flicker.</summary>
    public static bool OffsetDecorationSurfaces { get; set; } = true;

    /// <summary>Makes parts a little smaller, so that a gap shows between neighbours.</summary>
    public static bool ScaleDownBricks { get; set; }
    public static bool IgnoreNormalMaps { get; set; }

    static BrickGeometryAsset() => StaticState.Cleared += static () =>
    {
        OffsetDecorationSurfaces = true;
        ScaleDownBricks = false;
        IgnoreNormalMaps = false;
    };

    /// <summary>The template of the part's objects, which has to be copied for use.</summary>
    public SceneObject? FbxGeometry { get; private set; }

    /// <summary>The description of the volumes with which the part collides.</summary>
    public string? MetaXml { get; private set; }
    public PartInfo? PartMetaData { get; private set; }
    public Texture? ShellNormalMap { get; private set; }
    public Texture? AlphaMap { get; private set; }

    /// <summary>Whether the geometry belongs to another asset and outlives this one.</summary>
    public bool CustomGeometry { get; set; }

    public bool IsFoil => PartMetaData?.IsFoil.Equals("true", StringComparison.OrdinalIgnoreCase) ?? false;

    private protected override string LogCategory => "ModelSDK.BrickGeometryAsset";
    private protected override string CorruptedMessage =>
        $"Brick {Description} is corrupted and could not be decompressed. Notify pipeline team.";

    public override string GetHumanifiedName() => "Brick";

    public override void UnloadResources()
    {
        Unload();
        if (!CustomGeometry)
        {
            GltfReader.Unload(FbxGeometry);
            ShellNormalMap?.Dispose();
            AlphaMap?.Dispose();
            (FbxGeometry, ShellNormalMap, AlphaMap) = (null, null, null);
        }
        MetaXml = null;
        EntityStatus = EntityStatus.Init;
    }

    private protected override string? TakeContents(Bundle bundle)
    {
        FbxGeometry = bundle.Get<GltfShape>(Args.ID) is { } shape ? GltfReader.Make(shape) : null;
        if (FbxGeometry is null) return $"Brick {Description} did not have any FBX content in it. Notify Pipeline team";
        MetaXml = bundle.Get<string>(Args.ID);
        if (!IgnoreNormalMaps && !DeviceUtils.IsLowTierDevice()) ShellNormalMap = bundle.Get<Texture>("shell");
        AlphaMap = bundle.Get<Texture>("alpha");
        PartMetaData ??= ReadInfo(bundle);
        if (ScaleDownBricks) Utils.ScaleDownTransform(FbxGeometry, ScaledDownBy);
        if (OffsetDecorationSurfaces) OffsetSurfaces(FbxGeometry);
        AssetSizeMonitor.RegisterGeometry(FbxGeometry);
        return null;
    }

    private protected override void Prepare(Bundle bundle) => PartMetaData = ReadInfo(bundle);

    /// <summary>The brick can be shown without its info, so a damaged one counts as missing.</summary>
    private static PartInfo? ReadInfo(Bundle bundle)
    {
        if (bundle.Get<string>(PART_INFO_FILE) is not { Length: > 0 } info) return null;
        try { return JsonConvert.DeserializeObject<PartInfo>(info, withoutNulls); }
        catch (JsonException error)
        {
            EngineLog.Warning($"The info of a brick cannot be read: {error.Message}");
            return null;
        }
    }

    private static void OffsetSurfaces(SceneObject template)
    {
        foreach (var view in template.AllBelow<MeshView>(Inactive.Include))
        {
            if (view.Mesh is not { } mesh || view.Object.Parent?.Name.StartsWith(DecorationPrefix, StringComparison.Ordinal) != true)
                continue;
            var normals = mesh.Normals;
            mesh.Positions = [.. mesh.Positions.Select((at, i) => at + normals[i] * DecorationOffset)];
        }
    }

    public sealed class PartInfo
    {
        public string ItemId { get; set; } = "";
        public string Name { get; set; } = "";
        public string Item { get; set; } = "";
        public string SuperDesign { get; set; } = "";
        public string ElementLength { get; set; } = "";
        public string ImprintetElementNumber { get; set; } = "";
        public string IsFoil { get; set; } = "";
    }
}
