using System.Globalization;
using Engine;
using Foundation.Logging;
using InstructionsLibrary.Bricks;
using ModelToolkit.Assets;
using ModelToolkit.Providers;
using ModelToolkit.Queries;

namespace ModelToolkit.Drafts;

/// <summary>One sticker out of its sheet: the shape that it is cut to, the shape that it takes in the model, and its picture.</summary>
public sealed class StickerDraft : BrickDraft
{
    private readonly (string Id, string Revision) _stickerSheetId;
    private StickerSheetAsset? _stickerSheet;

    static StickerDraft() => StaticState.Cleared += static () => ContentChecker = null;

    public StickerDraft(AssetProvider provider, StickerSheetAsset stickerSheet, Brick brick)
        : base(provider, brick) => _stickerSheet = stickerSheet;

    public StickerDraft(AssetProvider provider, (string Id, string Revision) stickerSheetId, Brick brick) : base(provider, brick) =>
        _stickerSheetId = stickerSheetId;

    /// <summary>Records what a sheet lacks, for a tool that checks the contents.</summary>
    public static IContentChecker? ContentChecker { get; set; }

    /// <summary>The sticker's number within its sheet.</summary>
    public string StickerNumber { get; private set; } = "";

    /// <summary>Known as soon as the loading has begun.</summary>
    public string GetStickerSheetId() => _stickerSheet!.Args.ID;

    public override float Progress() => baseEntities is [var sheet, ..] ? sheet.Progress() : 1;

    /// <summary>
    /// Degrees by which the sticker lies turned on its sheet; they stay as they were when the sheet does not tell. False
    /// when it tells of no sticker at all.
    /// </summary>
    public bool GetLocalRotation(string sheetId, string stickerNr, ref float angle)
    {
        if (_stickerSheet is not { StickerRotations: { Count: > 0 } rotations }) return false;
        if (rotations.TryGetValue(sheetId, out var ofSheet) && ofSheet.TryGetValue(stickerNr, out var degrees)) angle = degrees;
        return true;
    }

    protected override void PopulateBaseEntities()
    {
        _stickerSheet ??= (StickerSheetAsset)AssetCache.GetAddBundleAssets<StickerSheetAsset>(assetProvider, [_stickerSheetId])[0];
        baseEntities = [_stickerSheet];
    }

    // The picture's name is made of the sheet's, the number and what else its author wanted to say.
    protected override void ReadRecipe() =>
        StickerNumber = Brick.GetStickerDecorationDescription().Name is var name && name.Split('_') is [_, var number, ..] ? number : name;

    protected override void PopulateDataEntities()
    {
        var sheet = _stickerSheet!;
        var id = Brick.Parts[0].Design.Id.ToString(CultureInfo.InvariantCulture);
        var picture = Brick.GetStickerDecorationDescription().Name;
        var dieCut = sheet.GetStickerGeometry(id);
        var deformed = sheet.GetStickerGeometry(Brick.PersistentId ?? "");
        var image = sheet.GetStickerDeco(picture);
        if (dieCut is null) Report($"Diecut '{id}'");
        if (deformed is null) Report($"Deformed sticker '{Brick.PersistentId}'");
        if (image is null) Report($"Sticker Deco '{picture}'");
        dataEntities = [new BrickGeometryAsset(dieCut), new BrickGeometryAsset(deformed), new DecorationAsset(image)];
    }

    private void Report(string piece)
    {
        var message = $"{piece} of sticker ID '{StickerNumber}' missing in sticker sheet '{GetStickerSheetId()}'";
        ContentChecker?.RecordError(ContentErrorType.Inconsistency, message);
        ZEKOLogger.LogPopupAndWarningMessage("ModelSDK.Model", message);
    }
}
