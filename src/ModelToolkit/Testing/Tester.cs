using Engine;
using Engine.Devices;
using Engine.Objects;
using ModelToolkit.Assets;

namespace ModelToolkit.Testing;

/// <summary>The root of a test scene, through which a test driver works. There is only one, and it is kept when scenes change.</summary>
public sealed class Tester : Component
{
    private static Tester? instance;

    static Tester() => StaticState.Cleared += static () => instance = null;

    public void SetActive(bool value) => On = value;

    /// <summary>Allows or forbids the screen to turn to all orientations.</summary>
    public void SetAllOrientations(bool state)
    {
        Device.MayTurnTo = state ? Turns.Portrait | Turns.PortraitUpsideDown | Turns.LandscapeLeft | Turns.LandscapeRight : Turns.None;
        if (state) Device.Orientation = Orientation.AutoRotation;
    }

    /// <summary>Hands in the answer to a request that the driver has sent for the program.</summary>
    public void OnFinishRESTRequest(string guid, string success, string result) =>
        RESTHelper.CompleteRESTRequest($"{guid}|{success}|{result}");

    public void Setup(Action? setupDone) => setupDone?.Invoke();

    protected override void Created()
    {
        if (instance.Exists())
        {
            Object.Destroy();
            return;
        }
        instance = this;
        Scenes.Keep(Object);
    }
}
