using InstructionsLibrary.Bricks;

namespace ModelToolkit.Drafts;

/// <summary>A brick and what it is made of.</summary>
public sealed record BrickInfo(Brick Brick, BrickDraft Draft);
