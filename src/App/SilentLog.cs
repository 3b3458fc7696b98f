using Engine.Objects;
using Foundation.Logging;

namespace App;

/// <summary>Initializes the log, which is only shown if the program was started with that option.</summary>
internal sealed class SilentLog : IProgramStart
{
    public void Start() => Scenes.Keep(new SceneObject("Log").Add<MoskLogInitializer>().Object);
}
