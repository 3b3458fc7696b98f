namespace InstructionsPlatform.Agents;

/// <summary>Knows all presentations of an experience and asks them whether something moves.</summary>
public sealed class HighRefreshRateManager : IDisposable
{
    private readonly List<Presentation> presentations = [];

    public void AddPresentation(Presentation presentation) => presentations.Add(presentation);
    public void RemovePresentation(Presentation presentation) => presentations.Remove(presentation);

    /// <summary>Also true once after the last request of the kind has ended, for the picture that shows the end.</summary>
    public bool NeedsHighRefreshRate(HighRefreshRateType contentType)
    {
        var isNeeded = false;
        foreach (var presentation in presentations)
        {
            if (!presentation.GetHighRefreshRateType().HasFlag(contentType) && !presentation.DidHighRefreshRateJustChange(contentType)) continue;
            presentation.CleanHighRefreshRateDirtyFlag(contentType);
            isNeeded = true;
        }
        return isNeeded;
    }

    public IEnumerable<Presentation> GetAllHighRefreshRatePresentations() =>
        presentations.Where(static one => one.GetHighRefreshRateType() != HighRefreshRateType.None);

    public IEnumerable<Presentation> GetAllHighRefreshRatePresentations(HighRefreshRateType contentType) =>
        presentations.Where(one => one.GetHighRefreshRateType().HasFlag(contentType));

    public void Dispose() => presentations.Clear();
}
