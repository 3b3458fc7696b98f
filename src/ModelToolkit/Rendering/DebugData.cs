using Engine;
using Engine.Devices;
using Foundation.Logging;
using ModelToolkit.Providers;

namespace ModelToolkit.Rendering;

/// <summary>Ways of drawing for developers to switch through.</summary>
public sealed class DebugData
{
    public enum Pipelines { oldMode, depthPeeling, newMode, test1, test2, test3, test4, test5, test6 }

    public readonly record struct Mode(string name, Pipelines pipeline, int layers, float size);

    private const int LeastShaderLevel = 30, LeastMemory = 1025;

    private static DebugData? ms_instance;
    private readonly List<Mode> _modeList = [];
    private int _currentMode;

    static DebugData() => StaticState.Cleared += static () => ms_instance = null;

    public static DebugData Instance
    {
        get
        {
            if (ms_instance is not null) return ms_instance;
            ms_instance = new();
            ms_instance.Init();
            return ms_instance;
        }
    }

    public void Init()
    {
        ZEKOLogger.LogDebug("ModelSDK.Rendering", $"Shader level {Device.ShaderLevel}");
        _modeList.Clear();
        _modeList.Add(new("old 0.5", Pipelines.oldMode, 0, 0.5f));
        if (Device.ShaderLevel >= LeastShaderLevel && ZEKOApplication.MemorySize >= LeastMemory)
            _modeList.AddRange([new("dp 2 0.5", Pipelines.depthPeeling, 2, 0.5f), new("dp 4 1", Pipelines.depthPeeling, 4, 1)]);
        _currentMode = _modeList.Count - 1;
    }

    public void Next() => _currentMode = (_currentMode + 1) % _modeList.Count;
    public Mode GetMode() => _modeList[_currentMode];
}
