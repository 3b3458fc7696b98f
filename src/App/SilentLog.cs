using Engine.Objects;
using Foundation.Logging;

namespace App;

/// <summary>The app keeps its log to itself, unless the program was started to show it.</summary>
internal sealed class SilentLog : IProgramStart
{
    public void Start() => Scenes.Keep(new SceneObject("Log").Add<MoskLogInitializer>().Object);
}
