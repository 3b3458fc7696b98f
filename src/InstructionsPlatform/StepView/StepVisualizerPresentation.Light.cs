using Engine.Maths;
using Engine.Motion;
using Engine.ThreeD;
using ModelToolkit.Model;

namespace InstructionsPlatform.StepView;

// Controls the shadows, and the darkness in which glowing bricks are visible.
public sealed partial class StepVisualizerPresentation
{
    private const float DarkenTime = 1.5f, Dark = 0.05f, DarkBackground = 0.01f, Glow = 3, GlowHalo = 1;

    private Effect Shadows => field ??= new(this);
    private Effect Darkness => field ??= new(this);

    /// <summary>
    /// Fixes the main light in the scene and strengthens its shadows, or attaches the light to the camera again with soft
    /// shadows.
    /// </summary>
    public void EnableShadows(bool enable)
    {
        Shadows.Stop();
        if (enable)
        {
            Camera.DeparentMainLight();
            Shadows.Run(Tween.To(() => Camera.ShadowStrength, value => Camera.ShadowStrength = value, PlatformMainCamera.FullShadows, 1)
                .With(Ease.Linear));
            return;
        }
        Camera.ReparentMainLight();
        Camera.ShadowStrength = PlatformMainCamera.SoftShadows;
    }

    public void DoDarkenSceneAnimation(IEnumerable<SceneBrick> emissiveBricks, Action? onComplete)
    {
        Darkness.Stop();
        Camera.SetEmissionValue(0);
        Camera.ApplyEmission(emissiveBricks);
        Camera.EnableOutline = false;
        Camera.LocalCamera.Background = Color.Black;
        Darkness.Run(new Sequence().Append(Daylight(Dark, DarkBackground, GlowHalo, DarkenTime)).Append(Emission(Glow, DarkenTime)),
            onComplete);
    }

    public void DoLightenSceneAnimation(Action? onComplete, float duration)
    {
        Darkness.Stop();
        Darkness.Run(new Sequence().Append(Emission(0, duration)).Append(Daylight(1, 1, 0, duration)).WhenCompleted(ResetDarkenAnimation),
            onComplete);
    }

    /// <summary>Restores the daylight at once.</summary>
    public void ResetDarkenAnimation()
    {
        Darkness.Stop();
        Camera.BloomIntensity = 0;
        Camera.TextureOverlayRatio = 1;
        Camera.EmissiveStrength = 0;
        Light.AmbientStrength = 1;
        Camera.EnableOutline = true;
        Camera.ResetEmission();
    }

    private Sequence Daylight(float light, float background, float bloom, float duration) => new Sequence()
        .Append(Tween.To(static () => Light.AmbientStrength, static value => Light.AmbientStrength = value, light, duration)
            .With(Ease.Linear))
        .Join(Tween.To(() => Camera.TextureOverlayRatio, value => Camera.TextureOverlayRatio = value, background, duration)
            .With(Ease.Linear))
        .Join(Tween.To(() => Camera.BloomIntensity, value => Camera.BloomIntensity = value, bloom, duration).With(Ease.Linear));

    private Tween Emission(float strength, float duration) =>
        Tween.To(() => Camera.EmissiveStrength, value => Camera.EmissiveStrength = value, strength, duration).With(Ease.Linear);
}
