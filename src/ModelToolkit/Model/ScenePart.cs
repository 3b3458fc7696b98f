using System.Globalization;
using System.Numerics;
using Engine.Objects;
using Engine.ThreeD;
using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;
using ModelToolkit.Assets;
using ModelToolkit.Drafts;
using ModelToolkit.Materials;
using ModelToolkit.Queries;
using ModelToolkit.Settings;

namespace ModelToolkit.Model;

/// <summary>
/// One part of a brick where it sits in the model. It may have several shapes: as it is built in, as it comes out of the
/// bag, and others for the time that it is exploded. One of them is shown.
/// </summary>
public sealed class ScenePart : Component
{
    public Part PartRef { get; private set; } = null!;

    /// <summary>The views of all shapes of the part.</summary>
    public List<MeshView> Renderers { get; } = [];
    public List<MeshView> TransparentRenderers { get; } = [];

    public ScenePartGeometry? CurrentGeometry { get; private set; }

    /// <summary>As the part is built in.</summary>
    public ScenePartGeometry? StandardGeometry { get; private set; }

    /// <summary>As the part comes out of the bag.</summary>
    public ScenePartGeometry? DefaultGeometry { get; private set; }

    /// <summary>Null stands for the default shape.</summary>
    public Dictionary<Explode, ScenePartGeometry?> VariantGeometries { get; } = [];
    public TransformData OriginalTransformData { get; private set; }

    public void Init(Part part, string partId) => (PartRef, Object.Name) = (part, partId);

    /// <summary>Shows the part as it is built in, and moves to its place in the model.</summary>
    public bool AddStandardGeometry(BrickDraft brickDraft, string partId)
    {
        if (Make(brickDraft, brickDraft, partId, partId, null) is not var (geometry, isWhole)) return false;
        if (!PartRef.IsSticker())
        {
            geometry.Position();
            if (PartRef.IsFlex()) geometry.PositionBones();
        }
        geometry.CreateBones();
        geometry.Object.Name = partId;
        TransformData.FromTransform(geometry.Place).ApplyToTransform(Place);
        geometry.Object.MoveUnderInPlace(Object);
        CurrentGeometry = StandardGeometry = geometry;
        Take(geometry);
        return isWhole;
    }

    /// <summary>Adds the part as it comes out of the bag, switched off.</summary>
    /// <param name="partId">Of its design.</param>
    public bool AddDefaultGeometry(BrickDraft brickDraft, string partId)
    {
        if (Make(brickDraft, brickDraft, partId, partId, null) is not var (geometry, isWhole)) return false;
        geometry.CreateBones();
        if (PartRef.Bones is [var first, ..]) geometry.Bones[first].LocalRotation = Quaternion.Identity;
        Hide(geometry, partId + "-d");
        DefaultGeometry = CurrentGeometry = geometry;
        Take(geometry);
        return isWhole;
    }

    /// <summary>Adds the shape that the part has while it is exploded, switched off.</summary>
    public bool AddVariantGeometry(BrickDraft brickDraft, CompoundEntity variantBrickDraft, Explode explode, string variantId)
    {
        var designId = PartRef.Design.Id.ToString(CultureInfo.InvariantCulture);
        if (variantId == designId)
        {
            VariantGeometries[explode] = null;
            return true;
        }
        if (Make(brickDraft, variantBrickDraft, variantId, designId, variantId) is not var (geometry, isWhole)) return false;
        geometry.CreateBones();
        if (CurrentGeometry is not null) CopyBoneTransformations(CurrentGeometry, geometry);
        Hide(geometry, $"{designId}-v{variantId}");
        VariantGeometries[explode] = geometry;
        Take(geometry);
        return isWhole;
    }

    /// <summary>Shows the shape for the explosion; without one, the part as it is built in.</summary>
    public void UseVariantGeometry(Explode? explode)
    {
        if (explode is null) ReplaceCurrentGeometry(StandardGeometry);
        else if (VariantGeometries.TryGetValue(explode, out var geometry)) ReplaceCurrentGeometry(geometry);
    }

    public void ReplaceCurrentGeometry(ScenePartGeometry? replacement)
    {
        replacement ??= DefaultGeometry;
        if (replacement is null || replacement == CurrentGeometry) return;
        if (CurrentGeometry is { } current)
        {
            CopyTransformation(current.Place, replacement.Place);
            current.Object.Active = false;
        }
        replacement.Object.Active = true;
        CurrentGeometry = replacement;
    }

