using System.Globalization;
using System.Text;
using Engine.Devices;
using Engine.Objects;
using Engine.Time;

namespace InstructionsPlatform.Experience.Testing;

// Measures frame rate and memory, and describes the device.
public sealed partial class TestingInterface
{
    private readonly StringBuilder slice = new();
    private long framesSinceStart;
    private bool isGranularProfiling;

    /// <summary>Starts to record a line for each frame: its number, its duration in seconds, and three kinds of memory in bytes.</summary>
    public bool StartGranularProfiling()
    {
        slice.Clear();
        return isGranularProfiling = true;
    }

    public string GetCurrentGranularProfilingSlice() => slice.ToString();

    public bool ClearCurrentGranularProfilingData()
    {
        slice.Clear();
        return true;
    }

    /// <summary>Stops recording and keeps the recorded lines.</summary>
    public bool EndGranularProfiling()
    {
        isGranularProfiling = false;
        return true;
    }

    /// <summary>The average since the program was started.</summary>
    public int GetAverageFPS() => Clock.Running > 0 ? (int)(framesSinceStart / Clock.Running) : 0;

    /// <summary>The memory that the system has assigned to the program.</summary>
    public long GetTotalMemory() => Environment.WorkingSet;

    /// <summary>The memory that is used by the program's managed objects.</summary>
    public long GetAllocatedMemory() => GC.GetTotalMemory(forceFullCollection: false);

    /// <summary>Always −1, because the driver does not provide the value.</summary>
    public long GetGfxMemory() => -1;

    public string GetDeviceInfo() => string.Create(CultureInfo.InvariantCulture, $"""
        deviceName = {Device.Name}
        deviceModel = {Device.ModelName}
        deviceUniqueIdentifier = {Device.UniqueIdentifier}
        batteryLevel = {Device.BatteryLevel}
        graphicsDeviceName = {Device.GraphicsName}
        graphicsDeviceType = OpenGLCore
        graphicsDeviceVendor = {Device.GraphicsVendor}
        graphicsMemorySize = {Device.GraphicsMemoryMegabytes}
        graphicsShaderLevel = {Device.ShaderLevel}
        supportsRawShadowDepthSampling = {true}

        """);

    public string GetBuildVersion() => Foundation.Versions.VersionUtil.Load().ToString();
    public bool IsInTesterScene() => Scenes.Active?.Name.Contains("Tester", StringComparison.Ordinal) == true;

    protected override void EachFrame()
    {
        framesSinceStart++;
        if (isGranularProfiling)
            slice.Append(CultureInfo.InvariantCulture,
                $"{framesSinceStart};{Clock.RealDelta};{GetTotalMemory()};{GetAllocatedMemory()};{GetGfxMemory()}\n");
    }
}
