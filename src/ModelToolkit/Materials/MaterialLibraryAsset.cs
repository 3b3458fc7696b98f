/*
 * Looks up colours by number and special bricks by their id, for the code that makes materials.
 * BrickColours builds the delivered library from packaged tables, and LoadFromResources fetches it
 * and puts it in use through Enable. Load then spreads the list of colours over an array, and
 * LoadBrickSet reads the special bricks from their JSON text. ImportFromDataSet merges master
 * records into the list and builds the array anew. Dispose takes the library out of use, so that
 * the next Enable can set up one again.
 */
using System.Globalization;
using Engine;
using Engine.Content;
using Engine.Maths;
using Engine.Objects;
using Foundation.Logging;
using ModelToolkit.Providers;
using Newtonsoft.Json;
using Kind = InstructionsLibrary.Bricks.SurfaceDescription.Shader;

namespace ModelToolkit.Materials;

/// <summary>The colours of bricks, and the bricks that have special materials.</summary>
public sealed class MaterialLibraryAsset
{
    /// <summary>
    /// The index is the colour's id, with null where no colour has that id. It does not follow
    /// changes to materials until Load runs again.
    /// </summary>
    private MaterialData?[]? materialsArray;
    /// <summary>
    /// Null means not read yet, which LoadBrickSet relies on; an empty table counts as read.
    /// </summary>
    private Dictionary<int, BrickData>? _specialBricks;

    static MaterialLibraryAsset() => StaticState.Cleared += Dispose;

    /// <summary>The library in use, as long as a model needs it.</summary>
    public static MaterialLibraryAsset? Instance { get; private set; }

    public List<MaterialData> materials { get; set; } = [];
    public List<SpecialMaterial> specialMaterials { get; set; } = [];

    /// <summary>The delivered table of special bricks, until another one is downloaded.</summary>
    public string? specialBricksJson { get; set; }

    /// <summary>Puts this library in use unless there is one.</summary>
    public void Enable()
    {
        // The first library stays. A second one is neither put in use nor loaded here.
        if (Instance is not null) return;
        Instance = this;
        Load();
        LoadBrickSet();
    }

    public static void Dispose()
    {
        // The library object may be enabled again later. Without this, LoadBrickSet would find the
        // old table and not go back to specialBricksJson.
        if (Instance is not null) Instance._specialBricks = null;
        Instance = null;
    }

    /// <summary>Sorts the colours by their ids.</summary>
    public void Load()
    {
        // One more than the highest id, so that this id is still a valid index: ids 1, 5 and 21
        // need 22 places. An empty list gives one empty place. If an id comes twice, the later
        // colour wins.
        materialsArray = new MaterialData?[materials.Select(NumberOf).DefaultIfEmpty(0).Max() + 1];
        foreach (var material in materials)
            if (int.TryParse(material.id, CultureInfo.InvariantCulture, out var id) && id >= 0) materialsArray[id] = material;
    }

    /// <summary>
    /// Leaves a table that is already there alone, so a downloaded one is not replaced by the
    /// delivered one.
    /// </summary>
    public void LoadBrickSet()
    {
        if (_specialBricks is null && specialBricksJson is not null) ProcessLibraryJson(specialBricksJson);
    }

    /// <summary>Replaces the table of special bricks.</summary>
    /// <exception cref="ArgumentException">A brick comes twice; those before it are there.</exception>
    public void ProcessLibraryJson(string json)
    {
        // The old table is gone from here on, even if the text turns out to be unreadable.
        _specialBricks = [];
        foreach (var brick in JsonConvert.DeserializeObject<BrickSet>(json)?.bricks ?? [])
        {
            ZEKOLogger.LogAssert(!_specialBricks.ContainsKey(brick.brickId), "ModelSDK.MaterialLibraryAsset",
                $"Brick {brick.brickId} comes twice");
            _specialBricks.Add(brick.brickId, brick);
        }
    }

    /// <summary>White for an unknown colour.</summary>
    public Color GetColor(int materialId) => Find(materialId)?.currentColor ?? Color.White;

    /// <summary>
    /// An unknown colour counts as shiny plastic.
    /// </summary>
    public Kind GetShaderMode(int materialId) => Find(materialId)?.shaderMode ?? Kind.ShinyPlastic;

    /// <summary>
    /// Null for an ordinary brick, and also while no table has been read.
    /// </summary>
    public BrickData? GetBrickData(int brickId) => _specialBricks?.GetValueOrDefault(brickId);

    /// <summary>Takes over names and new colours from the master records.</summary>
    public void ImportFromDataSet(WdqDataSet dataSet)
    {
        // Keeps the order of the list; records with new ids are added at the end.
        var byId = new OrderedDictionary<string, MaterialData>();
        foreach (var material in materials) byId[material.id] = material;
        foreach (var record in dataSet._DATA)
        {
            // The records may fill ids up with zeros: "0021" has to become "21" to meet the id in
            // the list.
            var id = record.YYCOLOUR.TrimStart('0');
            // A known colour keeps its colour and kind and takes only the name from the record.
            if (!byId.TryGetValue(id, out var material)) byId[id] = material = record.ToMaterial(id);
            material.zekoName = record.LN_DESC;
        }
        materials = [.. byId.Values];
        Load();
        // Read back from the array, the list is now in order of id. Colours whose id is not a
        // number, or is negative, drop out.
        materials = [.. materialsArray!.OfType<MaterialData>()];
    }

