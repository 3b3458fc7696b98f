namespace InstructionsLibrary.Bricks;

/// <summary>A design, decoration or sticker sheet of the catalogue.</summary>
public readonly record struct Identifier(int Id, string? Revision)
{
    public override string ToString() => FormattableString.Invariant($"Identifier, Id:{Id}, Revision:{Revision}");
}
