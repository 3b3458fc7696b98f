using Engine;
using Engine.Objects;
using Engine.ThreeD;
using Foundation.Logging;
using InstructionsLibrary.Bricks;
using ModelToolkit.Assets;
using ModelToolkit.Drafts;
using ModelToolkit.Materials;
using ModelToolkit.Queries;
using ModelToolkit.Rendering;
using ModelToolkit.Settings;

namespace ModelToolkit.Model;

/// <summary>
/// One shape of a part, a copy out of its bundle. The bundle's objects have fixed names: the shell, further surfaces in
/// other colours, surfaces that bear prints, places for knobs and tubes, and the skeleton of what bends.
/// </summary>
public sealed partial class ScenePartGeometry : Component
{
    private const string LogName = "ModelSDK.Model";
    private const string Shell = "Shell", ColourSurfaces = "ColourChangeSurfaces", ColourSurface = "/Exp_ColorChange_",
        PrintSurfaces = "DecorationSurfaces";
    private const float Opaque = 0.99f;
    private const int FirstSeeThroughQueue = 3000;

    static ScenePartGeometry() => StaticState.Cleared += static () => ContentChecker = null;

    /// <summary>Is told of faults in the contents. While one is set, parts lack what is missing instead of failing.</summary>
    public static IContentChecker? ContentChecker { get; set; }

    public Part PartRef { get; private set; } = null!;

    /// <summary>The object that moves with each of the part's bones.</summary>
    public Dictionary<Bone, Place> Bones { get; } = [];
    public IReadOnlyList<MeshView> Renderers { get; private set; } = [];
    public List<MeshView> TransparentRenderers { get; } = [];
    public TransformData OriginalTransformData { get; private set; }

    /// <summary>Gives the shape its materials and prints. False when a print cannot be shown.</summary>
    /// <param name="variantId">When the shape is another than the part's own.</param>
    public bool Setup(BrickDraft brickDraft, Part part, string partId, bool isFoil, string? variantId)
    {
        (PartRef, Object.Name) = (part, partId);
        PopulateCommonParts(IsTransparent(), variantId is null ? partId : $"{partId}_{variantId}");
        Renderers = Object.AllBelow<MeshView>(Inactive.Include);
        var layer = (part.IsSticker() ? RenderConstants.STICKER_OPAQUE_LAYER : RenderConstants.OPAQUE_LAYER).GetMask();
        foreach (var view in Renderers) view.Object.Layer = layer;
        if (part.IsSticker())
        {
            SetupSticker(brickDraft);
            return true;
        }
        SetMaterials(brickDraft.GetBundleAssetWithID(partId) as BrickGeometryAsset, isFoil);
        if (!SetDecorations(brickDraft)) return false;
        if (isFoil) SetUpFoil();
        return true;
    }

    /// <summary>Whether light falls through any of its colours.</summary>
    public bool IsTransparent() =>
        PartRef.Surfaces.Exists(surface => MaterialFactory.Instance.GetMaterialColor(surface.ColorId).A < Opaque);

    /// <summary>Moves the shape to where the part sits in the model.</summary>
    public void Position()
    {
        if (PartRef.Bones is [var first, ..]) PlaceOf(first).ApplyToTransform(Place);
    }

    /// <summary>Bends the shape as the part is bent in the model.</summary>
    public void PositionBones()
    {
        foreach (var (bone, place) in PartRef.Bones.Zip(Skeleton())) PlaceOf(bone).ApplyToTransform(place);
    }

    public void CreateBones()
    {
        if (PartRef.IsFlex())
        {
            foreach (var (bone, place) in PartRef.Bones.Zip(Skeleton())) Bones[bone] = place;
            return;
        }
        var parent = new SceneObject("Bones", Object);
        foreach (var (i, bone) in PartRef.Bones.Index())
        {
            var place = Bones[bone] = new SceneObject($"Bone_{i}", parent).Place;
            PlaceOf(bone).ApplyToTransform(place);
        }
    }

    public void CacheOriginalTransformation() => OriginalTransformData = TransformData.FromTransformLocal(Place);

    /// <summary>Swaps the present place with the kept one.</summary>
    public void ToggleDefaultTransformation()
    {
        var now = TransformData.FromTransformLocal(Place);
        OriginalTransformData.ApplyToTransformLocal(Place);
        OriginalTransformData = now;
    }

    /// <summary>Puts the view among the solid or the see-through ones, as its material says.</summary>
    private void HandleTransparentPart(MeshView renderer, bool isSticker)
    {
        if (renderer.Material is { Queue: >= FirstSeeThroughQueue })
        {
            if (!TransparentRenderers.Contains(renderer)) TransparentRenderers.Add(renderer);
            renderer.Object.Layer = RenderConstants.TRANSPARENT_LAYER;
        }
        else renderer.Object.Layer = isSticker ? RenderConstants.STICKER_OPAQUE_LAYER : RenderConstants.OPAQUE_LAYER;
    }

    /// <summary>The objects that bend the shape, each before those that hang on it.</summary>
    private List<Place> Skeleton()
    {
        var found = new List<Place>();
        if (Object.Child(Constants.SKELETON_NAME) is { ChildCount: > 0 } skeleton) Collect(skeleton.Children[0]);
        return found;

        void Collect(SceneObject at)
        {
            found.Add(at.Place);
            foreach (var child in at.Children) Collect(child);
        }
    }

    private static TransformData PlaceOf(Bone bone) =>
        new(bone.Transformation.Position.PlovoValue, bone.Transformation.Rotation.PlovoValue);

    private MeshView? ViewOf(string path) => Object.Child(path)?.Get<MeshView>();

    private void Report(string message)
    {
        ContentChecker?.RecordError(ContentErrorType.Inconsistency, message);
        ZEKOLogger.LogWarning(LogName, message);
    }
}
