/*
 * Moves scene parts and their bones between original and exploded places and shows the matching
 * arrows and variant geometry. The constructor creates the arrows once, hidden; SetExplosions then
 * chooses a view's explosions, and ApplyExplosions and RevertExplosions switch them by mask.
 * Before a part is moved, its local places are stored, and putting it together restores them.
 * UndoExplosions keeps the set of wanted explosions, so RefreshExplosions can bring them back. A
 * temporary view replaces the current list until it is reverted.
 */
using System.Numerics;
using Engine.Objects;
using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;
using InstructionsPlatform.Arrows;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Utilities;
using ModelToolkit.Model;
using ModelToolkit.Queries;
using ModelToolkit.Rendering;

namespace InstructionsPlatform.Bricks;

/// <summary>
/// Explodes and reassembles the parts of the model. Positions are always computed from the parts' original places, so that
/// errors do not add up when the user goes back and forth.
/// </summary>
internal sealed class ExplosionsManager : IExplosionsManager
{
    private readonly SceneObject root;
    private readonly Dictionary<Part, ScenePart> parts = [];
    private readonly LineController arrows;

    /// <summary>The original places of the exploded parts and, for parts that bend, of their bones.</summary>
    private readonly Dictionary<ScenePart, (Place Place, TransformData At)[]> together = [];
    private readonly HashSet<ScenePart> variants = [];

    /// <summary>The explosions that are applied again after <see cref="UndoExplosions"/>.</summary>
    private readonly HashSet<Explode> wanted = [];
    private IReadOnlyList<Explode> current = [];
    private bool shouldArrowsBeVisible, shouldVariantsBeVisible;
    /// <summary>
    /// Holds the state from before a temporary view; null while there is none.
    /// </summary>
    private (IReadOnlyList<Explode> Explosions, bool ShowsArrows)? saved;

    /// <param name="arrowExplosions">All explosions with arrows. Their parts must be in their original places.</param>
    public ExplosionsManager(SceneObject root, IEnumerable<ScenePart> sceneParts, IEnumerable<Explode> arrowExplosions)
    {
        this.root = root;
        // If several scene parts refer to the same part, the first one is used.
        foreach (var part in sceneParts) parts.TryAdd(part.PartRef, part);
        arrows = new(root, "Arrows");
        foreach (var explosion in arrowExplosions.Distinct()) CreateArrows(explosion, Frame.Outside);
        arrows.HideAll();
    }

    public void SetExplosions(ViewInfo view)
    {
        shouldArrowsBeVisible = false;
        // Compares the lists by reference. The old explosions must be reverted before the list is
        // replaced, because reverting walks through the current list. With the same list the parts
        // stay where they are, but nothing is wanted any more until ApplyExplosions is called.
        if (view.Explosions != current)
        {
            RevertExplosions(ExplosionMask.All);
            current = view.Explosions;
        }
        wanted.Clear();
        shouldVariantsBeVisible = false;
    }

    public void ApplyExplosions(ExplosionMask mask)
    {
        // Adds to what is already wanted, so applying Arrows and then NoArrows leaves both kinds
        // applied.
        wanted.UnionWith(current.Where(explosion => IsMeant(explosion, mask)));
        shouldVariantsBeVisible = true;
        RefreshExplosions(mask);
    }

    public void RevertExplosions(ExplosionMask mask)
    {
        // Unlike UndoExplosions alone, this also forgets the explosions, so a later refresh does
        // not bring them back.
        wanted.ExceptWith(current.Where(explosion => IsMeant(explosion, mask)));
        shouldVariantsBeVisible = false;
        UndoExplosions(mask);
    }

    public void RefreshExplosions(ExplosionMask mask)
    {
        // Variants come first because Apply takes the bones from the geometry that is current at
        // that moment. They are shown for all current explosions, whatever the mask.
        if (shouldVariantsBeVisible)
            foreach (var explosion in current) ShowVariants(explosion);
        foreach (var explosion in current)
            if (wanted.Contains(explosion) && IsMeant(explosion, mask)) Apply(explosion, Frame.Outside);
    }

