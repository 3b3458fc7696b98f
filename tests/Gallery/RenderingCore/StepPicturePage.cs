using System.Numerics;
using Engine.Maths;
using Engine.Objects;
using Engine.Storage;
using Engine.ThreeD;
using Gallery.ModelToolkit;
using ModelToolkit.Model;
using Newtonsoft.Json.Linq;
using RenderingCore;
using RenderingCore.Cameras;

namespace Gallery.RenderingCore;

/// <summary>A set's step as it is seen while building.</summary>
public sealed class StepPicturePage : GalleryPage
{
    private const string Set = "81201";
    private const int First = 22;

    private static readonly string[][] steps =
        [.. JObject.Parse(File.ReadAllText(Path.Combine(Folders.Packaged, "sets", Set, Set + "M_1.json")))["buildingInstructions"]![0]!["paths"]![0]!["steps"]!
            .Select(step => step["brickAnimationData"]!.Select(brick => (string)brick["BrickId"]!).ToArray())];

    private ModelStage stage = null!;
    private StepCamera camera = null!;
    private int at;

    public override string Title => "A building step with all that its picture consists of";
    public override double BestAfter => 1;

    public override IEnumerable<PageState> States =>
    [
        new("Next step", () => ShowStep(at + 1)),
        new("Step before", () => ShowStep(at - 1)),
        new("Steps to come", () => Show(brick => brick.IsHidden, SceneBrickVisibility.Ghosted)),
        new("As silhouettes", () => Show(brick => brick.IsHidden || brick.IsGhosted, SceneBrickVisibility.Silhouette)),
        new("Turn", () => Look(45)),
        new("Blur", () => camera.EnableFinalBlur = !camera.EnableFinalBlur),
    ];

    public override void Build(SceneObject root)
    {
        stage = new(null);
        camera = StepCamera.New();
        camera.LocalCamera.FieldOfView = 2 * MathF.Atan(MathF.Tan(25.36f / 2 * Turn.ToRadians) * 800 / 1280) / Turn.ToRadians;
        camera.Place.LocalAngles = new(30, 225, 0);
        stage.Show(Set, () => ShowStep(First));
    }

    private void ShowStep(int number)
    {
        at = Math.Clamp(number, 0, steps.Length - 1);
        var mark = 0;
        foreach (var brick in stage.Bricks)
        {
            var step = Array.FindIndex(steps, step => step.Contains(brick.Brick.PersistentId));
            brick.RestoreMaterials();
            brick.SetVisibility(step >= 0 && step <= at ? SceneBrickVisibility.Visible : SceneBrickVisibility.Hidden, force: true);
            if (step == at) brick.ToggleSelectionMark(true, ++mark / (steps[at].Length + 1f));
        }
        Look(0);
    }

    private void Show(Predicate<SceneBrick> which, SceneBrickVisibility how)
    {
        foreach (var brick in stage.Bricks)
            if (which(brick)) brick.SetVisibility(how, force: false);
        camera.Changed();
    }

    private void Look(float turn)
    {
        var place = camera.Place;
        place.LocalAngles = new(30, place.LocalAngles.Y + turn, 0);
        place.Position = new Vector3(0, 2.3f, 0) - place.Forward * 42.3f;
        (camera.LocalCamera.Near, camera.LocalCamera.Far) = (21, 85);
        camera.Changed();
    }
}
