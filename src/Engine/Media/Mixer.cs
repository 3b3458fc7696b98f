using Engine.Time;

namespace Engine.Media;

/// <summary>A group of sound sources with a common volume.</summary>
public sealed class MixerGroup
{
    private volatile float volume = 1;

    internal MixerGroup(string name, Mixer mixer) => (Name, Mixer) = (name, mixer);

    public string Name { get; }
    public Mixer Mixer { get; }
    public float Volume { get => volume; internal set => volume = value; }

    /// <summary>The volume, multiplied with that of the group that this mixer feeds into.</summary>
    internal float Gain => volume * (Mixer.Feeds?.Gain ?? 1);
}

/// <summary>
/// Controls the volume of groups of sounds, including sounds that start later. Named snapshots hold a volume for each group. A mixer can
/// feed into a group of another mixer.
/// </summary>
public sealed class Mixer
{
    /// <summary>After a long frame a fade goes on from where it was: it would otherwise be heard as a cut.</summary>
    private const double LongestStep = 0.05;

    private readonly Dictionary<string, float[]> snapshots = [];
    private IDisposable? move;

    public Mixer(string name, MixerGroup? feeds, params string[] groups)
    {
        (Name, Feeds) = (name, feeds);
        Groups = [.. groups.DefaultIfEmpty("Master").Select(group => new MixerGroup(group, this))];
    }

    public string Name { get; }
    public MixerGroup? Feeds { get; }
    public IReadOnlyList<MixerGroup> Groups { get; }

    /// <summary>Whether it is fading to a snapshot.</summary>
    public bool IsMoving => move is not null;

    public MixerGroup? Group(string name) => Groups.FirstOrDefault(group => group.Name == name);

    /// <summary>Adds a snapshot with one volume for each group, in the order of the groups.</summary>
    public Mixer With(string snapshot, params float[] volumes)
    {
        if (volumes.Length != Groups.Count) throw new ArgumentException($"{Name} has {Groups.Count} groups, not {volumes.Length}.");
        snapshots[snapshot] = volumes;
        return this;
    }

    public bool Has(string snapshot) => snapshots.ContainsKey(snapshot);

    /// <summary>Fades to the snapshot over <paramref name="seconds"/>, at once for 0; false if there is no snapshot of that name.</summary>
    public bool MoveTo(string snapshot, double seconds = 0)
    {
        if (!snapshots.TryGetValue(snapshot, out var target)) return false;
        move?.Dispose();
        move = null;
        var (from, passed) = (Groups.Select(group => group.Volume).ToArray(), 0.0);
        if (seconds > 0) move = Loop.Every(Phase.Motion, () => Set((passed += Math.Min(Clock.RealDelta, LongestStep)) / seconds));
        else Set(1);
        return true;

        void Set(double done)
        {
            for (var i = 0; i < target.Length; i++) Groups[i].Volume = float.Lerp(from[i], target[i], (float)Math.Min(done, 1));
            if (done < 1) return;
            move?.Dispose();
            move = null;
        }
    }
}
