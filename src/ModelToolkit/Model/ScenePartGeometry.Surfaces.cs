/*
 * Gives a part its colours and its shared knobs and tubes. PopulateCommonParts replaces the marked
 * places in each common group with one joined mesh, kept in MaterialFactory for other parts of the
 * same shape. SetMaterials then makes plastic for the shell, those groups and the coloured
 * surfaces. It has to come second, because ApplyCommonPartsMaterial needs the view that
 * PopulateCommonParts adds and the _bulmoElement that it sets. The first surface of the part
 * colours shell and common groups, and surface i the coloured surface numbered i.
 */
using System.Globalization;
using System.Numerics;
using Engine;
using Engine.Objects;
using Engine.Pictures;
using Engine.ThreeD;
using Foundation.Logging;
using InstructionsLibrary.Bricks;
using ModelToolkit.Assets;
using ModelToolkit.Materials;
using ModelToolkit.Providers;
using ModelToolkit.Settings;
using ModelToolkit.Utilities;
using Kind = InstructionsLibrary.Bricks.SurfaceDescription.Shader;

namespace ModelToolkit.Model;

// The surfaces in their colours, and the knobs and tubes that many parts share.
public sealed partial class ScenePartGeometry
{
    /// <summary>
    /// Ends the names of see-through common parts, both as assets and in the keys of joined meshes.
    /// </summary>
    private const string Seethrough = "_T";

    /// <summary>The knobs and tubes belong to the line of large bricks.</summary>
    private bool _bulmoElement;

    /// <summary>Puts one mesh with all knobs in place of their marked places; all parts of the same shape show the same mesh.</summary>
    private void PopulateCommonParts(bool isTransparent, string shape)
    {
        foreach (var group in Object.Children)
        {
            if (!Constants.COMMON_PARTS_NAMES.Contains(group.Name)) continue;
            var places = new List<SceneObject>();
            CollectActive(group, places);
            // Judged by the last active place, or by the group if it has none. Each group
            // overwrites the field, so the last one's answer is what ApplyCommonPartsMaterial
            // sees.
            _bulmoElement = (places.Count > 0 ? places[^1] : group).Name.StartsWith("d", StringComparison.OrdinalIgnoreCase);
            var ending = isTransparent && !_bulmoElement ? Seethrough : "";
            var meshes = MaterialFactory.Instance.commonCombinedMeshes;
            var key = $"{shape}_{group.Name}{ending}";
            // A kept mesh may have been destroyed meanwhile; then it is joined again under the
            // same key. Shape 77 and group G with the ending "_T" give "77_G_T".
            if (!meshes.TryGetValue(key, out var mesh) || !mesh.Exists())
                meshes[key] = mesh = CombineCommonPartsMeshes(group, places, ending, key);
            // Only now may the places go, since joining reads their positions. They go as well
            // when the mesh was already there.
            foreach (var place in group.Children) place.DestroyNow();
            group.Add<MeshView>(view => (view.Mesh, view.CastsShadows) = (mesh, false)); // too small to miss their shadows
        }
    }

    private Mesh CombineCommonPartsMeshes(SceneObject group, List<SceneObject> places, string ending, string key)
    {
        var pieces = new List<(Mesh, Matrix4x4)>();
        foreach (var place in places)
        {
            // Cuts off what follows the last underscore: "a_b_3" becomes "a_b". A name without
            // one, or with its only one in front, stays whole.
            var name = place.Name.LastIndexOf('_') is > 0 and var end ? place.Name[..end] : place.Name;
            if (AssetCache.GetAddResource<SceneObject>(AssetCache.COMMON_PARTS_PATH + name + ending) is not { } common)
            {
                Report($"Can't find common part '{name}{ending}' of '{Object.Name}'");
                continue;
            }
            // Relative to the group, so that the mesh serves every copy of the part, wherever it stands.
            var toWorld = Matrix4x4.CreateFromQuaternion(place.Place.Rotation) with { Translation = place.Place.Position };
            // Read from left to right: takes away the asset's own placement, puts its scale back,
            // moves it to the marked place and then into the group's space. Unturned and unscaled,
            // a piece at the asset's origin with the place at x = 2 and the group at x = 0.5 lands
            // at 1.5.
            var toGroup = common.Place.ToLocal * Matrix4x4.CreateScale(common.Place.LocalScale) * toWorld * group.Place.ToLocal;
            foreach (var view in common.AllBelow<MeshView>(Inactive.Include))
                if (view.Mesh is { } mesh) pieces.Add((mesh, view.Place.ToWorld * toGroup));
        }
        return Mesh.Join(key, pieces);
    }

