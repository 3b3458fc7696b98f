/*
 * Prepares what views show when the model is taken apart: bent part shapes, arrows and click
 * connections. AddVariantGeometries needs the bricks from CreateBricks, and its failure ends the
 * build. CreateContext joins the timeline data with the managers that show it, and
 * AddClickIconData then reads the arrow lines from that context's ExplosionsManager to pair
 * bricks. The pairing searches the ActiveBricks of views, so ComputeBricksVisibility has to run
 * before it.
 */
using System.Globalization;
using InstructionsLibrary.Instructions;
using InstructionsPlatform.Arrows;
using InstructionsPlatform.Bricks;
using InstructionsPlatform.Steps;
using ModelToolkit.Model;
using ModelToolkit.Queries;

namespace InstructionsPlatform.Timeline;

internal sealed partial class TimelineDataBuilder
{
    // Designs that click together and hold the connected parts at an angle.
    private static readonly HashSet<int> femaleClickElements = [220202], maleClickElements = [220203];

    /// <summary>Adds the shapes of parts that bend while they are exploded. Returns false if one of them cannot be created.</summary>
    public bool AddVariantGeometries()
    {
        var owners = TimelineData.SceneBricksList.SelectMany(static brick => brick.Parts.Select(part => (brick, part)))
            .ToDictionary(static one => one.part.PartRef);
        // Views can share an explosion; Distinct keeps its shapes from being added twice.
        var explosions = TimelineData.Steps.SelectMany(static step => step.AllMainViews)
            .Concat(AllSubBuilds.SelectMany(static subBuild => subBuild.StartImageViewInfos))
            .SelectMany(static view => view.Explosions).Distinct();
        return explosions.All(Add);

        bool Add(Explode explosion)
        {
            foreach (var exploded in explosion.ExplodedParts)
            {
                // Parts without a variant, or that belong to no brick of this timeline, are
                // skipped and do not count as a failure.
                if (exploded.Variant is not { } variant || !owners.TryGetValue(exploded.Part, out var owner)) continue;
                var (brick, part) = owner;
                if (!part.AddVariantGeometry(brick.Draft, configuration.SubBuildDraft.ExplosionDraft, explosion,
                    variant.Id.ToString(CultureInfo.InvariantCulture))) return false;
                if (part.VariantGeometries[explosion] is { } geometry)
                {
                    brick.Renderers.AddRange(geometry.Renderers);
                    brick.TransparentRenderers.AddRange(geometry.TransparentRenderers);
                }
                // CreateBricks hid the brick before these renderers joined its lists, so the same
                // state is forced on it again.
                VisibilityManager.SetVisibility(brick, SceneBrickVisibility.Hidden, force: true);
            }
            // Explosions can be nested. An empty list gives true, which ends the recursion.
            return explosion.Explosions.TrueForAll(Add);
        }
    }

    public TimelineContext CreateContext()
    {
        var root = TimelineData.BricksRoot!;
        var withArrows = TimelineData.Steps.SelectMany(static step => step.AllMainViews.Concat(step.RealSizeViews))
            .SelectMany(static view => view.Explosions).Where(ExplodeExtension.HasArrows);
        // The context and the camera processor get this same manager, so both work with one set of
        // explosions.
        var explosions = new ExplosionsManager(root, TimelineData.Parts, withArrows);
        return new(TimelineData, explosions, new(root), new(root),
            new(explosions, configuration.IsOldVersion, configuration.CameraProcessorPadding,
                configuration.HasPreferredFitting)
            { ShowsWholeBoxes = configuration.SimulateRangeFittings });
    }

    /// <summary>Finds the bricks that click together in steps with such a connection: their arrows point at each other.</summary>
    public void AddClickIconData(IExplosionsManager explosions)
    {
        foreach (var step in TimelineData.Steps.Where(static step => step.HasClickIcon))
            foreach (var explosion in step.MainView.Explosions.Where(ExplodeExtension.HasArrows))
                foreach (var exploded in explosion.ExplodedParts)
                    if (FindClickConnection(step, explosions.GetLines(explosion), exploded) is { } connection)
                        step.ClickConnections.Add(connection);
    }

    private static ClickConnection? FindClickConnection(QbxfStep step, IReadOnlyList<BaseConfigureRenderer> lines, ExplodedPart exploded)
    {
        // Only the first arrow counts; a part without arrows, or whose first arrow has no bone,
        // gives no connection.
        if (exploded.Arrows is not [{ Bone: { } bone }, ..]) return null;
        var first = step.MainView.ActiveBricks.Find(brick => brick.Parts.Exists(part => part.PartRef.Bones.Contains(bone)));
        var arrow = lines.OfType<ArrowConfigureRenderer>().FirstOrDefault(line => line.GetExplodedPart() == exploded.Part);
        if (first is null || arrow is null) return null;
        // Picks the opposite half: 220202 looks for 220203 and the reverse. Another design gets an
        // empty set, so MinBy returns null and there is no connection.
        var others = maleClickElements.Contains(first.Brick.Design.Id) ? femaleClickElements
            : femaleClickElements.Contains(first.Brick.Design.Id) ? maleClickElements
            : [];
        // Of several matching bricks, the one nearest to the arrow's tip wins; squared distances
        // give the same order without a root.
        var second = step.CurrentView.ActiveBricks.Where(brick => others.Contains(brick.Brick.Design.Id))
            .MinBy(brick => (brick.Place.Position - arrow.HeadTip).LengthSquared());
        return second is null ? null : new(first, second);
    }
}
