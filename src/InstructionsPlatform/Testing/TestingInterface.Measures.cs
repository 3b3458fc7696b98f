using System.Globalization;
using System.Text;
using Engine.Devices;
using Engine.Objects;
using Engine.Time;

namespace InstructionsPlatform.Testing;

// How fast the program is, what it needs, and on what it runs.
public sealed partial class TestingInterface
{
    private readonly StringBuilder slice = new();
    private long framesSinceStart;
    private bool isGranularProfiling;

    /// <summary>From now on each frame leaves a line: its number, its seconds, and three kinds of memory in bytes.</summary>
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

    /// <summary>What has been recorded stays.</summary>
    public bool EndGranularProfiling()
    {
        isGranularProfiling = false;
        return true;
    }

    /// <summary>Since the program began.</summary>
    public int GetAverageFPS() => Clock.Running > 0 ? (int)(framesSinceStart / Clock.Running) : 0;

    /// <summary>All that the system has given to the program.</summary>
    public long GetTotalMemory() => Environment.WorkingSet;

    /// <summary>What the program's own objects fill of it.</summary>
    public long GetAllocatedMemory() => GC.GetTotalMemory(forceFullCollection: false);

    /// <summary>The driver does not tell.</summary>
    public long GetGfxMemory() => -1;

    public string GetDeviceInfo() => string.Create(CultureInfo.InvariantCulture, $"""
        deviceName = {Device.Name}
        deviceModel = {Device.ModelName}
        deviceUniqueIdentifier = {Device.Name}
        batteryLevel = {Device.BatteryLevel}
        graphicsDeviceName = {Device.GraphicsName}
        graphicsDeviceType = OpenGLCore
        graphicsDeviceVendor = {Device.GraphicsName}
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
            slice.Append(CultureInfo.InvariantCulture, $"{framesSinceStart};{Clock.RealDelta};{GetTotalMemory()};{GetAllocatedMemory()};{GetGfxMemory()}\n");
    }
}
