using InstructionsLibrary.Bricks;

namespace ModelToolkit.Model;

/// <summary>A brick and what it is made of.</summary>
public sealed record BrickInfo(Brick Brick, BrickDraft Draft);