    public void UndoExplosions(ExplosionMask mask)
    {
        foreach (var explosion in current)
            if (IsMeant(explosion, mask)) PutTogether(explosion);
        // The mask limits only which parts are put together; variants and arrows are reset for all
        // explosions.
        foreach (var part in variants) part.UseVariantGeometry(null);
        variants.Clear();
        arrows.HideAll();
    }

    public void SetTemporaryExplosions(ViewInfo view, ExplosionMask mask)
    {
        UndoExplosions(ExplosionMask.All);
        // A second temporary view before the revert keeps the state saved first. The wanted set is
        // left alone, so the revert can apply the earlier explosions again.
        saved ??= (current, shouldArrowsBeVisible);
        (current, shouldArrowsBeVisible) = (view.Explosions, false);
        foreach (var explosion in current) ShowVariants(explosion);
        foreach (var explosion in current)
            if (IsMeant(explosion, mask)) Apply(explosion, Frame.Outside);
    }

    public void RevertTemporaryExplosions()
    {
        if (saved is not var (explosions, showsArrows)) return;
        // Must run while the temporary list is still current, since only the parts in that list
        // are put together.
        UndoExplosions(ExplosionMask.All);
        (current, shouldArrowsBeVisible, saved) = (explosions, showsArrows, null);
        RefreshExplosions(ExplosionMask.All);
    }

    public void SetArrowsVisibility(bool visible)
    {
        shouldArrowsBeVisible = visible;
        RefreshArrows();
    }

    public void RefreshArrows() => arrows.Toggle(shouldArrowsBeVisible);

    public IReadOnlyList<BaseConfigureRenderer> GetLines(Explode explosion) => arrows.GetLines(explosion);

    public void Cleanup() => arrows.Clear();

    /// <summary>
    /// Checked for top-level explosions only; nested ones follow the explosion around them.
    /// </summary>
    private static bool IsMeant(Explode explosion, ExplosionMask mask) =>
        mask.HasFlag(explosion.HasArrows() ? ExplosionMask.Arrows : ExplosionMask.NoArrows);

    private void ShowVariants(Explode explosion)
    {
        foreach (var exploded in explosion.ExplodedParts)
        {
            if (exploded.Variant is null || !parts.TryGetValue(exploded.Part, out var part)) continue;
            part.UseVariantGeometry(explosion);
            variants.Add(part);
        }
        foreach (var inner in explosion.Explosions) ShowVariants(inner);
    }

    private void Apply(Explode explosion, Frame around)
    {
        var frame = around.Inside(explosion);
        foreach (var exploded in explosion.ExplodedParts)
        {
            if (!parts.TryGetValue(exploded.Part, out var part)) continue;
            // Starts from the original place even if another explosion has moved the part. A part
            // in both an outer and a nested explosion therefore ends where the nested one puts it,
            // instead of being moved twice.
            PutTogether(part);
            // Bones are needed only for skeletal deformations; other parts are moved as a whole.
            var bones = exploded.PartDeformation is SkeletalDeformation ? part.CurrentGeometry?.Bones : null;
            together[part] = [.. (bones?.Values ?? Enumerable.Empty<Place>()).Prepend(part.Place)
                .Select(static place => (place, TransformData.FromTransformLocal(place)))];
            Put(part.Place, MatrixOf(part.Place) * frame.Move);
            if (exploded.PartDeformation is not SkeletalDeformation deformation || bones is null) continue;
            // Moving a bone also moves those attached to it, so all bones are placed, even those that keep their position.
            foreach (var (bone, place) in bones)
                Put(place, deformation.DeformedBones.TryGetValue(bone, out var bent)
                    ? bent.ToSceneMatrix() * frame.Exploded
                    : bone.Transformation.ToSceneMatrix() * frame.Move);
        }
        // Also switches on the container of all arrows; RefreshArrows sets it back to the chosen
        // visibility.
        arrows.Show(explosion);
        foreach (var inner in explosion.Explosions) Apply(inner, frame);
    }

    private void PutTogether(Explode explosion)
    {
        foreach (var exploded in explosion.ExplodedParts)
            if (parts.TryGetValue(exploded.Part, out var part)) PutTogether(part);
        foreach (var inner in explosion.Explosions) PutTogether(inner);
    }