    private void SetMaterials(BrickGeometryAsset? asset, bool isFoilBrick)
    {
        var name = Object.Name;
        // Without any surface there is no colour to start from, so the whole part is left as it
        // is.
        if (PartRef.Surfaces is not { Count: > 0 } surfaces)
        {
            Report($"No materials found on brick '{name}'");
            return;
        }
        var tag = $"{name}_{PartRef.Shape.Revision}";
        var shell = ViewOf(Shell);
        if (shell is null) Report($"Can't find Shell transform on part '{name}'");
        else
        {
            if (shell.Materials.Length > 1) ZEKOLogger.LogInfo(LogName, $"Part '{name}' has more than 1 submesh");
            Utils.ProcessMesh(shell, Constants.MAX_RADIUS);
            // All submeshes get the one material, so a shell with several is logged but still
            // coloured throughout.
            SetAll(shell, Plastic(surfaces[0], tag + Constants.MP_SHELL, asset?.ShellNormalMap));
            // For foil, ApplyFoilPartFix switches the shell on or off by its alpha instead.
            if (!isFoilBrick) HandleTransparentPart(shell, isSticker: false);
        }
        foreach (var group in Object.Children)
            if (Constants.COMMON_PARTS_NAMES.Contains(group.Name)) ApplyCommonPartsMaterial(group, surfaces[0]);

        // What the instructions give no colour is white.
        var count = Object.Child(ColourSurfaces)?.ChildCount ?? 0;
        // Starts at 1 because surface 0 is the shell. Two surfaces and three coloured children
        // give a limit of 4: child 1 takes surfaces[1], and 2 and 3 become white.
        for (var i = 1; i < Math.Max(surfaces.Count, count + 1); i++)
        {
            if (ViewOf(ColourSurfaces + ColourSurface + i.ToString(CultureInfo.InvariantCulture)) is not { } view) continue;
            var material = Plastic(i < surfaces.Count ? surfaces[i] : new(1, Kind.ShinyPlastic), $"{tag}{Constants.MP_SURFACE}{i}",
                asset?.ShellNormalMap);
            MaterialFactory.DrawAfterShells(material);
            SetAll(view, material);
            if (material.GetMainColor().A < Opaque) HandleTransparentPart(view, isSticker: false);
        }
    }

    private void ApplyCommonPartsMaterial(SceneObject group, SurfaceDescription surface)
    {
        if (group.Get<MeshView>() is not { } view) return;
        // The first of the common names stands for the knobs; any other group is treated as tubes
        // and pins.
        var (tag, normals) = group.Name == Constants.COMMON_PARTS_NAMES[0]
            ? (Constants.MP_KNOBS, "Knobs_N_L")
            : (Constants.MP_TUBES_PINS, "TubesPins_N_L");
        var normalMap = BrickGeometryAsset.IgnoreNormalMaps ? null
            : AssetCache.GetAddResource<Texture>(AssetCache.NORMAL_MAPS_PATH + (_bulmoElement ? "Bulmo_CP_N_L" : normals));
        var material = Plastic(surface, tag, normalMap);
        material.Set(Constants.SHADER_SPEC_SELECTOR, 1);
        material.Set(Constants.SHADER_BUMP_FACTOR, 1);
        Utils.ProcessMesh(view, Constants.MAX_RADIUS);
        SetAll(view, material);
        HandleTransparentPart(view, isSticker: false);
    }

    /// <summary>
    /// Lists a parent before its children. An inactive object is left out with everything below it,
    /// even children that are active themselves.
    /// </summary>
    private static void CollectActive(SceneObject parent, List<SceneObject> found)
    {
        foreach (var child in parent.Children)
        {
            if (!child.Active) continue;
            found.Add(child);
            CollectActive(child, found);
        }
    }

    /// <summary>
    /// For the colours listed here the metal kind overrides the surface's own: colour 297 is always
    /// WarmMetal, whatever its ShaderId. Other colours keep theirs.
    /// </summary>
    private static Material Plastic(SurfaceDescription surface, string tag, Texture? normalMap) =>
        MaterialFactory.Instance.ConstructPlasticMaterial(
            surface.ColorId.ToString(CultureInfo.InvariantCulture), surface.ColorId switch
            {
                297 or 315 or 316 or 346 => Kind.WarmMetal,
                335 or 336 or 344 => Kind.InkMetal,
                _ => surface.ShaderId,
            }, tag, normalMap);

    private static void SetAll(MeshView view, Material material)
    {
        for (var slot = 0; slot < view.Materials.Length; slot++) view.SetMaterial(slot, material);
    }
}
