namespace App.Figures;

/// <summary>What a figure says that it wears.</summary>
public enum OutfitValue
{
    /// <summary>Nothing, or not told yet.</summary>
    NoOutfit = 0,
    NormalOutfit = 1,
    RotorOutfit = 2,
    FoxOutfit = 3,
    EmberOutfit = 4,
    BuilderOutfit = 5,
    PolarOutfit = 6,
    QuovalOutfit = 7,
    VarnoOutfit = 8,
    HoneyOutfit = 9,
    PondOutfit = 10,
    CleanerOutfit = 11,
    UnknownOutfit = 12,
    LirraOutfit = 13,
    LirraFoxOutfit = 14,
    FrostOutfit = 15,
}
