/*
 * Orders models from the generator service, keeps the finished one with its bricks and points a
 * camera at it. Show and ShowText make an order for Place, which drops the model before it and
 * waits for the callback. ShowRest instead puts the bricks together itself from the draft. Both
 * ways end in Take, which sets Model and Bricks and calls Look, so these are ready when whenDone
 * runs. Without a root there is no camera, and Look does nothing.
 */
using Engine.Controls;
using Engine.Maths;
using Engine.Objects;
using Engine.Storage;
using Engine.ThreeD;
using Gallery.RenderingCore;
using ModelToolkit.Drafts;
using ModelToolkit.Generator;
using ModelToolkit.Model;
using ModelToolkit.Providers;
using RenderingCore;

namespace Gallery.ModelToolkit;

/// <summary>Builds models from the packaged bundles and shows them from a corner.</summary>
internal sealed class ModelStage
{
    private readonly ModelGeneratorService service = ModelGeneratorService.CreateInstance(new()
    {
        BootstrapLoadMethod = LoadMethod.STREAMING_ASSETS,
        ModelResourcesLoadMethod = LoadMethod.STREAMING_ASSETS,
    }, null);

    private readonly Camera? camera;
    /// <summary>
    /// Degrees about the upright axis and downwards. They outlast a model, so the next one is seen
    /// from the same side.
    /// </summary>
    private float turned = 225, raised = 30;

    /// <param name="root">Shows the models; without one they are only built.</param>
    public ModelStage(SceneObject? root)
    {
        if (root is null) return;
        camera = new SceneObject("Camera").Add<Camera>(camera =>
        {
            camera.Target = new((int)root.Rect.Width, (int)root.Rect.Height);
            camera.FieldOfView = 16;
        });
        camera.Own(camera.Target!);
        SampleCamera.AddTo(camera);
        // Current is shared by the whole program, so the stage that sets it last decides how
        // cameras are drawn.
        Pipeline.Current = camera.Own(new ZekoRenderPipelineAsset().CreatePipeline());
        root.Put<TexturePicture>("Picture", shown => shown.Texture = camera.Target).Rect.Fill();
    }

    public SceneObject? Model { get; private set; }
    public IReadOnlyList<SceneBrick> Bricks { get; private set; } = [];

    /// <summary>The numbers of all sets that have a model.</summary>
    public static IReadOnlyList<string> Sets { get; } =
        [.. Directory.GetDirectories(Path.Combine(Folders.Packaged, "sets")).Select(Path.GetFileName)
            .Where(set => File.Exists(FileOf(set!))).Order(StringComparer.Ordinal)!];

    public static string FileOf(string set) => Path.Combine(Folders.Packaged, "sets", set, set + "_model.xml");

    public void Show(string set, Action? whenDone = null) => Place(OrderFor(set, FileOf(set)), whenDone);

    /// <summary>Shows a model of these bricks, which are given as in a model's file.</summary>
    public void ShowText(string bricks, Action? whenDone = null) =>
        Place(new() { Qbxf = $"""<QBXF versionMajor="9" versionMinor="0"><Bricks>{bricks}</Bricks></QBXF>""" }, whenDone);

    /// <summary>Shows as much of a model as can be built without its missing bundles, and reports which are missing.</summary>
    public void ShowRest(string set, string file, Action<IEnumerable<string>> whenDone)
    {
        var order = OrderFor(set, file);
        order.Method = LoadMethod.FILESYSTEM;
        // A missing bundle must not end the order, or there would be no draft to build the rest
        // from.
        order.InterruptModelOnFail = false;
        ModelDraft? draft = null;
        // Kept for the callback below, which ignores its own arguments and needs the draft to have
        // come first.
        order.FinishedDraftCallback = made => draft = made;
        order.FinishedModelCallback = (_, _) =>
        {
            var model = new SceneObject("Rest");
            // Entries without a draft of the brick are passed over, so the model can have fewer
            // bricks than the map.
            foreach (var (brick, ofBrick) in draft!.BricksMap)
                if (ofBrick is not null)
                    SceneBrickFactory.CreateBrick(ofBrick, brick, model, brick.PersistentId!, null, true, false, false);
            Take(model);
            whenDone(draft.FailedAssets.Where(asset => asset.Args.ID != "")
                .Select(asset => $"{asset.GetHumanifiedName()} {asset.Args.ID}"));
        };
        service.PlaceModelOrder(order);
    }

    public void TurnBy(float degrees)
    {
        // The angle may pass 360: 225 and four turns of 45 make 405, which looks the same as 45.
        turned += degrees;
        Look();
    }

    public void Raise(bool isHigh)
    {
        raised = isHigh ? 60 : 30;
        Look();
    }

    private static ModelGeneratorService.ModelOrder OrderFor(string set, string file) =>
        new() { Url = file, Method = LoadMethod.STREAMING_ASSETS, SkuId = set, VxId = set + "M" };

    private void Place(ModelGeneratorService.ModelOrder order, Action? whenDone)
    {
        // The old model goes before the new one is ordered. Model and Bricks are emptied with it,
        // so that no one meets destroyed bricks while the order runs.
        Model?.ZEKODestroy(unloadAssets: true, destroyAll: true);
        (Model, Bricks) = (null, []);
        order.FinishedModelCallback = (model, code) =>
        {
            // A model that could not be built becomes an exception with the service's code, and
            // whenDone does not run.
            Take(model ?? throw new InvalidOperationException($"The model could not be built: {code}"));
            whenDone?.Invoke();
        };
        service.PlaceModelOrder(order);
    }

    private void Take(SceneObject model)
    {
        (Model, Bricks) = (model, model.AllBelow<SceneBrick>());
        Look();
    }

    private void Look()
    {
        if (camera is null) return;
        camera.Place.LocalAngles = new(raised, turned, 0);
        var bounds = BoundsUtils.GetBounds(Bricks, BoundsUtils.BoundType.MeshBounds);
        // The distance at which a sphere around the bounds just fits the field of view: a radius
        // of 5 at 16 degrees gives 5 / sin 8°, about 36. Near and far are then 18 and 72, and the
        // sphere reaches from 31 to 41, well between them.
        var distance = bounds.HalfSize.Length() / MathF.Sin(camera.FieldOfView / 2 * Turn.ToRadians);
        (camera.Near, camera.Far) = (distance / 2, distance * 2);
        // Steps back from the centre against the view, so the angles must be set first: Forward
        // follows from them.
        camera.Place.Position = bounds.Center - camera.Place.Forward * distance;
    }
}
