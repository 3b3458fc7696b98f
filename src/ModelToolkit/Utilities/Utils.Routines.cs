using System.Collections;
using System.Numerics;
using Engine;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Time;
using Engine.Web;
using Foundation.Logging;

namespace ModelToolkit.Utilities;

public static partial class Utils
{
    /// <summary>An address that answers whenever the network does; without one the program counts as offline.</summary>
    public static string ConnectivityProbe { get; set; } = "";

    static Utils() => StaticState.Cleared += static () => ConnectivityProbe = "";

    /// <summary>Without any seconds it ends at once.</summary>
    public static IEnumerator WaitCO(float seconds) => WaitAndActionCo(seconds, null);

    /// <summary>Fades a picture from one opacity to another. It keeps the colour that it has now.</summary>
    public static IEnumerator LerpImageAlhpa(Element image, float startAlpha, float targetAlpha, float time)
    {
        var colour = image.Tint;
        for (var timer = 0f; timer < time; timer += Clock.Delta)
        {
            image.Tint = colour.WithOpacity(float.Lerp(startAlpha, targetAlpha, timer / time));
            yield return null;
        }
        image.Tint = colour.WithOpacity(targetAlpha);
    }

    /// <summary>Runs the action after some seconds; at once for none.</summary>
    public static IEnumerator WaitAndActionCo(float seconds, Action? action2Execute)
    {
        if (seconds > 0) yield return Wait.Seconds(seconds);
        action2Execute?.Invoke();
    }

    public static IEnumerator WaitAndActionCo(Wait? instruction, Action? action2Execute)
    {
        yield return instruction;
        action2Execute?.Invoke();
    }

    /// <summary>Rocks it about its z axis: the amount in degrees, the speed in radians a second.</summary>
    public static IEnumerator ShakeTransformCo(Place transform, float duration, float speed, float amount)
    {
        var rest = transform.Angles;
        yield return null;
        for (var timer = duration; timer > 0;)
        {
            timer -= Clock.Delta;
            transform.Angles = rest with { Z = rest.Z + amount * (float)Math.Sin(Clock.Now * speed) };
            yield return null;
        }
        transform.Angles = rest;
    }

    /// <summary>Tells whether the probe's address can be reached.</summary>
    public static IEnumerator NetCheckerCo(Action<bool>? completed)
    {
        if (ConnectivityProbe is "")
        {
            completed?.Invoke(false);
            yield break;
        }
        var request = WebCall.Get(ConnectivityProbe);
        try
        {
            yield return request.Send();
            completed?.Invoke(request.Result is not (WebResult.ConnectionError or WebResult.ProtocolError));
        }
        finally { request.Abort(); }
    }

    /// <summary>Shows and enables the group, or hides and disables it.</summary>
    public static void ToggleUiGroup(UiGroup? group, bool on)
    {
        if (group is null)
        {
            ZEKOLogger.LogDebug(ModelSDKLogCategories.Utils, "No Canvas Given to toggle...");
            return;
        }
        group.Opacity = on ? 1 : 0;
        group.Usable = group.CatchesTouches = on;
    }

    /// <summary>A moment between x and y seconds from now.</summary>
    public static float RandomTimeFromVector2(Vector2 randomValues) => (float)Clock.Now + Chance.Between(randomValues.X, randomValues.Y);
}
