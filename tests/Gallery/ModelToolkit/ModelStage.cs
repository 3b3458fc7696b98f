using System.Globalization;
using System.Numerics;
using Engine.Controls;
using Engine.Maths;
using Engine.Objects;
using Engine.Storage;
using Engine.ThreeD;
using ModelToolkit.Generator;
using ModelToolkit.Model;
using ModelToolkit.Providers;
using ModelToolkit.Rendering;
using ModelToolkit.Utilities;

namespace Gallery.ModelToolkit;

/// <summary>Builds sets out of the packaged bundles, and looks at them from a corner.</summary>
internal sealed class ModelStage
{
    private readonly ModelGeneratorService service = ModelGeneratorService.CreateInstance(new()
    {
        BootstrapLoadMethod = LoadMethod.STREAMING_ASSETS,
        ModelResourcesLoadMethod = LoadMethod.STREAMING_ASSETS,
    }, null);

    private float turned = 225, raised = 30;

    public ModelStage(SceneObject root)
    {
        var ground = new SceneObject("Ground", root);
        ground.Rect.Fill();
        ground.Add<Shape>(shape => (shape.Tint, shape.LowerColor) = (Color.Hex("DAECFB"), Color.Hex("F3FAFE")));
        Camera = new SceneObject("Camera").Add<Camera>(camera =>
        {
            camera.Target = new((int)root.Rect.Width, (int)root.Rect.Height);
            camera.Background = Color.Clear;
            camera.FieldOfView = 16;
            camera.Mask = ~(1 << RenderConstants.INVISIBLE_LAYER | 1 << Layers.Ui);
        });
        Camera.Own(Camera.Target!);
        var pipeline = Camera.Own(new ModelPipeline());
        Pipeline.Current = pipeline;
        var picture = new SceneObject("Picture", root);
        picture.Rect.Fill();
        picture.Add<TexturePicture>(shown => shown.Texture = Camera.Target);
    }

    public Camera Camera { get; }
    public SceneObject? Model { get; private set; }
    public IReadOnlyList<SceneBrick> Bricks { get; private set; } = [];

    /// <summary>The numbers of all sets that have a model.</summary>
    public static IReadOnlyList<string> Sets { get; } =
        [.. Directory.GetDirectories(Path.Combine(Folders.Packaged, "sets")).Select(Path.GetFileName).Where(set => File.Exists(FileOf(set!))).Order(StringComparer.Ordinal)!];

    public void Show(string set, Action? whenDone = null)
    {
        Model?.ZEKODestroy(unloadAssets: true, destroyAll: true);
        (Model, Bricks) = (null, []);
        service.PlaceModelOrder(new()
        {
            Url = FileOf(set),
            Method = LoadMethod.STREAMING_ASSETS,
            SkuId = set,
            VxId = set + "M",
            FinishedModelCallback = (model, code) =>
            {
                if (model is null) throw new InvalidOperationException(string.Create(CultureInfo.InvariantCulture, $"{set} could not be built: {code}"));
                (Model, Bricks) = (model, model.AllBelow<SceneBrick>());
                Look();
                whenDone?.Invoke();
            },
        });
    }

    public void TurnBy(float degrees)
    {
        turned += degrees;
        Look();
    }

    public void Raise(bool isHigh)
    {
        raised = isHigh ? 60 : 30;
        Look();
    }

    private void Look()
    {
        Camera.Place.LocalAngles = new(raised, turned, 0);
        var bounds = BoundsUtils.GetBounds(Bricks, BoundsUtils.BoundType.MeshBounds);
        var distance = bounds.HalfSize.Length() / MathF.Sin(Camera.FieldOfView / 2 * Turn.ToRadians);
        (Camera.Near, Camera.Far) = (distance / 2, distance * 2);
        Camera.Place.Position = bounds.Center - Camera.Place.Forward * distance;
    }

    private static string FileOf(string set) => Path.Combine(Folders.Packaged, "sets", set, set + "_model.xml");
}
