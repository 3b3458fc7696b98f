using Engine.Maths;
using Engine.Objects;

namespace Gallery.ModelToolkit;

public sealed class ModelsPage : GalleryPage
{
    private ModelStage stage = null!;
    private int set;
    private float turned;

    public override string Title => "Every set as a model of real bricks";

    public override IEnumerable<PageState> States =>
    [
        new("Next set", () => stage.Show(ModelStage.Sets[++set % ModelStage.Sets.Count])),
        new("Turn", () => stage.Look(turned += 45)),
    ];

    public override void Build(SceneObject root)
    {
        (stage, set, turned) = (new(root), 3, 45);
        stage.Show(ModelStage.Sets[set]);
    }
}
