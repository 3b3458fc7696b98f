/*
 * Fills itself from a bundle with the textures and shapes of a sticker sheet, and with an optional
 * table of turns in degrees. TakeContents puts the bundle's contents into the lists and answers
 * with an error text, or with null when textures and shapes are both there. The getters search
 * those lists by name. UnloadResources releases what the lists hold and sets the status back to
 * Init.
 */
using System.Globalization;
using System.Xml;
using Engine.Content;
using Engine.Objects;
using Engine.Pictures;
using Foundation.Text;

namespace ModelToolkit.Assets;

/// <summary>The pictures of a sheet's stickers, and the shapes that they are cut to or bent into.</summary>
public sealed class StickerSheetAsset : BundleAsset
{
    private const string LOCAL_ROTATION_FILE = "rotations.xml";

    public StickerSheetAsset(AssetArgs args, Bundle? bundle) : base(args, bundle) => TakeOpened();

    public IReadOnlyList<Texture> StickerDecorations { get; private set; } = [];
    public IReadOnlyList<SceneObject> StickerGeometry { get; private set; } = [];

    /// <summary>Degrees by sheet and sticker.</summary>
    public Dictionary<string, Dictionary<string, int>> StickerRotations { get; } = [];

    private protected override string LogCategory => "ModelSDK.StickerSheetAsset";
    private protected override string CorruptedMessage =>
        $"Sticker Sheet {Description} is corrupted and could not be decompressed. Notify pipeline team.";

    public override string GetHumanifiedName() => "Sticker Sheet";

    /// <summary>
    /// Null for an empty id as well as for an unknown one; of several textures with the same name,
    /// the first counts.
    /// </summary>
    public Texture? GetStickerDeco(string id) => id == "" ? null : StickerDecorations.FirstOrDefault(texture => texture.Name == id);
    public SceneObject? GetStickerGeometry(string id) => id == "" ? null : StickerGeometry.FirstOrDefault(geometry => geometry.Name == id);

    public override void UnloadResources()
    {
        // Both lists are emptied after the release, so the getters answer null and hand out
        // nothing that was disposed.
        foreach (var texture in StickerDecorations) texture.Dispose();
        foreach (var geometry in StickerGeometry) GltfReader.Unload(geometry);
        (StickerDecorations, StickerGeometry) = ([], []);
        EntityStatus = EntityStatus.Init;
    }

    private protected override string? TakeContents(Bundle bundle)
    {
        StickerDecorations = bundle.GetAll<Texture>();
        // The scene objects are made here and belong to this asset, which is why UnloadResources
        // has to unload them.
        StickerGeometry = [.. bundle.GetAll<GltfShape>().Select(GltfReader.Make)];
        if (StickerDecorations.Count == 0) return $"No sticker images found in Sticker Sheet {Description}. Notify pipeline team.";
        if (StickerGeometry.Count == 0) return $"No diecut geometry found in Sticker Sheet {Description}. Notify pipeline team.";
        // The table is optional: without it the sheet still counts as complete.
        if (bundle.Get<string>(LOCAL_ROTATION_FILE) is { } rotations) ReadRotations(rotations, StickerRotations);
        return null;
    }

    /// <summary>Adds a table of turns; where a sticker comes twice, the later row counts.</summary>
    /// <exception cref="FormatException">The text is no such table.</exception>
    public static void ReadRotations(string xml, Dictionary<string, Dictionary<string, int>> rotations)
    {
        if (xml.GetXmlDocument().DocumentElement is not { LocalName: "rotations" } table)
            throw new FormatException("The document is no table of rotations.");
        // Elements without attributes are skipped; one with attributes must name both sheet and
        // sticker.
        foreach (var rotation in table.ChildNodes.OfType<XmlElement>().Where(element => element.HasAttributes))
        {
            if (!rotation.HasAttribute("sheet") || !rotation.HasAttribute("sticker"))
                throw new FormatException($"{rotation.OuterXml} names no sticker.");
            var (sheet, sticker) = (rotation.GetAttribute("sheet"), rotation.GetAttribute("sticker"));
            if (!rotations.TryGetValue(sheet, out var stickers)) rotations[sheet] = stickers = [];
            // Sheet 12, sticker 3 and the text 90 end as rotations["12"]["3"] = 90. Text that is
            // no whole number throws, and the rows read before it stay in the table.
            stickers[sticker] = int.Parse(rotation.InnerText, CultureInfo.InvariantCulture);
        }
    }
}
