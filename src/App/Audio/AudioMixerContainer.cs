using Engine.Media;
using Engine.Objects;
using Foundation.Logging;

namespace App.Audio;

/// <summary>Contains the mixers of all groups of sounds, with their snapshots.</summary>
public sealed class AudioMixerContainer : Component
{
    private const string Output = "Master";

    private readonly IMoskLogger logger = new MoskLogger<AudioMixerContainer>();
    private readonly Mixer master = new(Output, null);
    private readonly Mixer[] mixers;

    public AudioMixerContainer() => mixers =
    [
        Mixer(MixerGroupType.UI).With("default", 1),
        Mixer(MixerGroupType.Ambience).With("default", 1).With("low", Decibels(-12)).With("off", 0),
        Mixer(MixerGroupType.Music).With("default", 1).With("low", Decibels(-10)).With("off", 0),
        Mixer(MixerGroupType.Transition).With("default", 1).With("off", 0),
    ];

    public MixerGroup? GetMixerGroup(MixerGroupType type) => type == MixerGroupType.None ? null : mixers[(int)type].Group(Output);

    /// <summary>Returns false if the group has no snapshot of that name.</summary>
    public bool TransitionToSnapshot(string name, float time, MixerGroupType type)
    {
        if ((type == MixerGroupType.None ? master : mixers[(int)type]).MoveTo(name, time)) return true;
        logger.Warning($"No snapshot named {name} found in {type}");
        return false;
    }

    public bool IsMoving(MixerGroupType type) => (type == MixerGroupType.None ? master : mixers[(int)type]).IsMoving;

    private Mixer Mixer(MixerGroupType type) => new($"{type}", master.Group(Output));

    private static float Decibels(float change) => MathF.Pow(10, change / 20);
}
