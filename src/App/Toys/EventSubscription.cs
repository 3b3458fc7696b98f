namespace App.Toys;

/// <summary>
/// Provides one attribute of all figures. A new subscriber immediately gets the current value of each figure, and then every
/// change, with the figure's id.
/// </summary>
/// <param name="figures">The list of connected figures, which is owned by the caller.</param>
public sealed class EventSubscription<T>(IReadOnlyList<IFigureModel> figures)
{
    public event Action<string, T>? Change;

    public void Subscribe(Action<string, T> subscriber)
    {
        Change += subscriber;
        foreach (var figure in figures)
            if (figure.TryGet<T>(out var value)) subscriber(figure.DeviceID, value);
    }

    public void Unsubscribe(Action<string, T> subscriber) => Change -= subscriber;
    internal void Invoke(string deviceId, T value) => Change?.Invoke(deviceId, value);
}
