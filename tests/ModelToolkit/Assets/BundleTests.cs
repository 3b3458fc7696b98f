using System.IO.Compression;
using System.Numerics;
using System.Text;
using Engine.Content;
using Engine.Objects;
using Engine.Storage;
using Engine.ThreeD;
using ModelToolkit.Assets;
using ModelToolkit.Model;
using ModelToolkit.Ostrel;
using ModelToolkit.Providers;
using ModelToolkit.Settings;
using ModelToolkit.Storage;

namespace ModelToolkit.Tests.Assets;

public sealed class BundleTests : ContentTest
{
    private readonly AssetProvider provider;
    private readonly BundleManifest manifest = new();

    public BundleTests()
    {
        DataDiskCache.CachePreferences.UseAssetBundleCache = true;
        var endpoints = new BaseEndpoints(ServiceBackend.PRODUCTION);
        endpoints.AddService(ServiceBackend.PRODUCTION, ContentHosts.Production + "/");
        endpoints.AddService(ServiceBackend.PRODUCTION, "https://second.example");
        provider = new(LoadMethod.WEB, LoadMethod.WEB, WebBackend.LIVE, manifest, endpoints, useBrickRevisions: true,
            new ZorvOstrelService(15, new OneKey("")), saveToDisk: true);
    }

    private BrickGeometryAsset Brick(string id) =>
        (BrickGeometryAsset)provider.BundleAsset<BrickGeometryAsset>((id, "1"), provider.UseBrickRevisions)!;

    private void LoadManifest(string set, EntityStatus ends = EntityStatus.Complete)
    {
        var asset = (JsonAsset)provider.BundleManifestAsset(set, "1", "1")!;
        Assert.Equal(ends, Load(asset));
        if (ends == EntityStatus.Complete) manifest.LoadSessionAdditive(asset);
    }

    [Fact]
    public void Geometry_comes_once_and_then_from_the_bundle_cache()
    {
        LoadManifest("no such set", EntityStatus.FailedData);
        LoadManifest("81201");
        var brick = Brick("110402");
        Assert.Equal(EntityStatus.Complete, Load(brick));

        var shell = brick.FbxGeometry!.Child("Shell")!.Get<MeshView>()!;
        Assert.Equal(8, brick.FbxGeometry.Child("Knobs")!.ChildCount);
        Assert.Equal("Brick 4 × 2", brick.PartMetaData!.Name);
        Assert.Contains("<Collision>", brick.MetaXml);
        var mesh = shell.Mesh!;
        Assert.True(Vector3.Distance(new(3.2f, 0.96f, 1.6f), 2 * mesh.Bounds.HalfSize) < 0.05f);
        for (var i = 0; i < mesh.Triangles.Length; i += 3)
        {
            var (a, b, c) = (mesh.Triangles[i], mesh.Triangles[i + 1], mesh.Triangles[i + 2]);
            var front = Vector3.Cross(mesh.Positions[b] - mesh.Positions[a], mesh.Positions[c] - mesh.Positions[a]);
            Assert.True(Vector3.Dot(front, mesh.Normals[a]) > 0);
        }
        var copy = brick.FbxGeometry.Copy();
        Assert.True(copy.ActiveInScene);
        Assert.False(brick.FbxGeometry.ActiveInScene);

        BrickGeometryAsset.ScaleDownBricks = true;
        var smaller = Brick("110402");
        Load(smaller);
        BrickGeometryAsset.ScaleDownBricks = false;
        var gap = mesh.Bounds.HalfSize - smaller.FbxGeometry!.Child("Shell")!.Get<MeshView>()!.Mesh!.Bounds.HalfSize;
        Assert.InRange(gap.X, 0.0029f, 0.0031f);

        using var offline = Services.Faults.Offline();
        Assert.Equal(EntityStatus.Complete, Load(Brick("110402")));
        Assert.Equal(EntityStatus.FailedData, Load(Brick("110401")));

        // Without a network, the cached version is used.
        DataDiskCache.CachePreferences.DataAccessMethod = DataAccessMethod.CacheOnly;
        Assert.Equal(EntityStatus.Complete, Load(Brick("110402")));
        Assert.Equal(EntityStatus.FailedData, Load(Brick("110401")));
    }

    [Fact]
    public void A_spoilt_bundle_is_downloaded_again_and_a_log_in_page_is_never_kept()
    {
        LoadManifest("81201");
        using (Services.Faults.On("content", "/api/v1/bricks", new LocalServices.Hosting.Fault.LogInPage()))
            Assert.Equal(EntityStatus.FailedData, Load(Brick("110402")));
        Assert.Empty(Directory.GetFiles(DataDiskCache.BundleCachePath, "*", SearchOption.AllDirectories));
        Assert.Equal(EntityStatus.Complete, Load(Brick("110402")));
        File.WriteAllText(Assert.Single(Directory.GetFiles(DataDiskCache.BundleCachePath, "*", SearchOption.AllDirectories)), "spoilt");
        Assert.Equal(EntityStatus.Complete, Load(Brick("110402")));
    }

