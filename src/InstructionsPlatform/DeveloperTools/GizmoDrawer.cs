using Engine;
using Engine.Controls;
using Engine.Objects;

namespace InstructionsPlatform.DeveloperTools;

/// <summary>Lets any code draw marks for developers in front of the picture.</summary>
public sealed class GizmoDrawer : Component
{
    private static GizmoDrawer? instance;
    private static Action<Tools>? always, onNext;

    static GizmoDrawer() => StaticState.Cleared += static () => (instance, always, onNext) = (null, null, null);

    /// <summary>Calls <paramref name="action"/> in every frame.</summary>
    public static void Subscribe(Action<Tools> action)
    {
        Ensure();
        always += action;
    }

    /// <summary>Calls <paramref name="action"/> in the next frame only.</summary>
    public static void OnNext(Action<Tools> action)
    {
        Ensure();
        onNext += action;
    }

    protected override void Created() => Tools.Show(this, DrawAll);

    private static void DrawAll(Tools tools)
    {
        var once = onNext;
        onNext = null;
        always?.Invoke(tools);
        once?.Invoke(tools);
    }

    private static void Ensure()
    {
        if (!instance.Exists()) instance = new SceneObject(nameof(GizmoDrawer)).Add<GizmoDrawer>();
    }
}
