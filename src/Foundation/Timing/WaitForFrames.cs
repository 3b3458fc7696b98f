using Engine.Time;

namespace Foundation.Timing;

/// <summary>Waits for a number of frames.</summary>
public sealed class WaitForFrames(int numberOfFrames) : Wait
{
    protected override double Begin() => Clock.Frame + numberOfFrames;
    protected override bool IsOver(double begun) => Clock.Frame >= begun;
}
