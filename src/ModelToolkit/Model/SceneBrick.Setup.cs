/*
 * Builds the scene objects of one brick from its draft. SceneBrickFactory puts an empty brick
 * under its parent and calls Setup, which records draft and brick through QuickSetup and then lets
 * Construct make a ScenePart for each part. The views of the parts are gathered in Renderers and
 * TransparentRenderers, on which layers, materials and bounds work later.
 * ConstructWithExistingParts and AddPartsFromBrick fill the same lists from objects that already
 * stand in the scene.
 */
using System.Globalization;
using System.Numerics;
using Engine.Objects;
using Engine.ThreeD;
using InstructionsLibrary.Bricks;
using ModelToolkit.Assets;
using ModelToolkit.Drafts;
using ModelToolkit.Materials;
using ModelToolkit.Queries;

namespace ModelToolkit.Model;

public sealed partial class SceneBrick
{
    /// <summary>Builds the brick where it stands in the model. False when a part of it could not be shown.</summary>
    /// <param name="useFirstPart">The brick's own place is that of its first part, else of its last.</param>
    /// <param name="useDefaultGeometry">Flexible parts and variants are shown unbent, as they come out of the bag.</param>
    public bool Setup(BrickDraft draft, Brick brick, bool useFirstPart, bool useDefaultGeometry, bool buildColisionVolumes)
    {
        QuickSetup(draft, brick);
        if (!Construct(useFirstPart, useDefaultGeometry, buildColisionVolumes)) return false;
        CalculateBounds(includeSkin: true);
        // Stays null for a brick of several parts, or when the draft's first data entity is not a
        // geometry.
        if (Parts.Count == 1 && draft.GetDataEntities() is [BrickGeometryAsset geometry, ..])
            SizeIndicator = geometry.PartMetaData?.ElementLength;
        return true;
    }

    /// <summary>Only records which brick this is, without building it.</summary>
    public bool QuickSetup(BrickDraft draft, Brick brick)
    {
        (Draft, Brick) = (draft, brick);
        MaterialFactory.brickId = brick.Design.Id;
        IsStickerBrick = brick.IsStickerBrick();
        return true;
    }

    public bool Construct(bool useFirstPart, bool useDefaultGeometry, bool buildCollisionVolumes)
    {
        // Stops at the first part that fails. Parts made before it stay in the list and are still
        // put under the brick, though the result is then false.
        var isWhole = Brick.Parts.TrueForAll(part => CreatePart(part, useDefaultGeometry, buildCollisionVolumes));
        if (Parts.Count == 0) return false;
        // Comes after the check for parts, since the die cut borrows the material of the first
        // view.
        if (IsStickerBrick) LoadDieCut();
        // The brick takes its place before the parts move under it; afterwards, the move would
        // drag them along. With three parts, the place is that of index 0 or 2.
        TransformData.FromTransform(Parts[useFirstPart ? 0 : ^1].Place).ApplyToTransform(Place);
        foreach (var part in Parts) part.Object.MoveUnderInPlace(Object);
        CacheTransformations();
        return isWhole;
    }

    public bool CreatePart(Part part, bool useDefaultGeometry, bool buildCollisionVolumes)
    {
        var partId = NamePart(part);
        var made = new SceneObject(partId).Add<ScenePart>();
        made.Init(part, partId);
        var hasOtherShape = part.IsVariant() || part.IsFlex();
        var design = part.Design.Id.ToString(CultureInfo.InvariantCulture);
        // A plain part needs only its standard geometry, found by part id. A flexible part or
        // variant needs the default one, found by design id, and also the standard one unless it
        // is shown unbent.
        var isBuilt = (!hasOtherShape || made.AddDefaultGeometry(Draft, design))
            && (hasOtherShape && useDefaultGeometry || made.AddStandardGeometry(Draft, partId));
        if (!isBuilt)
        {
            made.Object.Destroy();
            return false;
        }

        made.CurrentGeometry!.Object.Active = true;
        Parts.Add(made);
        // One see-through part is enough to make the whole brick count as transparent.
        IsTransparent |= made.CurrentGeometry!.IsTransparent();
        TakeRenderers(made);
        // A part shown unbent has no standard geometry and so gets no collision volumes.
        if (buildCollisionVolumes && made.StandardGeometry is { } standard)
            ScenePartGeometry.CreateCollisionVolumes(standard.Place, (Draft.GetBundleAssetWithID(partId) as BrickGeometryAsset)?.MetaXml,
                tolerance: 1);
        return true;
    }

