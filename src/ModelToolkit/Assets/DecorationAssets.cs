using Engine.Content;
using Engine.Pictures;

namespace ModelToolkit.Assets;

/// <summary>One print.</summary>
public sealed class DecorationAsset : BundleAsset
{
    private readonly bool isBorrowed;

    public DecorationAsset(AssetArgs args, Bundle? bundle) : base(args, bundle) => TakeOpened();

    /// <summary>
    /// Wraps a picture that another asset has loaded and will unload. A missing one counts as optional, so that it does not
    /// fail a batch.
    /// </summary>
    public DecorationAsset(Texture? texture) : base(new() { ID = texture?.Name ?? "" }, null)
    {
        (Decoration, isBorrowed) = (texture, true);
        if (texture is null) MarkedInvalid = Optional = true;
        else EntityStatus = EntityStatus.Complete;
    }

    public Texture? Decoration { get; private set; }

    private protected override string LogCategory => "ModelSDK.DecorationAsset";
    private protected override string CorruptedMessage => $"DecorationAsset '{Args.ID}' failed postprocessing";

    public override void UnloadResources()
    {
        if (!isBorrowed) Decoration?.Dispose();
        Decoration = null;
        EntityStatus = EntityStatus.Init;
    }

    private protected override string? TakeContents(Bundle bundle) =>
        (Decoration = bundle.Get<Texture>(Args.ID)) is null ? $"Can't load required data from DecorationAsset ID '{Args.ID}'" : null;
}

/// <summary>All prints of one part.</summary>
public sealed class CompoundDecorationAsset : BundleAsset
{
    public CompoundDecorationAsset(AssetArgs args, Bundle? bundle) : base(args, bundle) => TakeOpened();

    public IReadOnlyList<Texture> Decorations { get; private set; } = [];

    private protected override string LogCategory => "ModelSDK.CompoundDecorationAsset";
    private protected override string CorruptedMessage =>
        $"Decoration {Description} is corrupted and could not be decompressed. Notify pipeline team.";

    public override string GetHumanifiedName() => "Decoration";

    public Texture? GetAtomicDecoration(string id) => id == "" ? null : Decorations.FirstOrDefault(texture => texture.Name == id);

    public override void UnloadResources()
    {
        Unload();
        foreach (var texture in Decorations) texture.Dispose();
        Decorations = [];
        EntityStatus = EntityStatus.Init;
    }

    private protected override string? TakeContents(Bundle bundle) =>
        (Decorations = bundle.GetAll<Texture>()).Count == 0
            ? $"Decoration {Description} did not have any PNG content in it. Notify Pipeline team"
            : null;
}
