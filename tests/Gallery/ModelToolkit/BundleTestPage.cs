/*
 * Shows one asset bundle at a time in a small 3D scene with its own camera, light and quad. Build
 * makes these lasting parts and opens the first state. The three states for bundle kinds go
 * through Show, which copies a packaged sample into the test folder and replaces the test object.
 * The remaining states and the gizmo text work on the object that is current, through the shared
 * scene and helper fields.
 */
using System.Numerics;
using Engine;
using Engine.Controls;
using Engine.Maths;
using Engine.Objects;
using Engine.Storage;
using Engine.ThreeD;
using InstructionsPlatform.DeveloperTools;
using ModelToolkit.Testing;

namespace Gallery.ModelToolkit;

/// <summary>A test scene that shows the bundles of the user's test folder, which gets a sample of each kind.</summary>
public sealed class BundleTestPage : GalleryPage
{
    private SceneObject scene = null!;
    private TransformHelper helper = null!;
    private MeshView quad = null!;

    public override string Title => "A test scene for single bundles, with the place of what it shows";

    public override IEnumerable<PageState> States =>
    [
        new("Brick", () => Show(AssetBundleType.BrickGeometry, "BrickGeometryAsset")),
        new("Prints", () => Show(AssetBundleType.DecorationBrief, "DecorationAsset")),
        new("Stickers", () => Show(AssetBundleType.StickerSheet, "StickerSheetAsset")),
        new("Brick of the content service", () => scene.FindBelow<AssetBundleTest>()!.DownloadWebBrick()),
        new("Turn", () =>
        {
            // The order matters: the values are refreshed, 45 degrees are added about Y, and the
            // sum is set last.
            helper.RefreshValues();
            helper.LocalEulerAngles += new Vector3(0, 45, 0);
            helper.SetLocalEulerAngles();
        }),
    ];

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(static ground => (ground.Tint, ground.LowerColor) = (Color.Hex("A6D5F2"), Color.Hex("DCF0FB")));
        new SceneObject("Tester").Add<Tester>().Setup(null);
        var (width, height) = ((int)root.Rect.Width, (int)root.Rect.Height);
        var camera = new SceneObject("Camera").Add<Camera>(camera =>
        {
            camera.Target = new(width, height);
            camera.Background = Color.Hex("DCF0FB");
            camera.FieldOfView = 30;
        });
        camera.Own(camera.Target!);
        camera.Place.Position = new(2, 7, -15);
        camera.Place.LookAt(new(2, 2.8f, 0));
        new SceneObject("Sun").Add<Light>(static light => light.Intensity = 0.5f).Place.LocalAngles = new(50, -30, 0);
        root.Put<TexturePicture>("Picture", shown => shown.Texture = camera.Target).Rect.Fill();
        quad = new SceneObject("DecoQuad").Add<MeshView>(static view =>
            (view.Mesh, view.Material) = (Shapes.Box(new(1.8f, 1.8f, 0.01f)), new(PlainShaders.Unlit)));
        quad.Place.Position = new(4, 1, 0);
        GizmoDrawer.Subscribe(tools =>
        {
            // The lambda reads the helper field when it runs, so it follows each new test object
            // and draws nothing while there is none.
            if (!helper.Exists()) return;
            helper.RefreshValues();
            tools.Tint = Color.Black;
            tools.Area(new(24, 24, 500, 60));
            tools.Label($"Position {helper.WorldPosition}");
            tools.Label($"Angles {helper.WorldEulerAngles}");
            tools.End();
        });
        // Comes last, because Show hands the quad made above to the test.
        States.First().Show();
    }

    private void Show(AssetBundleType type, string kind)
    {
        // At the first call the field is still null, so there is nothing to destroy yet.
        if (scene.Exists()) scene.DestroyNow();
        // Sorting makes the choice independent of the order in which the file system lists the
        // files. First throws when the folder holds no bundle.
        var sample = Directory.GetFiles(Path.Combine(Folders.Packaged, "AssetBundles", kind, "android"), "*.assetbundle").Order().First();
        var name = Path.GetFileName(sample);
        SafeFile.Write(Path.Combine(AssetBundleTest.Folder, name), File.ReadAllBytes(sample));
        scene = new("Test");
        helper = scene.Add<TransformHelper>();
        scene.Add<AssetBundleTest>(test =>
        {
            test.BundleType = type;
            test.AssetBundleName = name;
            // The ID is the name up to the first underscore: 1234_5.assetbundle gives 1234. A name
            // without an underscore is taken whole, with its ending.
            test.AssetBundleID = name.Split('_')[0];
            test.DecoQuad = quad;
        });
    }
}
