using System.Numerics;
using App.Audio;
using App.Utility;
using Engine.Controls;
using Engine.Motion;
using Engine.Objects;

namespace App.Field.Home;

/// <summary>Shows a few sparks when a round button of the home field is pressed. Finished effects are reused.</summary>
[Template]
public sealed class HubParticles : Component
{
    private readonly List<Particles> effects = [];

    protected override void Created() => Own(FeedbackEventBus.HubButtonPressed.Subscribe(PlayHubButtonPressed));

    private void PlayHubButtonPressed(Vector3 position)
    {
        if (!IsActiveAndOn) return;
        var effect = effects.Find(static one => !one.IsPlaying) ?? AddEffect();
        effect.Place.Position = position;
        effect.Play();
    }

    private Particles AddEffect()
    {
        var effect = Object.Put<Particles>("Sparks", static sparks =>
        {
            sparks.Burst = 14;
            sparks.Duration = 0.05f;
            sparks.Lifetime = new(0.4f, 0.8f);
            sparks.Size = new(8, 16);
            sparks.Speed = new(160, 340);
            sparks.Gravity = new(0, -300, 0);
            sparks.Colors = new(new(0, ColorLibrary.Yellow), new(1, ColorLibrary.White));
        });
        effect.Rect.ExtraSize = new(24);
        effects.Add(effect);
        return effect;
    }

    private static HubParticles Make()
    {
        var root = SceneObject.NewUi("HubParticles");
        root.Rect.Fill();
        return root.Add<HubParticles>();
    }
}
