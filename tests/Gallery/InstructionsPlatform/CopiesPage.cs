namespace Gallery.InstructionsPlatform;

/// <summary>A part of a model that is built several times, from its first copy until all are shown side by side.</summary>
public sealed class CopiesPage : StepsPage
{
    private int most;

    public override string Title => "The same thing several times";
    public override double BestAfter => 14;

    private protected override IReadOnlyList<int> OpenedBags => [1, 2];

    public override IEnumerable<PageState> States =>
    [
        new("The first", () => Go(0)),
        new("Introduce them", () =>
        {
            Go(-1);
            Next();
        }),
        new("The second", () => Go(1)),
        new("All", () =>
        {
            Go(2);
            Next();
        }),
        new("Many", () => _ = Open("81501")),
        new("Next", Next),
    ];

    private protected override Task Begin() => Open("81304");

    private async Task Open(string set)
    {
        most = set == "81304" ? 3 : 8;
        await Load(set, set == "81304" ? "Meadow Dragon" : "North Quay");
        Go(1);
    }

    /// <param name="copy">−1 for the step before the first.</param>
    private void Go(int copy)
    {
        if (Timeline?.TimelineData.Steps is not { } steps) return;
        var first = steps.FindIndex(step => step.FindParentMultiBuild()?.Multiplier >= most);
        var at = copy < 0 ? first - 1 : steps.FindIndex(first, step => step.FindParentMultiBuild()?.MultibuildIndex == copy);
        View!.GoToStep(steps[at].Name!);
    }
}
