namespace InstructionsPlatform.Agents;

/// <summary>The kinds of content that need a high refresh rate while they move.</summary>
[Flags]
public enum HighRefreshRateType { None = 0, TwoDimensional = 2, ThreeDimensional = 4, All = -1 }

public abstract partial class Presentation
{
    private int open2D, open3D;
    private bool changed2D, changed3D;
    private IDisposable? movement;

    /// <summary>The kinds with open requests.</summary>
    public virtual HighRefreshRateType GetHighRefreshRateType() =>
        (open2D > 0 ? HighRefreshRateType.TwoDimensional : 0) | (open3D > 0 ? HighRefreshRateType.ThreeDimensional : 0);

    /// <summary>Requests a high refresh rate until the result is disposed. Requests of the same kind are counted.</summary>
    public virtual IDisposable BeginHighRefreshRate(HighRefreshRateType contentType)
    {
        Count(contentType) += 1;
        MarkChange(contentType);
        return new Request(this, contentType);
    }

    /// <summary>Requests a high refresh rate for a movement of the whole panel, until the result is called at its end.</summary>
    protected Action Moving(Action? onComplete)
    {
        movement?.Dispose(); // ends an interrupted one
        movement = BeginHighRefreshRate(HighRefreshRateType.TwoDimensional);
        return () =>
        {
            movement.Dispose();
            onComplete?.Invoke();
        };
    }

    /// <summary>
    /// Ends one request of this kind. Callers that keep the result of <see cref="BeginHighRefreshRate"/> dispose it instead.
    /// </summary>
    public virtual void EndHighRefreshRate(HighRefreshRateType contentType)
    {
        ref var open = ref Count(contentType);
        open = Math.Max(0, open - 1);
        MarkChange(contentType);
    }

    /// <summary>Asks for one more frame, without opening a request.</summary>
    public virtual void TriggerHighRefreshRate(HighRefreshRateType contentType) => SetChanges(contentType, true);

    public virtual bool DidHighRefreshRateJustChange(HighRefreshRateType contentType) => contentType switch
    {
        HighRefreshRateType.All => changed2D || changed3D,
        _ when contentType.HasFlag(HighRefreshRateType.ThreeDimensional) => changed3D,
        _ when contentType.HasFlag(HighRefreshRateType.TwoDimensional) => changed2D,
        _ => false,
    };

    public virtual void CleanHighRefreshRateDirtyFlag(HighRefreshRateType contentType) => SetChanges(contentType, false);

    private ref int Count(HighRefreshRateType contentType)
    {
        if (contentType == HighRefreshRateType.ThreeDimensional) return ref open3D;
        return ref open2D;
    }

    /// <summary>Marks a change. Changes of 2D content never reset the mark for 3D content.</summary>
    private void MarkChange(HighRefreshRateType contentType) =>
        (changed2D, changed3D) = (true, changed3D || contentType == HighRefreshRateType.ThreeDimensional);

    private void SetChanges(HighRefreshRateType contentType, bool changed)
    {
        if (contentType.HasFlag(HighRefreshRateType.TwoDimensional)) changed2D = changed;
        if (contentType.HasFlag(HighRefreshRateType.ThreeDimensional)) changed3D = changed;
    }

    private sealed class Request(Presentation presentation, HighRefreshRateType contentType) : IDisposable
    {
        private bool isOver;

        public void Dispose()
        {
            if (isOver) return;
            isOver = true;
            presentation.EndHighRefreshRate(contentType);
        }
    }
}