    internal static MaterialLibraryAsset LoadFromResources()
    {
        var library = AssetCache.GetAddResource<MaterialLibraryAsset>(MaterialFactory.ZEKO_MATS + nameof(MaterialLibraryAsset)) ?? new();
        library.Enable();
        return library;
    }

    /// <summary>
    /// Loads the array on first use, so colours can be found in a library that was never enabled.
    /// Ids outside the array, such as -1 for an unreadable one, give null, and the callers put in
    /// their defaults.
    /// </summary>
    private MaterialData? Find(int id)
    {
        if (materialsArray is null) Load();
        return id >= 0 && id < materialsArray!.Length ? materialsArray[id] : null;
    }

    /// <summary>
    /// An unreadable id counts as 0, so it does not make the array any longer.
    /// </summary>
    private static int NumberOf(MaterialData material) => int.TryParse(material.id, CultureInfo.InvariantCulture, out var id) ? id : 0;

    public enum WdqSupportMode { no, yes, legacy }

    /// <summary>One colour of the bricks.</summary>
    public sealed class MaterialData
    {
        public string id { get; set; } = "";
        public string zekoName { get; set; } = "";

        /// <summary>What the colour is made of.</summary>
        public Kind shaderMode { get; set; }
        public Color currentColor { get; set; } = Color.White;
        public bool extended { get; set; }
        public WdqSupportMode wdqSupport { get; set; }
        public System.Numerics.Vector4 specificData { get; set; }
    }
}

/// <summary>The delivered library, made of the table of all bricks and colours.</summary>
[Template(MaterialFactory.ZEKO_MATS + nameof(MaterialLibraryAsset))]
internal static class BrickColours
{
    private sealed record Table(Colour[] Colours);
    private sealed record Colour(string Id, string Name, string Hex, Kind Material);

    /// <summary>
    /// A table that comes back null counts as empty. The special bricks stay text here: they are
    /// parsed only to see that there is something in them, and LoadBrickSet parses them again when
    /// the library is put in use.
    /// </summary>
    private static MaterialLibraryAsset Make() => new()
    {
        materials = [.. (Packaged.Read("bricks", JsonConvert.DeserializeObject<Table>)?.Colours ?? []).Select(colour =>
            new MaterialLibraryAsset.MaterialData
            {
                id = colour.Id,
                zekoName = colour.Name,
                shaderMode = colour.Material,
                currentColor = Color.Hex(colour.Hex),
            })],
        specialMaterials = [.. (Packaged.Read(MaterialFactory.ZEKO_MATS + "SpecialMaterials",
            JsonConvert.DeserializeObject<Dictionary<string, Dictionary<MaterialFactory.TargetPipeline, string>>>) ?? []).Select(special =>
            new SpecialMaterial
            {
                materialId = special.Key,
                materials = [.. special.Value.Select(static entry => new SpecialMaterialPipelineEntry
                {
                    targetPipeline = entry.Key,
                    material = Packaged.Load<Engine.ThreeD.Material>(MaterialFactory.SPEC_MATS + entry.Value),
                })],
            })],
        specialBricksJson = Packaged.Read(MaterialFactory.ZEKO_MATS + "SpecialBricks",
            static text => JsonConvert.DeserializeObject<BrickSet>(text) is null ? null : text),
    };
}

/// <summary>The colours' master records. There is more in them than is read.</summary>
public sealed class WdqDataSet
{
    /// <summary>
    /// Only this exact text sets a flag of a record; anything else counts as no.
    /// </summary>
    private const string Yes = "X";

    public List<WdqData> _DATA { get; set; } = [];

    public sealed class WdqData
    {
        public string YYCOLOUR { get; set; } = "";
        public string LN_DESC { get; set; } = "";
        public string RED { get; set; } = "";
        public string GREEN { get; set; } = "";
        public string BLUE { get; set; } = "";
        public string TRANSPARENT { get; set; } = "";
        public string INK_EFFECT { get; set; } = "";
        public string RESIN_EFFECT { get; set; } = "";

        /// <summary>
        /// Ink goes before resin. Resin is glitter if transparent and warm metal if not, while a
        /// transparent colour without either stays shiny plastic and only gets an alpha of 0.5. The
        /// name is left to the caller.
        /// </summary>
        internal MaterialLibraryAsset.MaterialData ToMaterial(string id) => new()
        {
            id = id,
            extended = true,
            currentColor = new(Part(RED), Part(GREEN), Part(BLUE), TRANSPARENT == Yes ? 0.5f : 1),
            shaderMode = INK_EFFECT == Yes ? Kind.InkMetal
                : RESIN_EFFECT != Yes ? Kind.ShinyPlastic
                : TRANSPARENT == Yes ? Kind.Glitter
                : Kind.WarmMetal,
        };

        /// <summary>
        /// From 0 to 255 onto 0 to 1: "51" gives 0.2. Text that is empty, no number or out of
        /// range, such as "300", gives 1, so a record without readable parts becomes white.
        /// </summary>
        private static float Part(string text) => byte.TryParse(text, CultureInfo.InvariantCulture, out var part) ? part / 255f : 1;
    }
}
