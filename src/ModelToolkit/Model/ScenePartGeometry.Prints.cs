/*
 * Puts pictures on a part. SetDecorations blanks and hides the print surfaces, then finds a
 * picture for each decoration in the asset of the brick's decoration brief and hands it to Paint
 * or Print, depending on the surface name. Both change materials through Exchange, which keeps the
 * reference counts right. Faults go to GoesOnAfter, whose answer decides whether the remaining
 * decorations are tried. Stickers take their own way through SetupSticker, with the picture on the
 * shell.
 */
using System.Globalization;
using Engine.Pictures;
using Engine.ThreeD;
using Foundation.Logging;
using ModelToolkit.Assets;
using ModelToolkit.Drafts;
using ModelToolkit.Materials;

namespace ModelToolkit.Model;

// What is printed on the part: small pictures on surfaces of their own, or paint all over it.
public sealed partial class ScenePartGeometry
{
    /// <summary>Whether a print covers the whole part.</summary>
    internal static bool IsPaint(string surfaceName) => surfaceName.Contains("paint", StringComparison.OrdinalIgnoreCase);

    /// <summary>Covers the shell and all coloured surfaces. False without a shell.</summary>
    internal bool Paint(Texture picture, string? revision)
    {
        var shell = ViewOf(Shell);
        // A missing shell is skipped like a view without material, so the coloured surfaces are
        // painted even when the result is false. The name of the present material goes into the
        // new one, so this must run after the colours are set.
        foreach (var view in (IEnumerable<MeshView?>)[shell, .. (Object.Child(ColourSurfaces)?.AllBelow<MeshView>() ?? [])])
            if (view?.Material is { } below)
                Exchange(view, MaterialFactory.Instance.ConstructPaintMaterial(below.CleanName(), revision, picture));
        return shell is not null;
    }

    /// <summary>Shows the picture on one of the surfaces for prints. False if there is no such surface.</summary>
    internal bool Print(string surfaceName, Texture picture, string? revision)
    {
        if (ViewOf($"{PrintSurfaces}/{surfaceName}") is not { } view) return false;
        Exchange(view, MaterialFactory.Instance.ConstructDecorationMaterial(picture, revision, isSticker: false));
        // SetDecorations has switched the surface off before; without this the print would stay
        // hidden.
        view.Object.Active = true;
        return true;
    }

    /// <summary>
    /// True if the part has nothing to print, if all went well, or if the checker collects the
    /// faults.
    /// </summary>
    private bool SetDecorations(BrickDraft brickDraft)
    {
        var surfaces = Object.Child(PrintSurfaces);
        foreach (var surface in surfaces?.Children ?? default)
        {
            // Starts each surface without a picture and switched off, so that those for which no
            // decoration follows show nothing.
            if (surface.Get<MeshView>() is { } view)
                view.Material = MaterialFactory.Instance.ConstructDecorationMaterial(null, "", isSticker: false);
            surface.Active = false;
        }
        var brief = brickDraft.Brick.DecorationBrief;
        if (PartRef.Decorations.Count == 0 || brief.Id == 0) return true;

        var id = brief.Id.ToString(CultureInfo.InvariantCulture);
        var prints = brickDraft.GetBundleAssetWithID(id) as CompoundDecorationAsset;
        foreach (var decoration in PartRef.Decorations)
        {
            string problem;
            // If the asset is missing or of another type, prints is null and each decoration ends
            // up here.
            if (prints?.GetAtomicDecoration(decoration.Name) is not { } picture)
                problem = $"Cannot find decoration '{decoration.Name}' in an asset bundle with a decoration brief ID '{id}'";
            else if (IsPaint(decoration.SurfaceName))
            {
                // Nothing is printed over paint.
                return Paint(picture, decoration.Revision)
                    || GoesOnAfter($"Couldn't find the 'Shell' node on a brick with ID '{Object.Name}'");
            }
            else
            {
                // The decoration's revision only decides whether the brief's is used. With "B" on
                // the decoration and "C" on the brief the print gets "C"; with none on the
                // decoration, or an empty one on the brief, it gets the part revision.
                var revision = decoration.Revision is "" or null ? "" : brief.Revision;
                if (Print(decoration.SurfaceName, picture, string.IsNullOrEmpty(revision) ? MaterialFactory.partRevision ?? "" : revision))
                    continue;
                problem = surfaces is not null
                    ? $"Cannot find decoration surface '{decoration.SurfaceName}' on a brick with ID '{Object.Name}'"
                    : $"Decoration Description found with surface '{decoration.SurfaceName}' on a brick with ID '{Object.Name}' "
                        + "but could neither apply it as a paint map nor could apply in on a decoration surface";
            }
            // Without a checker the first fault ends the loop, and later decorations are not
            // printed.
            if (!GoesOnAfter(problem)) return false;
        }
        return true;
    }

    /// <summary>A wrong print fails the part, unless the <see cref="ContentChecker"/> collects such faults.</summary>
    private static bool GoesOnAfter(string problem)
    {
        ContentChecker?.RecordError(ContentErrorType.Inconsistency, problem);
        ZEKOLogger.LogPopupAndWarningMessage(LogName, problem);
        return ContentChecker is not null;
    }

    private void SetupSticker(BrickDraft brickDraft)
    {
        var decoration = PartRef.Sticker.Decoration;
        if (ViewOf(Shell) is not { } shell)
        {
            Report($"Can't find Shell transform on sticker '{Object.Name}'");
            return;
        }
        // Looked up by the decoration's own name, not through the brief. If it is not found, the
        // shell still gets a sticker material, without a picture.
        var picture = (brickDraft.GetBundleAssetWithID(decoration.Name) as DecorationAsset)?.Decoration;
        shell.Material = MaterialFactory.Instance.ConstructDecorationMaterial(picture, decoration.Revision, isSticker: true);
    }

    /// <summary>Shows another shared material. The views that show each material are counted.</summary>
    private static void Exchange(MeshView view, Material material)
    {
        // Must come before the assignment, since the count goes by the name of the material that
        // is being replaced.
        if (view.Material is { } old) MaterialReferenceCounter.Decrement(old.CleanName());
        view.Material = material;
    }
}
