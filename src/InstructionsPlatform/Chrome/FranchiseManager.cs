namespace InstructionsPlatform.Chrome;

/// <summary>The look that the instructions have at the moment, and the one that they go back to.</summary>
public sealed class FranchiseManager(FranchiseData theme)
{
    public event Action<FranchiseData>? FranchiseChanged;

    public FranchiseData CurrentFranchiseData { get; private set; } = theme;
    public FranchiseData DefaultFranchiseData { get; private set; } = theme;

    /// <summary>Changes nothing that is seen.</summary>
    public void SetDefaultFranchiseData(FranchiseData theme) => DefaultFranchiseData = theme;
    public void RevertToDefaultFranchise() => SetFranchiseData(DefaultFranchiseData);

    public void SetFranchiseData(FranchiseData theme)
    {
        if (theme == CurrentFranchiseData) return;
        CurrentFranchiseData = theme;
        FranchiseChanged?.Invoke(theme);
    }

    /// <summary>What the theme says, and for the rest the default one.</summary>
    public void ApplyFranchiseData(FranchiseData theme) => SetFranchiseData(theme.Over(DefaultFranchiseData));
}
