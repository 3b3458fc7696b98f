/*
 * Shows each set as a model and lets the states change a third of its bricks. Build makes the
 * stage and opens the first set, and the states named after sets replace the model. Most others go
 * through ForEachPart, which works on the bricks that the stage holds at that moment. "As it was"
 * goes over all bricks instead.
 */
using Engine.Objects;
using ModelToolkit.Materials;
using ModelToolkit.Model;
using Kind = InstructionsLibrary.Bricks.SurfaceDescription.Shader;

namespace Gallery.ModelToolkit;

public sealed class ModelsPage : GalleryPage
{
    private const string First = "81201";

    /// <summary>
    /// Static, so the colours go on where they stopped, even on a new page.
    /// </summary>
    private static int color;
    private ModelStage stage = null!;
    private bool isHigh;

    public override string Title => "Every set as a model of real bricks, whole or in parts";
    public override double BestAfter => 1;

    public override IEnumerable<PageState> States =>
    [
        .. ModelStage.Sets.Select(each => new PageState(each, () => stage.Show(each))),
        new("Turn", () => stage.TurnBy(45)),
        new("Look from above", () => stage.Raise(isHigh = !isHigh)),
        new("Ghosts", () => Show(SceneBrickVisibility.Ghosted)),
        new("Silhouettes", () => Show(SceneBrickVisibility.Silhouette)),
        new("Hide", () => Show(SceneBrickVisibility.Hidden)),
        new("Mark", () => ForEachPart((brick, i) => brick.ToggleSelectionMark(true, (i + 1) / 255f))),
        new("Glow", () => ForEachPart((brick, _) => brick.ToggleEmission(true))),
        new("Grey", () => ForEachPart((brick, _) => brick.ToggleGrayscale(true))),
        new("Recolour", Recolour),
        new("As it was", () =>
        {
            foreach (var brick in stage.Bricks)
            {
                brick.RestoreMaterials();
                brick.SetVisibility(SceneBrickVisibility.Visible, force: true);
            }
        }),
    ];

    public override void Build(SceneObject root)
    {
        stage = new(root);
        stage.Show(First);
    }

    private void Show(SceneBrickVisibility visibility) => ForEachPart((brick, _) => brick.SetVisibility(visibility, force: false));

    /// <summary>Changes every third brick, so that the others show the original.</summary>
    private void ForEachPart(Action<SceneBrick, int> change)
    {
        // The second argument counts the changed bricks: bricks 0, 3 and 6 come with 0, 1 and 2.
        // Mark adds 1 before dividing by 255, so the first mark is not 0.
        for (var i = 0; i < stage.Bricks.Count; i += 3) change(stage.Bricks[i], i / 3);
    }

    private void Recolour()
    {
        string[] colors = ["2", "5", "8", "10", "11", "16"];
        // One press makes one material, which the changed bricks share. The seventh press begins
        // with "2" again.
        var material = MaterialFactory.Instance.ConstructPlasticMaterial(colors[color++ % colors.Length], Kind.ShinyPlastic, "", null);
        ForEachPart((brick, _) =>
        {
            // Stickers are left out, since plain plastic would take the place of their picture.
            if (brick.IsStickerBrick) return;
            foreach (var view in brick.Renderers) view.Material = material;
        });
    }
}
