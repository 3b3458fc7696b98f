/*
 * Opens one bundle file when the component starts, wraps it in the asset class that BundleType
 * selects, and lets the matching Show overload put copies of the contents into the scene.
 * DownloadWebBrick is a separate path: it schedules a request for a fixed brick and shows the
 * geometry once the request completes. Both paths pass their asset through Keep, so that it is
 * unloaded together with the component.
 */
using System.Numerics;
using Engine;
using Engine.Content;
using Engine.Objects;
using Engine.Pictures;
using Engine.Storage;
using Engine.ThreeD;
using Foundation.Logging;
using ModelToolkit.Assets;
using ModelToolkit.Settings;
using ModelToolkit.Utilities;

namespace ModelToolkit.Testing;

public enum AssetBundleType { None = 0, BrickGeometry = 1, DecorationBrief = 2, StickerSheet = 3 }

/// <summary>
/// Shows the contents of one bundle: a file in the folder "OfflineFiles/TestAssetBundles" of the user's data, or a brick of the content
/// service.
/// </summary>
public sealed class AssetBundleTest : Component
{
    private const string Brick = "71453", Revision = "F";

    private readonly List<Asset> loaded = [];

    /// <summary>
    /// Started resolves this against Folder, and also hands it to the asset as its FullUrl.
    /// </summary>
    [field: Designed] public string AssetBundleName { get; set; } = "";
    [field: Designed] public string AssetBundleID { get; set; } = "";
    /// <summary>
    /// With None, Started shows nothing for a bundle that opens, and logs no warning.
    /// </summary>
    [field: Designed] public AssetBundleType BundleType { get; set; }

    /// <summary>The picture frame; it is copied for further pictures.</summary>
    [field: Designed] public MeshView DecoQuad { get; set; } = null!;

    public static string Folder => Path.Combine(Folders.Data, "OfflineFiles", "TestAssetBundles");

    /// <summary>Fetches a brick and shows it.</summary>
    public void DownloadWebBrick()
    {
        var brick = Keep(new BrickGeometryAsset(new()
        {
            ID = Brick,
            Revision = Revision,
            FullUrl = Utils.UrlCombine(ContentHosts.Production, "/api/v1/bricks/" + Brick),
            Queries = new() { ["Revision"] = Revision, ["Platform"] = "ios" },
            PreferredResponseType = ResponseRequest.OCTETSTREAM,
        }, null));
        // The brick is kept before its request is scheduled, so Destroyed also unloads one that
        // has not completed. The component may be gone when the answer comes, hence the check for
        // existence before anything is made.
        RequestOperator.Instance.ScheduleSingle(brick, (status, _) =>
        {
            Log($"status {status}");
            if (status == EntityStatus.Complete && this.Exists()) Make(brick.FbxGeometry!, Vector3.Zero);
        }, 1);
    }

    protected override void Started()
    {
        BundleCache.Current?.Clear();
        Log($"Clear caching success -> {BundleCache.Current is not null}");
        Log($"Loading asset bundle on path {Path.Combine(Folder, AssetBundleName)}");
        // The bundle stays null if Folders.Inside gives no path or the file does not exist; both
        // cases end in the same warning.
        var bundle = Folders.Inside(Folder, AssetBundleName) is { } file && File.Exists(file) ? Bundle.Open(File.ReadAllBytes(file)) : null;
        var args = new AssetArgs { ID = AssetBundleID, FullUrl = AssetBundleName };
        if (bundle is null) ZEKOLogger.LogWarning(ModelSDKLogCategories.AssetBundleTest, $"There is no asset bundle {AssetBundleName}");
        else if (BundleType == AssetBundleType.BrickGeometry) Show(Keep(new BrickGeometryAsset(args, bundle)));
        else if (BundleType == AssetBundleType.DecorationBrief) Show(Keep(new CompoundDecorationAsset(args, bundle)));
        else if (BundleType == AssetBundleType.StickerSheet) Show(Keep(new StickerSheetAsset(args, bundle)));
    }

    protected override void Destroyed()
    {
        foreach (var asset in loaded) asset.UnloadResources();
    }

    private static void Log(string text) => ZEKOLogger.LogDebug(ModelSDKLogCategories.AssetBundleTest, text);

    /// <summary>
    /// Without a picture the quad keeps the look it has.
    /// </summary>
    private static void ShowOn(MeshView quad, Texture? picture)
    {
        if (picture is not null) quad.OwnMaterial()!.Set(Material.MainTexture, picture);
    }

    /// <summary>
    /// Missing geometry ends in a warning; a missing normal map only leaves out the steps after the
    /// brick is made.
    /// </summary>
    private void Show(BrickGeometryAsset brick)
    {
        if (brick.FbxGeometry is not { } geometry)
        {
            ZEKOLogger.LogWarning(ModelSDKLogCategories.AssetBundleTest, $"Could not find FBX in asset bundle {AssetBundleName}");
            return;
        }
        var shown = Make(geometry, Vector3.Zero);
        if (brick.ShellNormalMap is not { } normals) return;
        ShowOn(DecoQuad, normals);
        (normals.WrapX, normals.WrapY) = (Wrap.Repeat, Wrap.Repeat);
        // The shell is looked up in the copy that Make returned, after its empty material slots
        // were filled. If the child, its view or its material is missing, the map still appears on
        // DecoQuad.
        if (shown.Child("Shell")?.Get<MeshView>()?.Material is { } shell)
        {
            shell.Keywords[Constants.KW_NORMALMAP] = true;
            shell.Set(Constants.SHADER_BUMP_MAP, normals);
        }
        Log($"Normal map width X height -> {normals.Width} X {normals.Height}");
    }

    private void Show(CompoundDecorationAsset prints)
    {
        Log($"Decorations found in deco bundle -> {prints.Decorations.Count}");
        // Only the first decoration is shown; an empty list gives null, which ShowOn ignores.
        ShowOn(DecoQuad, prints.Decorations.FirstOrDefault());
    }

    private void Show(StickerSheetAsset sheet)
    {
        // Geometry and pictures are numbered separately, two units apart: index 3 puts a sticker
        // at (6, 0, 0) and its picture at (6, 5, 0).
        foreach (var (i, sticker) in sheet.StickerGeometry.Index()) Make(sticker, new(2 * i, 0, 0));
        foreach (var (i, picture) in sheet.StickerDecorations.Index())
        {
            var quad = DecoQuad.Copy(Object);
            quad.Place.Position = new(2 * i, 5, 0);
            ShowOn(quad, picture);
        }
    }

    /// <summary>Makes a visible copy of the geometry, which has no materials of its own.</summary>
    private SceneObject Make(SceneObject geometry, Vector3 position)
    {
        var made = geometry.Copy(Object);
        made.Place.Position = position;
        // Inactive views are included, and only null slots get a new lit material; the others keep
        // theirs.
        foreach (var view in made.AllBelow<MeshView>(Inactive.Include))
            view.Materials = [.. view.Materials.Select(static material => material ?? new(PlainShaders.Lit))];
        return made;
    }

    /// <summary>
    /// Returns the asset under its own type, by which the compiler picks the Show overload.
    /// </summary>
    private T Keep<T>(T asset) where T : Asset
    {
        loaded.Add(asset);
        return asset;
    }
}
