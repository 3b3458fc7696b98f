using System.Numerics;
using Engine.Injection;
using Foundation.Events;

namespace App.Audio;

/// <summary>Plays sounds for events, from the start of the program to its end.</summary>
public abstract class FeedbackSounds(IAudioView audioView) : IInitialize, IDisposable
{
    private readonly List<IDisposable> subscriptions = [];

    protected IAudioView AudioView => audioView;

    public abstract void Initialize();

    public void Dispose()
    {
        foreach (var subscription in subscriptions) subscription.Dispose();
        subscriptions.Clear();
    }

    protected void On(Event happened, Action action) => subscriptions.Add(happened.Subscribe(action));
    protected void On<T>(Event<T> happened, Action action) => subscriptions.Add(happened.Subscribe(_ => action()));
    protected void On(Event happened, AudioConfig config) => On(happened, () => audioView.Play(config));

    /// <summary>Plays the same sound regardless of the event's position.</summary>
    protected void On(Event<Vector3> happened, AudioConfig config) => On(happened, () => audioView.Play(config));
}