    /// <summary>
    /// Shows the part as it comes out of the bag, or again as it is. Each call also swaps the places from when the brick
    /// was built with the present ones.
    /// </summary>
    public void ToggleDefaultOrStandardGeometry(bool on)
    {
        if (CurrentGeometry is null || CurrentGeometry == DefaultGeometry) return;
        var target = DefaultGeometry ?? StandardGeometry;
        if (target is null) return;
        if (target != CurrentGeometry)
        {
            target.Object.Active = on;
            CurrentGeometry.Object.Active = !on;
        }
        ToggleOriginalTransformation(target);
    }

    public void ToggleOriginalTransformation(ScenePartGeometry geometry)
    {
        geometry.ToggleDefaultTransformation();
        var now = TransformData.FromTransformLocal(Place);
        OriginalTransformData.ApplyToTransformLocal(Place);
        OriginalTransformData = now;
    }

    public void CacheOriginalTransformation() => OriginalTransformData = TransformData.FromTransformLocal(Place);

    /// <summary>Takes a geometry that stands in the scene already.</summary>
    public bool SetupExistingGeometry(BrickDraft brickDraft, string partId, SceneObject existingGeometry)
    {
        var isFoil = (brickDraft.GetBundleAssetWithID(partId) as BrickGeometryAsset)?.IsFoil ?? false;
        var geometry = existingGeometry.FindBelow<ScenePartGeometry>(Inactive.Include);
        var isNew = geometry is null;
        geometry ??= existingGeometry.Add<ScenePartGeometry>();
        var isWhole = geometry.Setup(brickDraft, PartRef, partId, isFoil, null);
        if (isNew) geometry.CreateBones();
        MaterialFactory.ChangeMaterials(existingGeometry);
        CurrentGeometry = geometry;
        Renderers.Clear();
        TransparentRenderers.Clear();
        Take(geometry);
        return isWhole;
    }

    /// <summary>Prints one picture on the part as it is built in.</summary>
    public void SetDecorationsFromAsset((string SurfaceName, string DecorationName) decoDescription, CompoundDecorationAsset decoBrief)
    {
        if (decoBrief.GetAtomicDecoration(decoDescription.DecorationName) is not { } picture || StandardGeometry is null) return;
        if (ScenePartGeometry.IsPaint(decoDescription.SurfaceName)) StandardGeometry.Paint(picture, decoBrief.Args.Revision);
        else StandardGeometry.Print(decoDescription.SurfaceName, picture, decoBrief.Args.Revision);
    }

    public static void CopyBoneTransformations(ScenePartGeometry from, ScenePartGeometry to)
    {
        foreach (var (bone, place) in from.Bones)
            if (to.Bones.TryGetValue(bone, out var twin)) TransformData.FromTransformLocal(place).ApplyToTransformLocal(twin);
    }

    /// <summary>The place of an object that bends is that of its first bone.</summary>
    public static void CopyTransformation(Place from, Place to) => TransformData.FromTransform(RootOf(from)).ApplyToTransform(RootOf(to));

    private static Place RootOf(Place place) =>
        place.Object.Child(Constants.SKELETON_NAME) is { ChildCount: > 0 } skeleton ? skeleton.Children[0].Place : place;

    /// <summary>A copy of the shape in one draft, with the materials and prints of another; null if there is no such shape.</summary>
    private (ScenePartGeometry Geometry, bool IsWhole)? Make(BrickDraft looks, CompoundEntity shapes, string shapeId, string partId,
        string? variantId)
    {
        if (shapes.GetBundleAssetWithID(shapeId) is not BrickGeometryAsset { FbxGeometry: { } template } asset) return null;
        var copy = template.Copy();
        var geometry = copy.Add<ScenePartGeometry>();
        var isWhole = geometry.Setup(looks, PartRef, partId, asset.IsFoil, variantId);
        MaterialFactory.ChangeMaterials(copy);
        return (geometry, isWhole);
    }

    private void Hide(ScenePartGeometry geometry, string name)
    {
        geometry.Object.MoveUnderInPlace(Object);
        geometry.Object.Name = name;
        geometry.Object.Active = false;
    }

    private void Take(ScenePartGeometry geometry)
    {
        Renderers.AddRange(geometry.Renderers);
        TransparentRenderers.AddRange(geometry.TransparentRenderers);
    }
}