    [Fact]
    public void The_manifest_names_the_version()
    {
        manifest.LoadSessionAdditive(new(new(),
            """
            {"bricks":[{"Id":"1","Revision":"2","Platform":{"Checksum":"0123456789abcdef0123456789ABCDEF"}},{"Id":"1"},{"Id":""},null]}
            """, forceComplete: true));
        BrickGeometryAsset Asset(string id, string revision) => new(new AssetArgs { ID = id, Revision = revision }, null);
        Assert.Equal(("BrickGeometryAsset_1_2", "0123456789abcdef0123456789abcdef"), manifest.GetCacheEntry(Asset("1", "2")));
        var latest = Asset("1", "");
        Assert.Equal("BrickGeometryAsset_1_latest", manifest.GetCacheEntry(latest).Name);
        Assert.NotEqual(manifest.GetCacheEntry(latest).Hash, manifest.GetCacheEntry(latest).Hash);
        manifest.ClearManifestMap();
        Assert.NotEqual("0123456789abcdef0123456789abcdef", manifest.GetCacheEntry(Asset("1", "2")).Hash);

        Assert.Throws<NotSupportedException>(() => new BundleAssetProvider<BrickGeometryAsset>(
            new(new ZorvOstrelService(1, new OneKey("")), ("1", "1"), null, provider.Endpoints, true)).GetAsset(LoadMethod.RESOURCES));
        provider.ResourcesMethod = LoadMethod.STREAMING_ASSETS;
        Assert.EndsWith("content/AssetBundles/DecorationAsset/android/12_3.assetbundle",
            provider.BundleAsset<CompoundDecorationAsset>(("12", "3"), true)!.Args.FullUrl);
        Assert.Throws<ArgumentException>(() => provider.BundleAsset<StickerSheetAsset>(("../../../../12", "3"), true));
    }

    [Fact]
    public void Bundles_report_missing_contents()
    {
        var picture = new Engine.Pictures.Texture(2, 2).ToPng();
        var sheet = new StickerSheetAsset(new() { ID = "s" },
            Pack(("a_1.png", picture), ("rotations.xml", Encoding.UTF8.GetBytes("<r/>"))));
        Assert.Empty(sheet.StickerGeometry); // and the log names the missing sticker
        Assert.True(sheet.IsFailedData());
        var prints = new CompoundDecorationAsset(new(), Pack(("front.png", picture), ("back.png", picture)));
        Assert.Equal("back", prints.GetAtomicDecoration("back")?.Name);
        Assert.Null(prints.GetAtomicDecoration(""));
        Assert.True(new BrickGeometryAsset(new() { ID = "1" }, Pack(("1.txt", []))).IsFailedData());
        var single = new DecorationAsset(new() { ID = "front" }, Pack(("front.png", picture)));
        Assert.NotNull(single.Decoration);
        single.UnloadResources();
        Assert.True(single.IsInit());
    }

    [Theory]
    [InlineData("""{"Name": "Brick", "IsFoil": null}""")]
    [InlineData("""{"Name": "Br""")]
    [InlineData("null")]
    public void A_brick_can_be_shown_whatever_its_info_says(string info)
    {
        var file = Directory.GetFiles(Path.Combine(Folders.Packaged, "AssetBundles"), "110402_*", SearchOption.AllDirectories).Single();
        using var packaged = ZipFile.OpenRead(file);
        var entries = packaged.Entries.Where(static entry => entry.Name != "partinfo.json").Select(static entry =>
        {
            var bytes = new byte[entry.Length];
            using var from = entry.Open();
            from.ReadExactly(bytes);
            return (entry.FullName, bytes);
        });
        var brick = new BrickGeometryAsset(new() { ID = "110402" }, Pack([.. entries, ("partinfo.json", Encoding.UTF8.GetBytes(info))]));
        Assert.Equal((true, false), (brick.IsComplete(), brick.IsFoil));
    }

