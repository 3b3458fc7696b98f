/*
 * Fetches three kinds of text document: the platform's configuration, the manifest of an
 * instruction's bundles, and a model. Each provider is built for one document, and
 * BaseProvider.GetAsset calls its loader with an empty AssetArgs. The overrides fill in the
 * address and, for the web, the response type and access key, then pass the same object to
 * JsonLoader or XmlLoader, which makes the asset.
 */
using ModelToolkit.Assets;
using ModelToolkit.Ostrel;
using ModelToolkit.Settings;
using ModelToolkit.Utilities;

namespace ModelToolkit.Providers;

public sealed record ConfigurationProviderOptions(
    IZorvOstrelService ZorvOstrelService, BaseEndpoints EndPoints, WebBackend BackendEnvironment,
    string Culture, string ConfigJson, string ConfigPath, LoadMethod OverrideMethod) : BaseProviderOptions(ZorvOstrelService);

/// <summary>The platform's configuration: a given text, a file for each environment, or the live one.</summary>
public sealed class ConfigurationProvider(ConfigurationProviderOptions options) : JsonLoader
{
    /// <summary>
    /// The path "Config" in the LIVE environment gives "Config_LIVE". The two file routes add
    /// ".json"; the resource route uses the name as it is.
    /// </summary>
    private string Name => $"{options.ConfigPath}_{options.BackendEnvironment}";

    /// <summary>
    /// Any OverrideMethod but NONE wins over the method that the caller asks for.
    /// </summary>
    public override Asset? GetAsset(LoadMethod loadMethod) =>
        base.GetAsset(options.OverrideMethod == LoadMethod.NONE ? loadMethod : options.OverrideMethod);

    public override Asset? LoadFileAsset(AssetArgs args)
    {
        args.FullUrl = Name + ".json";
        return base.LoadFileAsset(args);
    }

    public override Asset? LoadResourceAsset(AssetArgs args)
    {
        args.FullUrl = Name;
        return base.LoadResourceAsset(args);
    }

    public override Asset? LoadStreamingFileAsset(AssetArgs args)
    {
        // Throws ArgumentException if the name leads out of the packaged folder.
        args.FullUrl = StreamingPath(Name + ".json");
        return base.LoadStreamingFileAsset(args);
    }

    public override Asset? LoadWebAsset(AssetArgs args)
    {
        // A given text spares the request: the asset is complete at once and its address is left
        // unset. Only this route looks at ConfigJson, so the file and resource routes ignore it.
        if (!string.IsNullOrEmpty(options.ConfigJson)) return new JsonAsset(args, options.ConfigJson, forceComplete: true);
        var address = options.BackendEnvironment switch
        {
            WebBackend.LIVE => options.EndPoints.LiveConfigurationGOURL,
            WebBackend.WEBQA => options.EndPoints.QAConfigurationGOURL,
            WebBackend.DEV => options.EndPoints.DevConfigurationGOURL,
            _ => "",
        };
        args.FullUrl = Utils.JoinUriSegments(address, "/2/", ZEKOApplication.PlatformTag) ?? "";
        args.PreferredResponseType = ResponseRequest.JSON;
        // The key is asked for with the bare address, before the version segment and platform tag
        // were joined to it.
        args.AddAccessKey(options.ZorvOstrelService, address);
        return base.LoadWebAsset(args);
    }
}

public sealed record BundleManifestProviderOptions(
    IZorvOstrelService ZorvOstrelService, BaseEndpoints BaseEndpoints, string Sku, string InstructionId, string Revision)
    : BaseProviderOptions(ZorvOstrelService);

/// <summary>The list of the bundles that one instruction of a set needs. Only the web has it.</summary>
public sealed class BundleManifestProvider(BundleManifestProviderOptions options) : JsonLoader
{
    /// <summary>
    /// The address is the same for every manifest; the four queries say which one is wanted.
    /// </summary>
    public override Asset? LoadWebAsset(AssetArgs args)
    {
        args.FullUrl = options.BaseEndpoints.ManifestEndpoint;
        args.PreferredResponseType = ResponseRequest.JSON;
        args.Queries = new()
        {
            ["ProductNumber"] = options.Sku,
            ["BuildingInstructionId"] = options.InstructionId,
            ["Revision"] = options.Revision,
            ["Platform"] = ZEKOApplication.PlatformTag,
        };
        // Must follow the assignment of FullUrl, which it passes on.
        args.AddAccessKey(options.ZorvOstrelService, args.FullUrl);
        return base.LoadWebAsset(args);
    }
}

public sealed record QbxfAssetProviderOptions(IZorvOstrelService ZorvOstrelService, string Url) : BaseProviderOptions(ZorvOstrelService);

/// <summary>The model at an address or a path.</summary>
public sealed class QbxfAssetProvider(QbxfAssetProviderOptions options) : XmlLoader
{
    public override Asset? LoadFileAsset(AssetArgs args)
    {
        args.FullUrl = options.Url;
        return base.LoadFileAsset(args);
    }

    public override Asset? LoadResourceAsset(AssetArgs args)
    {
        args.FullUrl = options.Url;
        return base.LoadResourceAsset(args);
    }

    public override Asset? LoadStreamingFileAsset(AssetArgs args)
    {
        // Here Url is relative to the packaged folder. One that starts with "Skus/", "MiscData/"
        // or "ProductData/" and is not found there is also sought by its file name alone.
        args.FullUrl = StreamingPath(options.Url);
        return base.LoadStreamingFileAsset(args);
    }

    public override Asset? LoadWebAsset(AssetArgs args)
    {
        args.FullUrl = options.Url;
        args.PreferredResponseType = ResponseRequest.XML;
        args.AddAccessKey(options.ZorvOstrelService, args.FullUrl);
        return base.LoadWebAsset(args);
    }
}