    private void PutTogether(ScenePart part)
    {
        // Removing the entry makes a second call do nothing, and parts that are not exploded are
        // left untouched.
        if (!together.Remove(part, out var places)) return;
        foreach (var (place, at) in places) at.ApplyToTransformLocal(place);
    }

    /// <summary>Creates the arrows from the original places of the parts to their exploded ones.</summary>
    private void CreateArrows(Explode explosion, Frame around)
    {
        var frame = around.Inside(explosion);
        // The original place of a nested explosion moves with the outer one.
        var home = frame.Rig.Back() * explosion.RigTransformation.ToSceneMatrix() * around.Exploded;
        foreach (var exploded in explosion.ExplodedParts)
        {
            if (!parts.TryGetValue(exploded.Part, out var part) || part.CurrentGeometry is not { } geometry) continue;
            foreach (var arrow in exploded.Arrows)
            {
                // An arrow is placed relative to a bone, so one without a bone in the current
                // geometry is left out.
                if (arrow.Bone is null || !geometry.Bones.TryGetValue(arrow.Bone, out var bone)) continue;
                var at = Matrix4x4.CreateTranslation(arrow.Position.PlovoValue) * MatrixOf(bone);
                // The head is where the part sits when only the outer explosions are applied, the
                // tail where this explosion takes it. For a top-level explosion the head is at the
                // original place.
                var (start, end) = (at * home, at * frame.Move);
                // The explosion is the owner of the line, the key by which Apply shows it and
                // GetLines finds it.
                arrows.AddLine<ArrowConfigureRenderer>(explosion, new ArrowData(
                    ToWorld(start.Translation), ToWorld(end.Translation),
                    ToWorld(Vector3.Transform(arrow.Head.Tangent.PlovoValue, start)),
                    ToWorld(Vector3.Transform(arrow.Tail.Tangent.PlovoValue, end)),
                    arrow.Head.Offset, arrow.Tail.Offset)
                {
                    StartTip = arrow.Head.Tip == Arrow.TipStyle.Pointed, EndTip = arrow.Tail.Tip == Arrow.TipStyle.Pointed,
                    Color = ArrowColors.Of(arrow.ColorId), Size = ArrowData.LINE_WIDTH, Part = exploded.Part, DepthAware = true,
                }, RenderConstants.ARROW_LAYER);
            }
        }
        foreach (var inner in explosion.Explosions) CreateArrows(inner, frame);
    }

    private Vector3 ToWorld(Vector3 point) => root.Place.PointToWorld(point);

    /// <summary>Returns the matrix relative to the root of all bricks, which has the model's coordinates.</summary>
    private Matrix4x4 MatrixOf(Place place) =>
        Matrix4x4.CreateFromQuaternion(place.Rotation) with { Translation = place.Position } * root.Place.ToLocal;

    /// <summary>
    /// The reverse of MatrixOf: takes a matrix relative to the root and sets the place in the
    /// scene. The matrix must not scale, as its rotation is read directly; normalising removes
    /// rounding errors.
    /// </summary>
    private void Put(Place place, Matrix4x4 at)
    {
        place.Rotation = Quaternion.Normalize(root.Place.Rotation * Quaternion.CreateFromRotationMatrix(at));
        place.Position = ToWorld(at.Translation);
    }

    /// <summary>The coordinate system of an explosion before and after it is applied, including all explosions around it.</summary>
    private readonly record struct Frame(Matrix4x4 Rig, Matrix4x4 Exploded)
    {
        public static Frame Outside { get; } = new(Matrix4x4.Identity, Matrix4x4.Identity);

        /// <summary>
        /// Leaves the rig's coordinates and enters those of the exploded state. With the rig at x =
        /// 2 and the exploded transformation at x = 5, both unrotated, a part at x = 3 moves to x =
        /// 6.
        /// </summary>
        public Matrix4x4 Move => Rig.Back() * Exploded;

        /// <summary>
        /// The inner matrix stands on the left, so it acts first and the outer one carries the
        /// result along: a nested shift of 2 inside an outer shift of 5 gives 7.
        /// </summary>
        public Frame Inside(Explode explosion) =>
            new(explosion.RigTransformation.ToSceneMatrix() * Rig, explosion.ExplodedTransformation.ToSceneMatrix() * Exploded);
    }
}