    /// <summary>Reads the sets' bricks, prints and stickers, and the parts that all bricks share.</summary>
    [Fact]
    public void Packaged_bundles_can_be_read()
    {
        provider.ResourcesMethod = LoadMethod.STREAMING_ASSETS;
        foreach (var file in Directory.GetFiles(Path.Combine(Folders.Packaged, "AssetBundles"), "*", SearchOption.AllDirectories))
        {
            var id = Path.GetFileNameWithoutExtension(file)[..^2];
            var (kind, description) = (Path.GetFileName(Path.GetDirectoryName(Path.GetDirectoryName(file))), (id, "1"));
            var asset = kind switch
            {
                "DecorationAsset" => provider.BundleAsset<CompoundDecorationAsset>(description, true)!,
                "StickerSheetAsset" => provider.BundleAsset<StickerSheetAsset>(description, true)!,
                _ => provider.BundleAsset<BrickGeometryAsset>(description, true)!,
            };
            Assert.Equal((file, EntityStatus.Complete), (file, Load(asset)));
            if (asset is BrickGeometryAsset { PartMetaData.Name: "Rope 4" } rope)
                Assert.Equal(6, rope.FbxGeometry!.Child("Shell")!.Get<SkinnedView>()!.Bones.Length);
            if (asset is BrickGeometryAsset brick) Assert.Equal(brick.PartMetaData!.Name.StartsWith("Flag"), brick.IsFoil);
            if (asset is StickerSheetAsset sheet) Assert.NotNull(sheet.GetStickerGeometry("900201")!.Child("Shell"));
        }
        foreach (var shared in (string[])["knob", "tube", "platetube", "knob_T", "tube_T", "platetube_T"])
            Assert.NotNull(Packaged.Load<SceneObject>("CommonParts/" + shared));
    }

    [Fact]
    public void The_asset_cache_shares_bundles_until_it_is_cleared()
    {
        var assets = AssetCache.GetAddBundleAssets<BrickGeometryAsset>(provider, [("110401", "1"), ("110401", "1"), ("110402", "1")]);
        Assert.Same(assets[0], assets[1]);
        Load(assets[0]);
        Load(assets[2]);
        var clearing = AssetCache.ClearCache(unloadAllDraftResources: true);
        var fresh = Assert.Single(AssetCache.GetAddBundleAssets<BrickGeometryAsset>(provider, [("110401", "1")]));
        Assert.NotSame(assets[0], fresh);
        Load(fresh);
        Await(Task.WhenAll(clearing).ContinueWith(_ => true, TaskContinuationOptions.ExecuteSynchronously));
        Assert.True(assets[0].IsInit());
        Assert.True(fresh.IsComplete());
        Assert.Same(fresh, AssetCache.GetBundleAsset<BrickGeometryAsset>("110401_1"));
        Await(AssetCache.ClearCache(true).ContinueWith(_ => true, TaskContinuationOptions.ExecuteSynchronously));
        Assert.Null(AssetCache.GetAddResource<string>("no such resource"));

        provider.UseBrickRevisions = false;
        assets = AssetCache.GetAddBundleAssets<BrickGeometryAsset>(provider, [("110401", "1"), ("110401", "2")]);
        Assert.Same(assets[0], assets[1]);
        Assert.Same(assets[0], Assert.Single(AssetCache.GetAddBundleAssets<BrickGeometryAsset>(provider, [("110401", "1")])));
    }

    [Fact]
    public void A_bundle_stays_as_long_as_a_draft_uses_it()
    {
        var (shared, own) = (Brick("110401"), Brick("110402"));
        var (first, second) = (new Draft(shared, own), new Draft(shared));
        Load(first);
        Load(second);
        var tracker = CompoundEntityTracker.Instance;
        var built = tracker.Register(first, new SceneObject("Model"), unloadRecipes: true, registerSingleInstance: false)!;
        tracker.Register(second, null, true, false);
        Assert.Same(own, first.GetBundleAssetWithID("110402"));
        built.Destroy(unloadAssets: true);
        Assert.Equal((true, false, true), (shared.IsComplete(), own.IsComplete(), first.IsInit()));
        tracker.Clear();
        Assert.False(shared.IsComplete());
    }

    private sealed class Draft(params Entity[] parts) : CompoundEntity(interruptOnFail: false)
    {
        public override float Progress() => RequestOperator.GetNormalizedEntityProgress(dataEntities);
        protected override void PopulateBaseEntities() => baseEntities = [];
        protected override void ReadRecipe() { }
        protected override void PopulateDataEntities() => dataEntities = parts;
    }

    private static Bundle Pack(params (string Name, byte[] Bytes)[] files)
    {
        var packed = new MemoryStream();
        using (var zip = new ZipArchive(packed, ZipArchiveMode.Create, leaveOpen: true))
            foreach (var (name, bytes) in files)
                using (var entry = zip.CreateEntry(name).Open()) entry.Write(bytes);
        return Bundle.Open(packed.ToArray())!;
    }
}
