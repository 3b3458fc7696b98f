namespace InstructionsPlatform.Agents;

/// <summary>Knows all presentations of an experience and tells whether one of them needs a high refresh rate.</summary>
public sealed class HighRefreshRateManager : IDisposable
{
    private readonly List<Presentation> presentations = [];

    public void AddPresentation(Presentation presentation) => presentations.Add(presentation);
    public void RemovePresentation(Presentation presentation) => presentations.Remove(presentation);

    /// <summary>Also returns true once after the last request of this kind has ended, so that the final state is drawn.</summary>
    public bool NeedsHighRefreshRate(HighRefreshRateType contentType)
    {
        var isNeeded = false;
        foreach (var presentation in presentations)
        {
            if (!presentation.GetHighRefreshRateType().HasFlag(contentType) && !presentation.DidHighRefreshRateJustChange(contentType))
                continue;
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
