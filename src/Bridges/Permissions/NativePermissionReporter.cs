using System.Collections;
using Engine.Objects;

namespace Bridges.Permissions;

/// <summary>Reports one frame later, so that the answer never arrives while the request is still running.</summary>
internal sealed class NativePermissionReporter(Component home) : INativeReporter
{
    public event Action<PermissionType, bool>? OnPermissionChanged;
    public event Action<FeatureType, bool>? OnFeatureChanged;

    public void Report(PermissionType type, bool granted) => NextFrame(() => OnPermissionChanged?.Invoke(type, granted));

    public void Report(FeatureType type, bool enabled) => NextFrame(() => OnFeatureChanged?.Invoke(type, enabled));

    private void NextFrame(Action report)
    {
        home.Run(Steps());

        IEnumerator Steps()
        {
            yield return null;
            report();
        }
    }
}
