using ModelToolkit.Assets;
using ModelToolkit.Providers;

namespace ModelToolkit.Model;

/// <summary>What one kind of brick is made of, on its way.</summary>
public abstract class BrickDraft(AssetProvider? provider, bool interruptOnFail) : CompoundEntity(provider, interruptOnFail);
