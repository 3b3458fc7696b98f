namespace InstructionsPlatform.Themes;

/// <summary>Holds the current theme of the instructions and the default one to which they return.</summary>
public sealed class FranchiseManager(FranchiseData theme)
{
    /// <summary>The last theme that was applied over a default one, and the result, which all steps with that theme share.</summary>
    private (FranchiseData Own, FranchiseData Below, FranchiseData Whole)? applied;

    public event Action<FranchiseData>? FranchiseChanged;

    public FranchiseData CurrentFranchiseData { get; private set; } = theme;
    public FranchiseData DefaultFranchiseData { get; private set; } = theme;

    /// <summary>Sets the default theme without applying it.</summary>
    public void SetDefaultFranchiseData(FranchiseData theme) => DefaultFranchiseData = theme;
    public void RevertToDefaultFranchise() => SetFranchiseData(DefaultFranchiseData);

    public void SetFranchiseData(FranchiseData theme)
    {
        if (theme == CurrentFranchiseData) return;
        CurrentFranchiseData = theme;
        FranchiseChanged?.Invoke(theme);
    }

    /// <summary>Applies the theme; values that it does not set come from the default theme.</summary>
    public void ApplyFranchiseData(FranchiseData theme)
    {
        if (applied is not var (own, below, whole) || own != theme || below != DefaultFranchiseData)
            applied = (theme, DefaultFranchiseData, whole = theme.Over(DefaultFranchiseData));
        SetFranchiseData(whole);
    }
}
