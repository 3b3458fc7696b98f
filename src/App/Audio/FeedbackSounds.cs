using System.Numerics;
using Engine.Injection;
using Foundation.Events;

namespace App.Audio;

/// <summary>Lets events be heard, from the program's start to its end.</summary>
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

    /// <summary>Heard the same wherever it happens.</summary>
    protected void On(Event<Vector3> happened, AudioConfig config) => On(happened, () => audioView.Play(config));
}
