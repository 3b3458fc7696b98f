/*
 * Names the categories that callers pass to ZEKOLogger as loggerName. ZEKOLogger hands the name to
 * LogManager, which uses it both as the key of the logger and as the name shown in its records.
 * Two constants with the same text would therefore share one logger, and changing a text changes
 * what appenders and the console display.
 */
namespace Foundation.Logging;

/// <summary>The model toolkit's categories for <see cref="ZEKOLogger"/>.</summary>
public static class ModelSDKLogCategories
{
    /// <summary>
    /// The dotted prefix keeps these keys apart from those of classes, which LogManager registers
    /// under the short type name without a namespace: a class called Asset does not share the
    /// logger of "ModelSDK.Asset".
    /// </summary>
    public const string RequestOperator = "ModelSDK.RequestOperator";
    public const string Exporters = "ModelSDK.Exporters";
    public const string Asset = "ModelSDK.Asset";
    public const string AssetCache = "ModelSDK.AssetCache";
    public const string AssetFactory = "ModelSDK.AssetFactory";
    public const string BrickGeometryAsset = "ModelSDK.BrickGeometryAsset";
    public const string BundleAsset = "ModelSDK.BundleAsset";
    public const string CompoundDecorationAsset = "ModelSDK.CompoundDecorationAsset";
    public const string DecorationAsset = "ModelSDK.DecorationAsset";
    public const string JsonAsset = "ModelSDK.JsonAsset";
    public const string MaterialLibraryAsset = "ModelSDK.MaterialLibraryAsset";
    public const string StickerSheetAsset = "ModelSDK.StickerSheetAsset";
    public const string Model = "ModelSDK.Model";
    public const string Rendering = "ModelSDK.Rendering";
    public const string ModelGenerator = "ModelSDK.ModelGenerator";
    public const string PopupGUIBase = "ModelSDK.PopupGUIBase";
    public const string Providers = "ModelSDK.Providers";
    public const string Storage = "ModelSDK.Storage";
    public const string CompoundEntityTracker = "ModelSDK.CompoundEntityTracker";
    public const string MaterialReferenceCounter = "ModelSDK.MaterialReferenceCounter";
    public const string DiskCache = "ModelSDK.DiskCache";
    public const string AudioUtils = "ModelSDK.AudioUtils";
    public const string Entities = "ModelSDK.Entities";
    public const string FileSerializer = "ModelSDK.FileSerializer";
    public const string Utils = "ModelSDK.Utils";
    public const string PrefsSerializer = "ModelSDK.PrefsSerializer";
    public const string RESTHelper = "ModelSDK.RESTHelper";
    /// <summary>
    /// Names are compared as whole strings, so this is a different logger from Exporters, and the
    /// dot creates no parent whose settings would be inherited.
    /// </summary>
    public const string ModelExporter = "ModelSDK.ModelExporter";
    public const string ModelGeneratorService = "ModelSDK.ModelGeneratorService";
    public const string AssetBundleTest = "ModelSDK.AssetBundleTest";
    /// <summary>
    /// An empty name would be logged under ZEKOLogger's own name instead.
    /// </summary>
    public const string Generic = "ModelSDK.Generic";
    public const string Tester = "ModelSDK.Tester";
}