    /// <summary>
    /// Home is relative to the parent, so the brick has to hang under it and have its final place
    /// by now.
    /// </summary>
    public void CacheTransformations()
    {
        Home = TransformData.FromTransformLocal(Place);
        foreach (var part in Parts)
        {
            part.CacheOriginalTransformation();
            part.DefaultGeometry?.CacheOriginalTransformation();
            part.StandardGeometry?.CacheOriginalTransformation();
        }
    }

    /// <summary>Adds the flat shape of a sticker, hidden.</summary>
    public void LoadDieCut()
    {
        if (Draft.GetBundleAssetWithID(Id) is not BrickGeometryAsset { FbxGeometry: { } flat }) return;
        var copy = flat.Copy();
        if (copy.FindBelow<MeshView>() is not { } view)
        {
            copy.DestroyNow();
            return;
        }
        // Stays 0 unless the draft is a sticker's.
        var angle = 0f;
        if (Draft is StickerDraft sticker) sticker.GetLocalRotation(sticker.GetStickerSheetId(), sticker.StickerNumber, ref angle);
        var shape = view.Object;
        shape.Name = $"DieCut_{Id}_";
        shape.MoveUnder(Object);
        (shape.Place.LocalScale, shape.Place.LocalPosition, shape.Place.LocalRotation) = (Vector3.One, Vector3.Zero, Quaternion.Identity);
        _dieCut = shape.Add<StickerDieCut>();
        _dieCut.Init();
        _dieCut.rotation = angle;
        // The die cut is not added to Renderers, so layers, material toggles and bounds pass it
        // by.
        view.Material = Renderers[0].Material;
        shape.Active = false;
        // When the view sat deeper in the copy, it has been moved out and the rest can go. When it
        // is the copy itself, destroying that would take the die cut too.
        if (copy != shape) copy.DestroyNow();
    }

    /// <summary>Takes parts whose geometry stands in the scene already, each the first child of its object.</summary>
    public void ConstructWithExistingParts(IEnumerable<(Part Part, SceneObject Object)> parts)
    {
        // QuickSetup has to run before, as the names come from Brick and the geometry from Draft.
        foreach (var (part, home) in parts)
        {
            var partId = NamePart(part);
            var made = home.Add<ScenePart>();
            made.Init(part, partId);
            made.SetupExistingGeometry(Draft, partId, home.Children[0]);
            Parts.Add(made);
            TakeRenderers(made);
        }
    }

    /// <summary>Takes over all parts of another brick, which stay where they are.</summary>
    public void AddPartsFromBrick(SceneBrick other)
    {
        foreach (var part in other.Parts) part.Object.MoveUnderInPlace(Object);
        Parts.AddRange(other.Parts);
        Renderers.AddRange(other.Renderers);
        TransparentRenderers.AddRange(other.TransparentRenderers);
        // Emptied so that each part belongs to one brick only; otherwise its materials could be
        // given back twice.
        other.Parts.Clear();
        other.Renderers.Clear();
        other.TransparentRenderers.Clear();
        IsCombined = true;
    }

    public void ReplaceRenderers(SceneObject removePart, SceneObject addPart)
    {
        // Both objects must hold a ScenePart, or the list stays as it is.
        if (removePart.Get<ScenePart>() is not { } old || addPart.Get<ScenePart>() is not { } fresh) return;
        Renderers.RemoveAll(old.Renderers.Contains);
        Renderers.AddRange(fresh.Renderers);
    }

    private void TakeRenderers(ScenePart part)
    {
        Renderers.AddRange(part.Renderers);
        TransparentRenderers.AddRange(part.TransparentRenderers);
    }

    /// <summary>Tells the material factory which part comes next.</summary>
    private string NamePart(Part part)
    {
        var partId = Brick.GetBrickPartInstanceID(part);
        // These fields are static and hold one part at a time, so this must run just before that
        // part's geometry is made. An id that is no whole number, such as "12a", becomes -1.
        MaterialFactory.partId = int.TryParse(partId, CultureInfo.InvariantCulture, out var number) ? number : -1;
        MaterialFactory.partRevision = part.Shape.Revision;
        return partId;
    }
}

public static class SceneBrickFactory
{
    /// <summary>Null when the brick could not be built.</summary>
    public static SceneBrick? CreateBrick(
        BrickDraft draft, Brick brick, SceneObject? parent, string name, Bag? bag, bool useFirstPart, bool useDefaultGeometry,
        bool buildCollisionVolumes)
    {
        var made = new SceneObject(name).Add<SceneBrick>();
        made.Bag = bag;
        // Has to come before Setup, which records the brick's home relative to this parent.
        made.Object.MoveUnderInPlace(parent);
        if (made.Setup(draft, brick, useFirstPart, useDefaultGeometry, buildCollisionVolumes)) return made;
        made.Object.Destroy();
        return null;
    }
}
