using Engine.Time;

namespace InstructionsPlatform.Services;

/// <summary>Measures the frame rate and the memory use of the instructions.</summary>
public interface IPerformanceMonitor
{
    float GetMinFps();
    float GetMaxFps();
    float GetAverageFps();

    /// <summary>The frame rate of the slowest 1% of the last thousand frames.</summary>
    float Get1PercentLowFPS();
    float GetMaxMemoryUsageMB();
    float GetCurrentMemoryUsageMB();

    /// <summary>Resets the figures and starts a session. A running session continues.</summary>
    void StartSession();

    /// <summary>Stops the session and keeps its figures.</summary>
    void StopSession();
    bool IsRunning();
}

/// <summary>Used when performance is not measured.</summary>
public sealed class NoPerformanceMonitor : IPerformanceMonitor
{
    public float GetMinFps() => 0;
    public float GetMaxFps() => 0;
    public float GetAverageFps() => 0;
    public float Get1PercentLowFPS() => 0;
    public float GetMaxMemoryUsageMB() => 0;
    public float GetCurrentMemoryUsageMB() => 0;
    public void StartSession() { }
    public void StopSession() { }
    public bool IsRunning() => false;
}

public sealed class PerformanceMonitor : IPerformanceMonitor, IDisposable
{
    private const int SampleSize = 1000, Lowest = 9;
    private const double SecondsBetweenReadings = 1;

    private readonly float[] fpsSamples = new float[SampleSize];
    private float minFps = float.MaxValue, maxFps, maxMemoryUsageMB;
    private double totalFps, readAt;
    private int frameCount, sampleIndex;
    private long memoryMB;
    private IDisposable? sampling;

    public float GetMinFps() => minFps;
    public float GetMaxFps() => maxFps;
    public float GetAverageFps() => frameCount == 0 ? 0 : (float)(totalFps / frameCount);
    public float GetMaxMemoryUsageMB() => maxMemoryUsageMB;
    public float GetCurrentMemoryUsageMB() => memoryMB;
    public bool IsRunning() => sampling is not null;

    public float Get1PercentLowFPS()
    {
        var samples = fpsSamples[..Math.Min(frameCount, SampleSize)];
        Array.Sort(samples);
        return samples.Length > Lowest ? samples[Lowest] : samples.FirstOrDefault();
    }

    public void StartSession()
    {
        if (IsRunning()) return;
        minFps = float.MaxValue;
        maxFps = 0;
        totalFps = 0;
        frameCount = 0;
        sampleIndex = 0;
        maxMemoryUsageMB = 0;
        ReadMemory();
        sampling = Loop.Every(Phase.EachFrame, () => Sample(Clock.RealDelta));
    }

    public void StopSession()
    {
        sampling?.Dispose();
        sampling = null;
    }

    public void Dispose() => StopSession();

    internal void Sample(float seconds)
    {
        if (Clock.RealNow - readAt >= SecondsBetweenReadings) ReadMemory();
        if (seconds <= 0) return;
        var fps = 1 / seconds;
        (minFps, maxFps) = (MathF.Min(minFps, fps), MathF.Max(maxFps, fps));
        totalFps += fps;
        frameCount++;
        fpsSamples[sampleIndex] = fps;
        sampleIndex = (sampleIndex + 1) % SampleSize;
    }

    /// <summary>Reads the memory use in the background, because the system call is too slow for a frame.</summary>
    private void ReadMemory()
    {
        readAt = Clock.RealNow;
        memoryMB = Environment.WorkingSet >> 20;
        maxMemoryUsageMB = MathF.Max(maxMemoryUsageMB, memoryMB);
    }
}
